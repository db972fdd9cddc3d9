/** Whether the device reaches the internet. */
import { getNetworkStateAsync } from 'expo-network';

export async function isOnline(): Promise<boolean> {
  const { isConnected, isInternetReachable } = await getNetworkStateAsync();
  // Reachability is unknown for a moment after a change: the connection counts until then.
  return isConnected === true && isInternetReachable !== false;
}
