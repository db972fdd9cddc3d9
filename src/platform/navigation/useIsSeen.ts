import { useEffect, useState, useSyncExternalStore } from 'react';
import { isAppInFront, onAppStateChange } from '../appState';
import { isPinAsked, subscribeLayout } from './navigation';

export const useIsPinAsked = () => useSyncExternalStore(subscribeLayout, isPinAsked);

export function useIsInFront() {
  const [isInFront, setInFront] = useState(isAppInFront);
  useEffect(() => onAppStateChange((state) => setInFront(state !== 'background')), []);
  return isInFront;
}

/** Whether the user can see the wallet's screens: the app is in the foreground, and the PIN pad doesn't cover them. */
export function useIsSeen() {
  const isCovered = useIsPinAsked();
  return useIsInFront() && !isCovered;
}
