import { useEffect, useState, useSyncExternalStore } from 'react';
import { isAppInFront, onAppStateChange } from '../appState';
import { observedValue } from '../observedValue';
import { isPinAsked, subscribeLayout } from './navigation';

/**
 * True from the moment when the wallet locks itself until the PIN pad is shown, which takes some milliseconds. Without
 * this, the screens would count as seen in between, and would request data before the PIN is entered.
 */
export const isLocking = observedValue(false);

export const useIsPinAsked = () => useSyncExternalStore(subscribeLayout, isPinAsked);

export function useIsInFront() {
  const [isInFront, setInFront] = useState(isAppInFront);
  useEffect(() => onAppStateChange((state) => setInFront(state !== 'background')), []);
  return isInFront;
}

/** Whether the user can see the wallet's screens: the app is in the foreground, and the PIN pad doesn't cover them. */
export function useIsSeen() {
  const isCovered = useIsPinAsked();
  const isCoveredSoon = useSyncExternalStore(isLocking.subscribe, isLocking.get);
  return useIsInFront() && !isCovered && !isCoveredSoon;
}
