import { useEffect, useEffectEvent, useState } from 'react';

/**
 * Checks a text as it is typed, when `delay` has passed since its last change. Answers the result of the latest check
 * with the text that it is about: a text that was changed since is not checked yet.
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
