import { View } from '@ui/kit';

/** Behind the lock, and until the first screen is chosen. */
export default function LoadingScreen() {
  return <View flex={1} background="loading.background" />;
}
