/** Handles the phone's back key and the browser's back button. */
import { BackHandler } from 'react-native';

/**
 * The listener returns whether it handled the key. If not, the app is left. Returns a function that removes the
 * listener.
 */
export function onBack(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
