import { useEffect, useState, useSyncExternalStore } from 'react';
import { isAppInFront, onAppStateChange } from '../appState';
import { currentLayout, subscribeLayout } from './navigation';

const isPinAsked = () => currentLayout().overlays.length > 0;

/** Whether the PIN is asked for, by the lock or for a signature: that covers every screen. */
export const useIsPinAsked = () => useSyncExternalStore(subscribeLayout, isPinAsked);

/** Whether the user can see the screens: what passes by itself waits for that. */
export function useIsSeen() {
  const isCovered = useIsPinAsked();
  const [isInFront, setInFront] = useState(isAppInFront);
  useEffect(() => onAppStateChange((state) => setInFront(state !== 'background')), []);
  return isInFront && !isCovered;
}
