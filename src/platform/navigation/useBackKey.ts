import { useEffect, useEffectEvent } from 'react';
import { addBackListener } from './navigation';

/** While the screen is there, the phone's back key and the browser's back button call `press` and nothing else. */
export function useBackKey(press: () => void) {
  const listener = useEffectEvent(() => {
    press();
    return true;
  });
  // Added once: a screen that draws itself anew must not come before those that were opened over it.
  useEffect(() => addBackListener(() => listener()), []);
}
