/**
 * Helpers for tests of widgets: render a widget into the test's page, and press elements by their test id. Import this
 * file before the widgets, because it mocks modules that they load.
 */
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { onTestFinished, vi } from 'vitest';

vi.mock('expo-asset', () => ({}));
vi.mock('expo-linear-gradient', async () => ({ LinearGradient: (await import('react-native')).View }));
vi.mock('react-native-safe-area-context', async () => ({
  SafeAreaView: (await import('react-native')).View,
  useSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
}));

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true, __DEV__: false });

/** Adds an element to the page, into which a test can render. It is removed after the test. */
export function renderer() {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  onTestFinished(async () => {
    await act(() => root.unmount());
    page.remove();
  });
  return {
    page,
    render: (element: ReactNode) => act(async () => root.render(element)),
    press: (testID: string) => act(() => page.querySelector<HTMLElement>(`[data-testid="${testID}"]`)?.click()),
  };
}
