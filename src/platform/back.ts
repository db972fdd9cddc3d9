/** The phone's back key, the browser's back button. */
import { BackHandler } from 'react-native';

/** The listener answers whether it took the key; otherwise the wallet is left. Answers the function that ends it. */
export function onBack(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
