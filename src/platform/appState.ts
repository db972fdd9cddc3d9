/** Whether the wallet is in the foreground. In a browser, the page is in the background while it is hidden. */
import { AppState } from 'react-native';

/**
 * "inactive" exists on iPhones only: while the app goes to the background, during a call, and while the notification
 * centre is open.
 */
export type AppStateName = 'active' | 'inactive' | 'background';

export const isAppInFront = () => AppState.currentState !== 'background';

/** Returns a function that removes the listener. */
export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active' || state === 'inactive' || state === 'background') listener(state);
  });
  return () => subscription.remove();
}
