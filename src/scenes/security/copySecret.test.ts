/*
 * Checks that a copied secret disappears from the clipboard in time, also across restarts of the
 * wallet. The clipboard and the storage are replaced by functions that work on one shared `device`
 * object, and fake timers stand in for real waiting. `start` loads a fresh copy of the module
 * under test while `device` keeps its content, just as a phone keeps clipboard and storage when an
 * app ends. Each test therefore has to call `start` before it copies anything.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

/**
 * `mayRead` and `wipes` choose how the phone behaves: whether the app may read the clipboard, and
 * whether the system removes secrets by itself.
 */
const device = { clipboard: '', mayRead: true, wipes: false, stored: new Map<string, unknown>() };

vi.mock('@/platform/clipboard', () => ({
  readClipboardUnasked: async () => (device.mayRead ? device.clipboard : null),
  writeClipboard: async (clipboard: string) => void Object.assign(device, { clipboard }),
  writeSecretToClipboard: async (text: string) => {
    device.clipboard = text;
    return device.wipes;
  },
}));
vi.mock('@/wallet/keyValueStorage', () => ({
  keyValueStorage: {
    json: async (key: string) => device.stored.get(key) ?? null,
    setJSON: async (key: string, value: unknown) => void device.stored.set(key, value),
    clean: async (key: string) => void device.stored.delete(key),
  },
}));

/** Simulates a restart of the wallet after `later` milliseconds. Timers and variables of the previous run are gone. */
async function start(later = 0) {
  const now = Date.now();
  vi.clearAllTimers();
  // Moves the clock without running timers, so the time away passes as if the app had been closed.
  vi.setSystemTime(now + later);
  vi.resetModules();
  const wallet = await import('./copySecret');
  await wallet.wipeForgottenSecrets();
  return wallet;
}

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(device, { clipboard: '', mayRead: true, wipes: false });
  device.stored.clear();
});
afterEach(() => vi.useRealTimers());

test('a copied secret is removed from the clipboard after 30 seconds, unless something else was copied since', async () => {
  const { copySecret } = await start();
  await copySecret('twelve words', 'Copied');
  // The stored note may identify the secret but must not contain any of its words.
  expect(JSON.stringify([...device.stored])).not.toContain('twelve');
  // Stops one millisecond before the 30 seconds are over, to prove that the secret isn't removed
  // too early.
  await vi.advanceTimersByTimeAsync(29_999);
  expect(device.clipboard).toBe('twelve words');
  await vi.advanceTimersByTimeAsync(1);
  expect(device.clipboard).toBe('');

  await copySecret('twelve words', 'Copied');
  device.clipboard = 'an address';
  // The timer still runs and deletes its note, but it leaves the clipboard alone because the hash
  // no longer matches.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(device.clipboard).toBe('an address');
  expect(device.stored.size).toBe(0);
});

// Time left in each case: 30,000 - 10,000 = 20,000 ms, so a new timer is set; 30,000 - 3,600,000
// is negative, so the secret is wiped at once; 30,000 + 3,600,000 exceeds the full lifetime, so it
// is wiped as well. In the last case no note is left after copying, so the restart finds nothing
// to do.
test.each([
  ['stays in the clipboard until its 30 seconds are over', 10_000, {}, ['twelve words', '']],
  ['is removed at once if its 30 seconds are over', 3_600_000, {}, ['', '']],
  ['is removed at once if the clock was set back', -3_600_000, {}, ['', '']],
  ['is removed at once if the app may not read the clipboard', 40_000, { mayRead: false }, ['', '']],
  [
    'is left to the system if that removes secrets automatically',
    40_000,
    { wipes: true },
    ['twelve words', 'twelve words'],
  ],
])('after a restart of the wallet, a secret that was copied before %s', async (_, away, how, [atOnce, later]) => {
  Object.assign(device, how);
  const { copySecret } = await start();
  await copySecret('twelve words', 'Copied');
  await start(away);
  expect(device.clipboard).toBe(atOnce);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(device.clipboard).toBe(later);
});
