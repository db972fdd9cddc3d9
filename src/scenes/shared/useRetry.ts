import { useEffect, useEffectEvent } from 'react';
import { PAUSE } from '@/utils/retryUntilRead';

/** Reads again what couldn't be read: the connection may come back while somebody looks. Each `subject` has its turn. */
export function useRetry(isDue: boolean, read: () => void, subject = '') {
  const readNow = useEffectEvent(read);
  useEffect(() => {
    if (!isDue) return;
    const timer = setTimeout(() => readNow(), PAUSE);
    return () => clearTimeout(timer);
  }, [isDue, subject]);
}
