/** Whether the device reaches the internet. */
import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

// Reachability is unknown for a moment after a change: the connection counts until then.
const reaches = ({ isConnected, isInternetReachable }: NetworkState) =>
  isConnected === true && isInternetReachable !== false;

export const isOnline = async (): Promise<boolean> => reaches(await getNetworkStateAsync());

/** Answers the function that ends the subscription. */
export function onNetworkChange(listener: (online: boolean) => void): () => void {
  const subscription = addNetworkStateListener((state) => listener(reaches(state)));
  return () => subscription.remove();
}
