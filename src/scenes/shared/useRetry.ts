import { useEffect, useEffectEvent } from 'react';
import { PAUSE } from '@/utils/retryUntilRead';

/**
 * Calls `read` a few seconds after `isDue` has become true, because a lost connection may come back while the screen is
 * visible. `isDue` must be true if the last attempt has failed and no new one is running.
 *
 * A change of `subject`, such as the selected account, restarts the waiting time.
 */
export function useRetry(isDue: boolean, read: () => void, subject = '') {
  const readNow = useEffectEvent(read);
  const due = isDue ? subject : null;
  useEffect(() => {
    if (due === null) return;
    const timer = setTimeout(() => readNow(), PAUSE);
    return () => clearTimeout(timer);
  }, [due]);
}
