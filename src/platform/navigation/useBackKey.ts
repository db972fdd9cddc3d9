import { useEffect, useEffectEvent } from 'react';
import { addBackListener } from './navigation';

/**
 * Calls `press` when the user presses the phone's back key or the browser's back button, for as long as the calling
 * component is mounted. No screen is closed then.
 */
export function useBackKey(press: () => void) {
  const listener = useEffectEvent(() => {
    press();
    return true;
  });
  // Adds the listener only once. The newest listener is called first, so a listener that is added again at each render
  // would be called before those of screens that were opened later.
  useEffect(() => addBackListener(() => listener()), []);
}
