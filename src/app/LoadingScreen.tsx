import { View } from '@ui/kit';

/** Behind the lock, and until the first screen is chosen. */
export const LoadingScreen = () => <View flex={1} background="loading.background" />;
