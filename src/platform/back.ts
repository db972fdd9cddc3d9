/** Handles the phone's back key. */
import { BackHandler } from 'react-native';

/**
 * Calls the listener when the user presses the back key. The listener returns whether it has handled the key. If not,
 * the phone leaves the app. Returns a function that removes the listener.
 */
export function onBack(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
