import { vi } from 'vitest';

/**
 * Makes timeouts and delays pass about twenty times as fast in tests. While the machine is busy, they pass more slowly.
 * Otherwise requests would time out before the sandbox can answer. Returns a function that restores the real timers.
 */
export function speedUpTimers(): () => void {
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

export async function withFastTimers<Answer>(run: () => Promise<Answer>): Promise<Answer> {
  const end = speedUpTimers();
  try {
    return await run();
  } finally {
    end();
  }
}
