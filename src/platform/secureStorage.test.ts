/*
 * Tests the encrypted secret storage together with the browser database that holds its keys and
 * secrets. Each simulated page load imports the module afresh, so the keys held in memory are gone
 * and only the database carries over. The tests also read and change the database directly, to see
 * what is really stored and to imitate a lost key.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { browserData } from './browserData';

/** Loads the module again, as after reloading the page. */
async function restarted() {
  vi.resetModules();
  return import('./secureStorage');
}

// Both stores are emptied together, because secrets left without their key would make the next key
// load throw `SecretsLost`.
beforeEach(async () => {
  await browserData((db) => Promise.all([db.clear('keys'), db.clear('secrets')]));
});

const input = new Uint8Array([1, 2, 3]);

test('simultaneous first calls share one device key, even from two pages, and the key survives a restart', async () => {
  const pages = [await restarted(), await restarted()];
  // Two calls on each of two module copies give four answers, and a later load adds a fifth. They
  // are compared as text, because a set would treat equal arrays as different values.
  const answers = await Promise.all(pages.flatMap((page) => [page, page].map((p) => p.deviceSecret.derive(input))));
  answers.push(await (await restarted()).deviceSecret.derive(input));
  expect(new Set(answers.map(String)).size).toBe(1);
  expect(answers[0]).toHaveLength(32);
});

test("a secret can be read after a restart and isn't stored in plain text", async () => {
  await (await restarted()).writeSecret('words', 'zoo zoo wrong');
  const stored = await browserData((db) => db.get('secrets', 'words'));
  // Latin-1 turns each byte into one character, so unencrypted text would show up here.
  expect(Buffer.from(stored?.data ?? new ArrayBuffer(0)).toString('latin1')).not.toContain('zoo');
  const { readSecret, removeSecret } = await restarted();
  expect(await readSecret('words')).toBe('zoo zoo wrong');
  await removeSecret('words');
  expect(await readSecret('words')).toBe(null);
});

test("a lost key is reported, and the secrets that it encrypts aren't overwritten", async () => {
  await (await restarted()).writeSecret('words', 'zoo');
  const read = () => browserData((db) => db.get('secrets', 'words'));
  const before = await read();
  await browserData((db) => db.clear('keys'));
  const { deviceSecret, readSecret, writeSecret, eraseSecrets } = await restarted();
  // Must be imported after the restart. Resetting the modules creates a new `SecretsLost` class,
  // and an error of the new class isn't an instance of the old one.
  const { SecretsLost } = await import('./secretsLost');
  await expect(deviceSecret.derive(input)).rejects.toThrow(SecretsLost);
  await expect(readSecret('words')).rejects.toThrow(SecretsLost);
  await expect(writeSecret('words', 'new')).rejects.toThrow(SecretsLost);
  expect(await read()).toEqual(before);
  expect(await browserData((db) => db.count('keys'))).toBe(0);

  // No restart follows, so this also checks that erasing makes the running module forget its
  // failed key load.
  await eraseSecrets();
  await writeSecret('words', 'new');
  expect(await readSecret('words')).toBe('new');
  // An encrypted secret of another device, as if that device's files had been copied to this one.
  await browserData(async (db) => before && db.put('secrets', before, 'words'));
  await expect(readSecret('words')).rejects.toThrow(SecretsLost);
});

test('a database that the browser closed is opened again', async () => {
  const { readSecret, writeSecret } = await restarted();
  await writeSecret('words', 'zoo');
  // Only the first transaction fails. Later ones use the real method, so the read succeeds if it
  // is tried again.
  const begin = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The database connection is closing.', 'InvalidStateError');
  });
  onTestFinished(() => begin.mockRestore());
  expect(await readSecret('words')).toBe('zoo');
});
