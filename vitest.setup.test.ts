/*
 * Checks that the raised default timeout gives way to one that is passed as a number or in an
 * options object.
 */
import { expect, test, vi } from 'vitest';

const never = () => expect('pending').toBe('done');

// The limit of 10 seconds is below the default of 60, so the test fails if a caller's 100 ms are
// ignored.
test('a timeout that the caller gives to vi.waitFor or vi.waitUntil holds', { timeout: 10_000 }, async () => {
  await expect(vi.waitFor(never, 100)).rejects.toThrow("expected 'pending' to be 'done'");
  await expect(vi.waitFor(never, { timeout: 100 })).rejects.toThrow("expected 'pending' to be 'done'");
  await expect(vi.waitUntil(() => false, 100)).rejects.toThrow('Timed out');
});
