import { vi } from 'vitest';

/**
 * Lets time limits and pauses pass twenty times as fast; on a busy machine less, or requests would run out of time.
 * Answers the function that ends it.
 */
export function quicken(): () => void {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let before = performance.now();
  const driver = setInterval(() => {
    const isIdle = performance.now() - before < 15;
    vi.advanceTimersByTime(isIdle ? 100 : 10);
    before = performance.now();
  }, 5);
  return () => {
    clearInterval(driver);
    vi.useRealTimers();
  };
}

export async function hurry<Answer>(run: () => Promise<Answer>): Promise<Answer> {
  const end = quicken();
  try {
    return await run();
  } finally {
    end();
  }
}
