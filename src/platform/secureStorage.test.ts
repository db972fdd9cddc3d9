import { beforeEach, expect, test, vi } from 'vitest';
import { browserData } from './browserData';

/** The module as after a restart of the page. */
async function restarted() {
  vi.resetModules();
  return import('./secureStorage');
}

beforeEach(async () => {
  const db = await browserData();
  await Promise.all([db.clear('keys'), db.clear('secrets')]);
});

const input = new Uint8Array([1, 2, 3]);

test('calls at first use share one key, also from two pages, and it outlives a restart', async () => {
  const pages = [await restarted(), await restarted()];
  const answers = await Promise.all(pages.flatMap((page) => [page, page].map((p) => p.deviceSecret.derive(input))));
  answers.push(await (await restarted()).deviceSecret.derive(input));
  expect(new Set(answers.map(String)).size).toBe(1);
  expect(answers[0]).toHaveLength(32);
});

test('a secret is read back after a restart and lies nowhere in the clear', async () => {
  await (await restarted()).writeSecret('words', 'zoo zoo wrong');
  const stored = await (await browserData()).get('secrets', 'words');
  expect(Buffer.from(stored?.data ?? new ArrayBuffer(0)).toString('latin1')).not.toContain('zoo');
  const { readSecret, removeSecret } = await restarted();
  expect(await readSecret('words')).toBe('zoo zoo wrong');
  await removeSecret('words');
  expect(await readSecret('words')).toBe(null);
});

test('a lost key is an error and nothing is written over the secrets it guards', async () => {
  await (await restarted()).writeSecret('words', 'zoo');
  const db = await browserData();
  const before = await db.get('secrets', 'words');
  await db.clear('keys');
  const { deviceSecret, readSecret, writeSecret } = await restarted();
  for (const call of [deviceSecret.derive(input), readSecret('words'), writeSecret('words', 'new')]) {
    await expect(call).rejects.toThrow('lost the key');
  }
  expect(await db.get('secrets', 'words')).toEqual(before);
  expect(await db.count('keys')).toBe(0);
});
