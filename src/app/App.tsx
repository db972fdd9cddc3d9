import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme, ThemeProvider } from '@ui/theme';
import { StatusBar } from 'expo-status-bar';
import { useEffect } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { followMotion } from '@/platform/motion';
import { NavigationView } from '@/platform/navigation/NavigationView';
// The first to show: they come in the first file.
import '@/scenes/onboarding/FirstTimeScreen';
import '@/scenes/onboarding/PrivacyPolicyScreen';
import '@/scenes/pin/PinScreen';
import './LoadingScreen';
import { launch } from './launch';
import { ScreenFrame } from './ScreenFrame';
import { TabBar } from './TabBar';

/** Without any, nothing would be drawn before they are measured. Phones know them; most browsers have none. */
const MARGINS = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: 0, height: 0 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

function App() {
  // A browser fetches in a second file what the first screen does without. Whoever needs it earlier asks for it again.
  useEffect(() => {
    requestAnimationFrame(() => import('./openWallet').catch(() => {}));
  }, []);
  return (
    <SafeAreaProvider initialMetrics={MARGINS}>
      <ThemeProvider value={getTheme()}>
        <StatusBar style={getTheme().components.navigation.statusBar.style} />
        <NavigationView TabBar={TabBar} Screen={ScreenFrame} />
        <DialogHost />
        <ToastHost />
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

/** There is nothing to draw before the theme and the language are known. */
export async function openApp() {
  followMotion();
  await launch();
  return <App />;
}
