import { expect, test, vi } from 'vitest';
import { shareRequests } from './shareRequests';

test('calls with the same arguments share one request for a short time, but not after a failure', async () => {
  vi.useFakeTimers();
  const ask = vi.fn(async (what: string) => {
    if (what === 'broken') throw new Error('no answer');
    return what.toUpperCase();
  });
  const shared = shareRequests(ask);
  expect(await Promise.all([shared('a'), shared('a'), shared('b')])).toEqual(['A', 'A', 'B']);
  await shared('a');
  expect(ask).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(2_000);
  await shared('a');
  for (let count = 0; count < 2; count++) await expect(shared('broken')).rejects.toThrow('no answer');
  expect(ask).toHaveBeenCalledTimes(5);
});
