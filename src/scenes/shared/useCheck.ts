import { useEffect, useEffectEvent, useState } from 'react';

/**
 * Runs `check` when the text hasn't changed for `delay` milliseconds. Returns the latest result together with the text
 * that was checked. If that text differs from the current text, the current text hasn't been checked yet.
 */
export function useCheck<Result>(text: string, check: (text: string) => Promise<Result> | Result, delay = 0) {
  const [last, setLast] = useState<{ text: string; result: Result }>();
  const run = useEffectEvent(check);
  useEffect(() => {
    if (!text) return setLast(undefined);
    let isLatest = true;
    const timer = setTimeout(async () => {
      const result = await run(text);
      if (isLatest) setLast({ text, result });
    }, delay);
    return () => {
      isLatest = false;
      clearTimeout(timer);
    };
  }, [text, delay]);
  return last;
}
