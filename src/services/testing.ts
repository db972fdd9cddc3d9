import { vi } from 'vitest';

/** Lets time limits and pauses pass twenty times as fast. */
export async function hurry<Answer>(run: () => Promise<Answer>): Promise<Answer> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const driver = setInterval(() => vi.advanceTimersByTime(100), 5);
  try {
    return await run();
  } finally {
    clearInterval(driver);
    vi.useRealTimers();
  }
}
