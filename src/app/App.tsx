import { DialogHost, ToastHost } from '@ui/feedback';
import { getTheme, ThemeProvider } from '@ui/theme';
import { useFonts } from '@ui/theme/useFonts';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { NavigationView } from '@/platform/navigation/NavigationView';
import { store } from '@/store/store';
import { launch } from './launch';
import { TabBar } from './TabBar';

/** Nothing is drawn before the theme and the language are known. */
export function App() {
  const [isLaunched, setLaunched] = useState(false);
  const areFontsLoaded = useFonts();
  useEffect(() => {
    launch().then(() => setLaunched(true));
  }, []);
  return isLaunched && areFontsLoaded ? (
    <SafeAreaProvider>
      <Provider store={store}>
        <ThemeProvider value={getTheme()}>
          <StatusBar style={getTheme().components.navigation.statusBar.style} />
          <NavigationView TabBar={TabBar} />
          <DialogHost />
          <ToastHost />
        </ThemeProvider>
      </Provider>
    </SafeAreaProvider>
  ) : null;
}
