/** Tests for a wallet that has lost its keys or its records, for a forgotten PIN, and for erasing the wallet. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { DARK, SMALL_DARK, SMALL_LIGHT, saveScreenshot, test } from './harness';
import { acceptPolicy, choosePin, PIN, press, restoreWallet, typePin, WORDS } from './steps';

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

/** Returns everything that the wallet stores in the browser, as one text. */
const storedData = (page: Page) =>
  page.evaluate(async () => {
    const ask = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const found: unknown[] = [];
    for (const { name = '' } of await indexedDB.databases()) {
      const db = await ask(indexedDB.open(name));
      for (const store of db.objectStoreNames) found.push(await ask(db.transaction(store).objectStore(store).getAll()));
      db.close();
    }
    return JSON.stringify(found);
  });

/** Deletes the encryption keys but not the files, as on a new phone that was set up from a backup. */
const loseKeys = (page: Page) =>
  page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open('pelora-device');
        opening.onerror = reject;
        opening.onsuccess = () => {
          const transaction = opening.result.transaction('keys', 'readwrite');
          transaction.objectStore('keys').clear();
          transaction.oncomplete = resolve;
        };
      }),
  );

test.for([DARK, SMALL_LIGHT])(
  'a wallet that has lost its keys is restored from its words, %o',
  async (appearance, { openWallet }) => {
    const page = await openWallet(appearance);
    const home = page.getByTestId('menu-home-button');
    await restoreWallet(page);
    await loseKeys(page);
    await page.reload();
    await typePin(page);
    await page.getByText("Your wallet can't be opened any more").waitFor();
    await saveScreenshot(page, `lost-keys-${appearance.theme}`);
    await press(page, 'Try again');
    await typePin(page);
    await press(page, 'Restore wallet');
    await page.getByText('Choose a new PIN').waitFor();
    await page.getByTestId('pin-pad-back-button').click();
    await page.getByText('Welcome to Pelora').waitFor();
    await saveScreenshot(page, `lost-keys-${appearance.theme}-restore`);
    expect(await page.getByRole('button', { name: 'Create wallet' }).count()).toBe(0);

    // The old wallet is kept until the user has entered the words.
    await page.reload();
    await typePin(page);
    await press(page, 'Restore wallet');
    await choosePin(page);
    await page.getByTestId('minemonic-input').fill(WORDS.replaceAll(' ', '\n'));
    await press(page, 'Restore');
    await page.getByRole('alertdialog').getByText('Restore', { exact: true }).click();
    await home.waitFor();
    await page.reload();
    await typePin(page);
    await home.waitFor();
  },
);

test('after three wrong PINs, the wallet explains how to restore it without the PIN, and that works', async ({
  openWallet,
}) => {
  const page = await openWallet(SMALL_DARK);
  const alert = page.getByRole('alert');
  const told: string[] = [];
  const typeWrong = async () => {
    await page.keyboard.type('111111');
    await alert.waitFor({ state: 'detached' });
    told.push(await alert.innerText());
  };
  await restoreWallet(page);
  await page.reload();
  await page.getByText('Enter your PIN').waitFor();
  for (let count = 0; count < 3; count++) await typeWrong();
  const slip = 'Wrong PIN. Try again.';
  expect(told.splice(0)).toEqual([slip, slip, expect.stringMatching(/12 words.*delete this site’s data/)]);
  await saveScreenshot(page, 'forgotten-pin');

  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Storage.clearDataForOrigin', { origin: new URL(page.url()).origin, storageTypes: 'all' });
  await page.reload();
  await acceptPolicy(page);
  await press(page, 'Restore wallet');
  // A PIN that is only being chosen can't be forgotten, so wrong entries don't lead to the advice for a forgotten PIN.
  await page.getByText('Choose a new PIN').waitFor();
  await page.keyboard.type(PIN);
  await page.getByText('Enter the PIN again').waitFor();
  for (let count = 0; count < 3; count++) await typeWrong();
  expect(told).toEqual([slip, slip, slip]);
  await page.keyboard.type(PIN);
  await page.getByTestId('minemonic-input').fill(WORDS);
  await press(page, 'Restore');
  await page.getByRole('alertdialog').getByText('Restore', { exact: true }).click();
  await page.getByTestId('menu-home-button').waitFor();
});

test('an interrupted reset is completed at the next start', async ({ openWallet, errors }) => {
  const page = await openWallet();
  await restoreWallet(page);
  expect(await storedData(page)).toContain(TRON);
  // The page crashes as soon as the keys are deleted, before the other data is deleted.
  const devTools = await page.context().newCDPSession(page);
  await page.exposeFunction('die', () => void devTools.send('Page.crash').catch(() => {}));
  await page.evaluate(() => {
    const { clear } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.clear = function () {
      if (this.name === 'secrets') {
        this.transaction.oncomplete = () => {
          (globalThis as never as { die(): void }).die();
          // Blocks the page until it has crashed, so that it deletes nothing else.
          for (;;);
        };
      }
      return clear.call(this);
    };
  });
  await page.getByTestId('menu-settings-button').click();
  await page.getByTestId('settings-reset-wallet-button').click();
  await press(page, 'Erase');
  const crashed = page.waitForEvent('crash');
  await typePin(page);
  await crashed;

  const next = await openWallet();
  await next.getByText('Welcome to Pelora').waitFor();
  expect(await storedData(next)).not.toContain(TRON);
  errors.length = 0;
});

test('a wallet whose database files are damaged can be opened without them', async ({ openWallet }) => {
  const page = await openWallet();
  await restoreWallet(page);
  // Leaves the wallet for another file of the same origin. Otherwise the running wallet would overwrite the damaged
  // files with intact ones.
  await page.goto('/favicon.ico');
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        const opening = indexedDB.open('pelora-records');
        opening.onsuccess = () => {
          const texts = opening.result.transaction('texts', 'readwrite').objectStore('texts');
          for (const path of ['Realm.accounts2', 'Realm.globalStatus']) {
            texts.delete(IDBKeyRange.bound([path], [path, []]));
            texts.put('#1.1\n109', [path, 1]);
          }
          texts.transaction.oncomplete = resolve;
        };
      }),
  );
  await page.goto('/');
  for (const file of ['Realm.accounts2', 'Realm.globalStatus']) {
    await page.getByText(`${file} cannot be read`).waitFor();
    await saveScreenshot(page, 'damaged');
    await press(page, 'Open without this file');
  }
  await typePin(page);
  await page.getByText('11 accounts').waitFor();
});

test('if the browser has lost all data, the wallet says so instead of calling the keys safe, and offers to restore it from the words', async ({
  openWallet,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  // Leaves the wallet for another file of the same origin, because databases can't be deleted while the wallet has them
  // open.
  await page.goto('/favicon.ico');
  await page.evaluate(() => {
    for (const name of ['pelora-records', 'pelora-device']) indexedDB.deleteDatabase(name);
  });
  await page.goto('/');
  await page.getByText('this browser has lost it').waitFor();
  await saveScreenshot(page, 'lost-browser');
  expect(await page.getByText('Your keys are safe').count()).toBe(0);
  await press(page, 'Restore with your 12 words');
  await acceptPolicy(page);
  await choosePin(page);
  await page.getByTestId('minemonic-input').waitFor();
});
