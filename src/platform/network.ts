/** Whether the device is connected to the internet. */
import { getNetworkStateAsync } from 'expo-network';

export async function isOnline(): Promise<boolean> {
  const { isConnected, isInternetReachable } = await getNetworkStateAsync();
  // `isInternetReachable` is unknown for a moment after the connection has changed. Then `isConnected` alone decides.
  return isConnected === true && isInternetReachable !== false;
}
