/** Fills a wallet that was just restored with as many records as it would have after five years. */
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import type { Page } from 'playwright-core';
import { openDatabase, readDatabaseFiles, rewriteDatabase } from '../../src/platform/database/files.ts';
import { createMemoryFiles } from '../../src/platform/database/memoryFiles.ts';
import type { Account2 } from '../../src/wallet/accounts/records.ts';
import { accountsDatabase } from '../../src/wallet/accounts/schema.ts';

const { path } = accountsDatabase;
const ACCOUNTS = 60;
const ASSETS = 3_000;
const TRANSACTIONS = 56_000;
/** Number of assets whose value was stored every day. */
const SHOWN = 40;
/** Number of days on which these values were stored. */
const DAYS = 1_825;
const DAY = 86_400_000;

const hex = (length: number, seed: number) =>
  Array.from({ length }, (_, index) => (Math.imul(seed + 1, 2654435761 + index * 40503) >>> 12) % 16)
    .map((digit) => digit.toString(16))
    .join('');

/**
 * Adds years of records to an accounts database. Takes and returns the content of the database file, as the list of
 * strings that were written to it.
 */
async function grow(texts: readonly string[]): Promise<readonly string[]> {
  const files = createMemoryFiles();
  for (const text of texts) files.append(path, text);
  await readDatabaseFiles([path], files);
  const db = openDatabase(accountsDatabase);
  const now = Date.now();
  db.write(() => {
    const own = db.objects('Account2').length;
    for (let number = own; number < ACCOUNTS; number++) {
      const address = `0x${hex(40, number)}`;
      db.save('Account2', {
        id: `${COIN.ETH}-${address}`,
        address,
        name: `Watch ${number}`,
        alias: `watch ${number}`,
        family: COIN.ETH,
        type: ACCOUNT_TYPE.READONLY,
        hide: false,
        showOnHome: true,
        createdAt: now + number,
      });
    }
    const accounts = db.objects('Account2').records;
    const byFamily = [COIN.TRX, COIN.ETH, COIN.BSC].map((family) => accounts.filter((one) => one.family === family));
    for (let number = db.objects('Asset').length; number < ASSETS; number++) {
      const holders = byFamily[number % 3] as Account2[];
      const { address, family } = holders[number % holders.length] as Account2;
      const id = family === COIN.TRX ? `T${hex(33, number)}` : `0x${hex(40, number + ASSETS)}`;
      const names = { name: `Token ${number}`, abbr: `T${number}` };
      // Shows SHOWN + 1 assets on the home screen. Only SHOWN of them get daily values below, so one asset is shown
      // without a stored value.
      const asset = { id, ...names, family, hide: false, hidePortfolio: number > SHOWN, precision: 6, price: 1 };
      db.save('Balance', { id: `${address}-${id}`, value: `${number / 7}`, address, asset });
    }
    const shown = db.objects('Asset').filtered('hidePortfolio == false').records;
    for (let day = DAYS; day > 0; day--) {
      for (const asset of shown.slice(0, SHOWN)) {
        const numbers = { amount: day / 7, price: 1, totalPrice: day / 7, currency: 'USD' };
        db.save('Snapshot', { assetId: asset.id, ...numbers, updated_at: now - day * DAY, asset });
      }
    }
    for (let number = 0; number < TRANSACTIONS; number++) {
      const { address, family } = accounts[number % accounts.length] as Account2;
      const [from, to] = number % 3 ? [address, hex(40, number % 500)] : [hex(40, number % 500), address];
      db.save('Transaction', {
        hash: hex(56, number) + number.toString(16).padStart(8, '0'),
        assetId: String(family),
        assetName: 'COIN',
        type: 1,
        block: 60_000_000 + number,
        amount: number / 7,
        status: 1,
        confirmations: 20,
        family,
        fromAddress: from,
        toAddress: to,
        timestamp: now - (TRANSACTIONS - number) * 2_800_000,
      });
    }
  });
  rewriteDatabase(path);
  return files.read(path);
}

/**
 * Adds years of records to the browser storage of a restored wallet. The wallet reads them when the page is loaded
 * again.
 */
export async function addYears(page: Page) {
  const exchange = (replacements: readonly string[] = []) =>
    page.evaluate(
      ([name, newTexts]) =>
        new Promise<string[]>((resolve, reject) => {
          const opening = indexedDB.open('pelora-records');
          opening.onerror = reject;
          opening.onsuccess = () => {
            const texts = opening.result.transaction('texts', 'readwrite').objectStore('texts');
            const range = IDBKeyRange.bound([name], [name, []]);
            const reading = texts.getAll(range);
            if (newTexts.length > 0) texts.delete(range);
            for (const [index, text] of newTexts.entries()) texts.put(text, [name, index + 1]);
            texts.transaction.oncomplete = () => resolve(reading.result);
          };
        }),
      [path, replacements] as const,
    );
  await exchange(await grow(await exchange()));
}
