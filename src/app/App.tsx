import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme, ThemeProvider } from '@ui/theme';
import { StatusBar } from 'expo-status-bar';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { NavigationView } from '@/platform/navigation/NavigationView';
import { store } from '@/store/store';
import { launch } from './launch';
import { ScreenFrame } from './ScreenFrame';
import { TabBar } from './TabBar';

/** Without any, nothing would be drawn before they are measured. Phones know them; most browsers have none. */
const MARGINS = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: 0, height: 0 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

const App = () => (
  <SafeAreaProvider initialMetrics={MARGINS}>
    <Provider store={store}>
      <ThemeProvider value={getTheme()}>
        <StatusBar style={getTheme().components.navigation.statusBar.style} />
        <NavigationView TabBar={TabBar} Screen={ScreenFrame} />
        <DialogHost />
        <ToastHost />
      </ThemeProvider>
    </Provider>
  </SafeAreaProvider>
);

/** There is nothing to draw before the theme and the language are known. */
export async function openApp() {
  await launch();
  return <App />;
}
