/** Draws widgets into a page of the test, and presses what carries a test id. Import it before the widgets. */
import { act, type ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { vi } from 'vitest';

vi.mock('expo-asset', () => ({}));
vi.mock('expo-linear-gradient', async () => ({ LinearGradient: (await import('react-native')).View }));
vi.mock('react-native-safe-area-context', async () => ({
  SafeAreaView: (await import('react-native')).View,
  useSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
}));

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true, __DEV__: false });

export function renderer() {
  const page = document.body.appendChild(document.createElement('div'));
  const root = createRoot(page);
  return {
    page,
    render: (element: ReactNode) => act(() => root.render(element)),
    press: (testID: string) => act(() => page.querySelector<HTMLElement>(`[data-testid="${testID}"]`)?.click()),
  };
}
