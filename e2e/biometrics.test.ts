/** The PIN that only the owner's finger brings back: a passkey with a secret, as Chromium's virtual authenticator has it. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { openDatabase, readDatabaseFiles } from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { type Status, statusDatabase } from '@/wallet/status/schema';
import { test } from './harness';
import { addFinger, press, restoreWallet, typePin } from './steps';

/** Switches the biometric unlock off in the stored settings, as the settings screen does. */
async function switchOff(page: Page) {
  const { path } = statusDatabase;
  const texts = await page.evaluate(
    (name) =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('pelora-records');
        opening.onerror = reject;
        opening.onsuccess = () => {
          const range = IDBKeyRange.bound([name], [name, []]);
          const reading = opening.result.transaction('texts').objectStore('texts').getAll(range);
          reading.onsuccess = () => resolve(reading.result);
        };
      }),
    path,
  );
  const files = createMemoryFiles();
  for (const text of texts) files.append(path, text);
  await readDatabaseFiles([path], files);
  const settings = openDatabase(statusDatabase);
  settings.write(() => settings.save<Status>('Status', { id: '1', biometry: false }));
  const change = (await files.read(path)).at(-1) as string;
  await page.evaluate(
    ([name, text]) =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open('pelora-records');
        opening.onerror = reject;
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('texts', 'readwrite');
          // Later than all that the page has written.
          transaction.objectStore('texts').put(text, [name, 1e9]);
          transaction.oncomplete = resolve;
        };
      }),
    [path, change] as const,
  );
}

const home = (page: Page) => page.getByTestId('menu-home-button');
const fingerButton = (page: Page) => page.getByRole('button', { name: 'Unlock with biometrics' });

/** Starts the wallet anew, gives it the time to ask for the finger, and opens it by the PIN. */
async function openByPin(page: Page) {
  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  await page.waitForTimeout(800);
  expect([await home(page).count(), await fingerButton(page).count()]).toEqual([0, 0]);
  await typePin(page);
  await home(page).waitFor();
}

test('once switched off, the finger is not asked for at any later start', async ({ openWallet }) => {
  const page = await openWallet();
  const { countUses } = await addFinger(page);
  const restored = restoreWallet(page);
  await press(page, 'Turn on');
  await restored;
  await page.reload();
  await home(page).waitFor();

  await switchOff(page);
  const before = await countUses();
  await openByPin(page);
  await openByPin(page);
  expect(await countUses()).toBe(before);
});

test('a finger that is refused when it is to be turned on leaves the PIN alone', async ({ openWallet }) => {
  const page = await openWallet();
  const { setOwner } = await addFinger(page);
  const restored = restoreWallet(page);
  await page.getByRole('button', { name: 'Turn on', exact: true }).waitFor();
  await setOwner(false);
  await press(page, 'Turn on');
  await page.getByText('Access denied').waitFor();
  await press(page, 'OK');
  await restored;
  await setOwner(true);
  await openByPin(page);
});
