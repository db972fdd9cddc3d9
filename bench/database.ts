/**
 * Compares the wallet's object database with plain SQLite: opening a long transaction history, and storing a page of
 * it. SQLite keeps the fields as columns, with the same primary key and no other index.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Sqlite from 'libsql';
import { openDatabase, readDatabaseFiles } from '../src/platform/database/files.ts';
import { createNodeFiles } from '../src/platform/database/nodeFiles.ts';
import { accountsDatabase } from '../src/wallet/accounts/schema.ts';
import { median } from './parts/measures.ts';

const TRANSACTIONS = 10_000;
const PAGE = 20;
const ROUNDS = 40;

/**
 * Gives the same digits for the same seed, so both databases get equal records and each run
 * repeats them. The shift first reduces the product to 32 bits, and the remainder then leaves a
 * digit from 0 to 15.
 */
const hex = (length: number, seed: number) =>
  Array.from({ length }, (_, index) => ((seed * 2654435761 + index * 40503 * (seed + 7)) >>> 12) % 16)
    .map((digit) => digit.toString(16))
    .join('');

/** Returns a transaction. Higher numbers make newer transactions. */
const transaction = (number: number) =>
  ({
    hash: hex(56, number) + number.toString(16).padStart(8, '0'),
    assetId: '1',
    assetName: 'TRX',
    type: 1,
    block: 60_000_000 + number,
    amount: number / 7,
    status: 1,
    toAddress: `T${hex(33, number % 50)}`,
    fromAddress: `T${hex(33, number % 3)}`,
    timestamp: 1_700_000_000_000 + number * 60_000,
    confirmations: 20,
    family: 1,
  }) as const;
/**
 * Runs from the newest to the oldest: page(0) gives transactions 20 down to 1 and page(20) gives
 * 40 down to 21, so pages don't overlap.
 */
const page = (start: number) => Array.from({ length: PAGE }, (_, index) => transaction(start + PAGE - index));

const folder = mkdtempSync(join(tmpdir(), 'pelora-bench-'));
const { path } = accountsDatabase;

const files = createNodeFiles(folder);

async function open() {
  await readDatabaseFiles([path], files);
  return openDatabase(accountsDatabase);
}

/**
 * The order of these keys sets the order of the table's columns. The insert names no columns, so
 * Object.values in storeBare must give the values in this same order.
 */
const columns = Object.keys(transaction(0));
const INSERT = `INSERT OR REPLACE INTO transactions VALUES (${columns.map(() => '?')})`;
const openBare = () => new Sqlite(join(folder, 'bare'));

/**
 * Both handles are replaced in each opening round. The store functions read these variables when
 * they are called, so they write to the latest opened database.
 */
let wallet = await open();
let bare = openBare();
bare.exec(`PRAGMA journal_mode = WAL; CREATE TABLE transactions (${columns}, PRIMARY KEY (hash))`);

const storeInWallet = (start: number) =>
  wallet.write(() => {
    for (const record of page(start)) wallet.save('Transaction', record);
  });
/**
 * Calling the returned function at once stores the whole page in one transaction, like the single
 * write of storeInWallet.
 */
const storeBare = (start: number) =>
  bare.transaction(() => {
    const insert = bare.prepare(INSERT);
    for (const record of page(start)) insert.run(...Object.values(record));
  })();

const times: Record<string, number[]> = {};
async function time(name: string, work: () => unknown) {
  const start = performance.now();
  await work();
  times[name] = [...(times[name] ?? []), performance.now() - start];
}

// Fills both databases with 500 pages, outside the measured time.
for (let start = 0; start < TRANSACTIONS; start += PAGE) {
  storeInWallet(start);
  storeBare(start);
}
for (let round = 0; round < ROUNDS; round++) {
  // Closes the files first, so that the measured time includes opening them, as at a start of the wallet.
  files.close();
  bare.close();
  await time('open', async () => {
    wallet = await open();
    wallet.objects('Transaction').sorted('timestamp', true).slice(0, PAGE);
  });
  await time('open bare', () => {
    bare = openBare();
    // No index covers the timestamp, so SQLite has to scan the whole table to find the newest
    // rows.
    bare.prepare(`SELECT * FROM transactions ORDER BY timestamp DESC LIMIT ${PAGE}`).all();
  });
}
for (let round = 0; round < ROUNDS; round++) {
  // Continues after the filled range, at 10000, 10020 and so on, so each round adds new hashes
  // instead of replacing rows.
  const start = TRANSACTIONS + round * PAGE;
  await time('store', () => storeInWallet(start));
  await time('store bare', () => storeBare(start));
}
rmSync(folder, { recursive: true });

function report(title: string, name: string) {
  const own = median(times[name] ?? []);
  // Relies on the measurement names: 'open' is compared with 'open bare'. A name without times
  // makes median throw.
  const other = median(times[`${name} bare`] ?? []);
  console.log(
    `${title}: ${own.toFixed(2)} ms, bare SQLite ${other.toFixed(2)} ms, ${(own / other).toFixed(2)} times (aim 1.5)`,
  );
}
report(`Open ${TRANSACTIONS} transactions and read the newest ${PAGE}`, 'open');
report(`Store ${PAGE} transactions`, 'store');
