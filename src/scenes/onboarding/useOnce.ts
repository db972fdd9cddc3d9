import { useRef } from 'react';

/**
 * Returns a function that calls `action` the first time only. Used to leave a set-up step: two buttons or a late
 * response could otherwise open the next step twice.
 */
export function useOnce(action: () => void) {
  const isDone = useRef(false);
  return () => {
    if (isDone.current) return;
    isDone.current = true;
    action();
  };
}
