import { useRef } from 'react';

/** For the way out of a step that several things lead to, a late answer among them: only the first one counts. */
export function useOnce(action: () => void) {
  const isDone = useRef(false);
  return () => {
    if (isDone.current) return;
    isDone.current = true;
    action();
  };
}
