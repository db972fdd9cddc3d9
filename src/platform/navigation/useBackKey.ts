import { useEffect, useEffectEvent } from 'react';
import { addBackListener } from './navigation';

/**
 * While the calling component is mounted, the phone's back key and the browser's back button call `press` and do
 * nothing else.
 */
export function useBackKey(press: () => void) {
  const listener = useEffectEvent(() => {
    press();
    return true;
  });
  // Adds the listener only once. If every render added it again, it would be called before those of screens that were
  // opened later.
  useEffect(() => addBackListener(() => listener()), []);
}
