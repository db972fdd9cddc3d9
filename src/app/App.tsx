import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme } from '@ui/theme';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { followMotion } from '@/platform/motion';
import { NavigationView } from '@/platform/navigation/NavigationView';
// The screens that may be shown first. Importing them here puts them into the first file that a browser fetches.
import '@/scenes/onboarding/FirstTimeScreen';
import '@/scenes/onboarding/PrivacyPolicyScreen';
import '@/scenes/pin/PinScreen';
import './LoadingScreen';
import { AppFrame } from './AppFrame';
import { launch } from './launch';
import { ScreenFrame } from './ScreenFrame';
import { TabBar } from './TabBar';

function App() {
  // Fetches the code that the first screen doesn't need, which a browser gets as a second file. An error is ignored,
  // because that code is fetched again when it is needed.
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

/** Resolves with the app once the theme and the language are known, because nothing can be drawn without them. */
export async function openApp() {
  followMotion();
  await launch();
  return <App />;
}
