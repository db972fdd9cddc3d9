import { useEffect, useEffectEvent, useRef } from 'react';

/** Between two looks at what stays in sight. */
export const LOOK_PAUSE = 60_000;

/**
 * What is in sight is true: it is read when it comes into sight, and then once a pause for as long as it stays.
 * `isOld` tells that a pause has gone by since the last look, whatever was in sight meanwhile. Whoever comes back sooner
 * waits for the rest of it only.
 */
export function useLooks(isSeen: boolean, look: (isOld: boolean) => void, pause = LOOK_PAUSE) {
  const lookNow = useEffectEvent(look);
  const lastLook = useRef(0);
  useEffect(() => {
    if (!isSeen) return;
    let timer: ReturnType<typeof setTimeout>;
    function lookOn(isOld: boolean) {
      if (isOld || lastLook.current === 0) lastLook.current = Date.now();
      lookNow(isOld);
      timer = setTimeout(lookOn, lastLook.current + pause - Date.now(), true);
    }
    const age = Date.now() - lastLook.current;
    // A clock that was set back proves nothing.
    lookOn(lastLook.current > 0 && (age >= pause || age < 0));
    return () => clearTimeout(timer);
  }, [isSeen, pause]);
}
