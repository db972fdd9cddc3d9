import { afterEach, beforeEach, expect, test, vi } from 'vitest';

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
  expect(JSON.stringify([...device.stored])).not.toContain('twelve');
  await vi.advanceTimersByTimeAsync(29_999);
  expect(device.clipboard).toBe('twelve words');
  await vi.advanceTimersByTimeAsync(1);
  expect(device.clipboard).toBe('');

  await copySecret('twelve words', 'Copied');
  device.clipboard = 'an address';
  await vi.advanceTimersByTimeAsync(60_000);
  expect(device.clipboard).toBe('an address');
  expect(device.stored.size).toBe(0);
});

test.each([
  ['too early', 10_000, {}, ['twelve words', '']],
  ['late', 3_600_000, {}, ['', '']],
  ['on a clock that was set back', -3_600_000, {}, ['', '']],
  ['where nobody may read', 40_000, { mayRead: false }, ['', '']],
  ['where the system wipes it itself', 40_000, { wipes: true }, ['twelve words', 'twelve words']],
])(
  'a wallet that starts again %s removes the secret that an earlier run has copied',
  async (_, away, how, [atOnce, later]) => {
    Object.assign(device, how);
    const { copySecret } = await start();
    await copySecret('twelve words', 'Copied');
    await start(away);
    expect(device.clipboard).toBe(atOnce);
    await vi.advanceTimersByTimeAsync(30_000);
    expect(device.clipboard).toBe(later);
  },
);
