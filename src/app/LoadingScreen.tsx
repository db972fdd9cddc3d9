import { View } from '@ui/kit';

/** An empty screen behind the PIN screen, shown until the wallet is unlocked. */
export default function LoadingScreen() {
  return <View flex={1} background="loading.background" />;
}
