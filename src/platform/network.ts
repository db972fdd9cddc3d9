/** Whether the device reaches the internet. */
import { getNetworkStateAsync } from 'expo-network';

export async function isOnline(): Promise<boolean> {
  const { isConnected, isInternetReachable } = await getNetworkStateAsync();
  // Right after a change it isn't known whether the internet can be reached. Until then, a connection is enough.
  return isConnected === true && isInternetReachable !== false;
}
