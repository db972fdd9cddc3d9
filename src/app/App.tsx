import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme } from '@ui/theme';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { followMotion } from '@/platform/motion';
import { NavigationView } from '@/platform/navigation/NavigationView';
// Screens that can appear first. Importing them here puts them into the first script file, so that a browser doesn't
// have to fetch them separately.
import '@/scenes/onboarding/FirstTimeScreen';
import '@/scenes/onboarding/PrivacyPolicyScreen';
import '@/scenes/pin/PinScreen';
import './LoadingScreen';
import { AppFrame } from './AppFrame';
import { launch } from './launch';
import { ScreenFrame } from './ScreenFrame';
import { TabBar } from './TabBar';

/**
 * Loads the code that the first screen doesn't need. Then clears the clipboard if it still contains a secret that the
 * user copied earlier. A browser has to fetch this code as a second script file. If that fails, the error is ignored,
 * because the code is fetched again when it is needed.
 */
const loadWallet = () =>
  void import('./openWallet').then(({ wipeForgottenSecrets }) => wipeForgottenSecrets()).catch(() => {});

function App() {
  useEffect(() => void requestAnimationFrame(loadWallet), []);
  return (
    <AppFrame>
      <StatusBar style={getTheme().components.navigation.statusBar.style} />
      <NavigationView TabBar={TabBar} Screen={ScreenFrame} />
      <DialogHost />
      <ToastHost />
    </AppFrame>
  );
}

/**
 * Resolves with the app as soon as the theme and the language are loaded, because no screen can be drawn without them.
 */
export async function openApp() {
  followMotion();
  await launch();
  return <App />;
}
