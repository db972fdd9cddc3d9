/** Whether the user looks at the wallet. A browser's page is in the background while it is hidden. */
import { AppState } from 'react-native';

/** An iPhone is "inactive" on its way to the background and under a call or the notification centre. */
export type AppStateName = 'active' | 'inactive' | 'background';

export const isAppInFront = () => AppState.currentState !== 'background';

/** Answers the function that ends the subscription. */
export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active' || state === 'inactive' || state === 'background') listener(state);
  });
  return () => subscription.remove();
}
