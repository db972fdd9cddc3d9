import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme } from '@ui/theme';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { followMotion } from '@/platform/motion';
import { NavigationView } from '@/platform/navigation/NavigationView';
// The first to show: they come in the first file.
import '@/scenes/onboarding/FirstTimeScreen';
import '@/scenes/onboarding/PrivacyPolicyScreen';
import '@/scenes/pin/PinScreen';
import './LoadingScreen';
import { AppFrame } from './AppFrame';
import { launch } from './launch';
import { ScreenFrame } from './ScreenFrame';
import { TabBar } from './TabBar';

function App() {
  // A browser fetches in a second file what the first screen does without. Whoever needs it earlier asks for it again.
  useEffect(() => {
    const load = () => import('./openWallet').then(({ wipeForgottenSecrets }) => wipeForgottenSecrets());
    requestAnimationFrame(() => void load().catch(() => {}));
  }, []);
  return (
    <AppFrame>
      <StatusBar style={getTheme().components.navigation.statusBar.style} />
      <NavigationView TabBar={TabBar} Screen={ScreenFrame} />
      <DialogHost />
      <ToastHost />
    </AppFrame>
  );
}

/** There is nothing to draw before the theme and the language are known. */
export async function openApp() {
  followMotion();
  await launch();
  return <App />;
}
