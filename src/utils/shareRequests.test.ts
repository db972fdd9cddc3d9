/*
 * Counts the calls that get through `shareRequests` to `ask`, with fake timers in place of the
 * real wait.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { shareRequests } from './shareRequests';

test('calls with the same arguments share one request for a short time, but not after a failure', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const ask = vi.fn(async (what: string) => {
    if (what === 'broken') throw new Error('no answer');
    return what.toUpperCase();
  });
  const shared = shareRequests(ask);
  expect(await Promise.all([shared('a'), shared('a'), shared('b')])).toEqual(['A', 'A', 'B']);
  await shared('a');
  // One call each for "a" and "b"; the other two reused the result for "a".
  expect(ask).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(2_000);
  await shared('a');
  await expect(shared('broken'), 'the first call').rejects.toThrow('no answer');
  await expect(shared('broken'), 'the second call').rejects.toThrow('no answer');
  // The two from before, one for "a" after its result expired, and two for "broken", because a
  // rejection is forgotten at once.
  expect(ask).toHaveBeenCalledTimes(5);
});
