/**
 * Whether the wallet is in the foreground or in the background. In a browser, it is in the background while the page is
 * hidden.
 */
import { AppState } from 'react-native';

/**
 * "inactive" occurs only on iPhones: while the app is moving to the background, during a phone call, and while the
 * notification centre is open.
 */
export type AppStateName = 'active' | 'inactive' | 'background';

export const isAppInFront = () => AppState.currentState !== 'background';

/** Calls the listener each time the state changes. Returns a function that removes the listener. */
export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active' || state === 'inactive' || state === 'background') listener(state);
  });
  return () => subscription.remove();
}
