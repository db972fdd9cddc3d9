import { View } from '@ui/kit';

/** An empty screen that is shown below the lock until the wallet is open. */
export default function LoadingScreen() {
  return <View flex={1} background="loading.background" />;
}
