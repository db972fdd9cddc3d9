/** What every screen stands in. */
import { getTheme, ThemeProvider } from '@ui/theme';
import type { ReactNode } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';

/** Without any, nothing would be drawn before they are measured. Phones know them; most browsers have none. */
const MARGINS = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: 0, height: 0 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

export const AppFrame = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={MARGINS}>
    <ThemeProvider value={getTheme()}>{children}</ThemeProvider>
  </SafeAreaProvider>
);
