/** Wraps the whole app, and provides the theme and the safe areas of the display to all screens. */
import { getTheme, ThemeProvider } from '@ui/theme';
import type { ReactNode } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';

/**
 * Initial safe areas of the display. Most browsers can't report them before the first render. Zeros are used then,
 * because `SafeAreaProvider` would otherwise draw nothing until it has measured the safe areas.
 */
const MARGINS = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: 0, height: 0 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

export const AppFrame = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={MARGINS}>
    <ThemeProvider value={getTheme()}>{children}</ThemeProvider>
  </SafeAreaProvider>
);
