/*
 * Checks the migration by writing records under an old version number and opening the same data
 * with the current version. Both opens share one set of in-memory files, which is how the second
 * finds what the first saved. One case starts below every step's threshold, the other between two
 * thresholds, to show that earlier steps are skipped.
 */
import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { AVA_ADDRESS, ZBTC_ADDRESS } from '@/config/tokens';
import { openDatabase, readDatabaseFiles } from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { migrateAccounts } from './migration';
import { accountsDatabase } from './schema';

const account = {
  address: 'TOld',
  name: 'Old',
  alias: '@old',
  type: 0,
  family: COIN.TRX,
  hide: false,
  showOnHome: true,
  createdAt: 7,
};

/** Creates a database of an older version, and opens it with the current version. */
async function migrated(schemaVersion: number) {
  const files = createMemoryFiles();
  // The files are read again before each open, so the second open works on the stored data and its
  // old version number.
  const open = async (version: number) => {
    await readDatabaseFiles([accountsDatabase.path], files);
    return openDatabase({ ...accountsDatabase, schemaVersion: version }, migrateAccounts);
  };
  const old = await open(schemaVersion);
  old.write(() => {
    old.save('Account', account);
    old.save('Asset', { id: '26', name: 'Smart Chain', family: 26, abbr: 'BSC', currency: null });
    old.save('Snapshot', { assetId: '26', totalPrice: 5, currency: null });
  });
  return open(accountsDatabase.schemaVersion);
}

test('a database of the first version keeps all its data when it is opened', async () => {
  const db = await migrated(100);
  // The new key joins family 1 and the address, while the old `Account` record stays under the
  // address alone.
  expect(db.objectForKey('Account2', '1-TOld')).toMatchObject(account);
  expect(db.objectForKey('Account', 'TOld')).toMatchObject(account);
  expect(db.objectForKey('Asset', '26')).toMatchObject({ abbr: 'BNB', currency: 'USD' });
  expect(db.objects('Snapshot').records).toMatchObject([{ totalPrice: 5, currency: 'USD' }]);
  expect(db.objectForKey('Asset', ZBTC_ADDRESS)).toMatchObject({
    fixed: true,
    options: { key: 'isTRC20', value: 'false' },
  });
  // There is no BNB account, so AVA has no balance.
  expect(db.objectForKey('Asset', AVA_ADDRESS)?.link).toEqual([]);
  expect(db.objectForKey('Balance', `TOld-${ZBTC_ADDRESS}`)?.asset?.abbr).toBe('ZBTC');
});

test("a database of a later version only runs the steps that it hasn't had yet", async () => {
  const db = await migrated(107);
  expect(db.objectForKey('Account2', '1-TOld')).toBeDefined();
  // 107 is below 108 and 109 only, so the abbreviation changes, but the currency step (104) and
  // the token step (101) don't run.
  expect(db.objectForKey('Asset', '26')).toMatchObject({ abbr: 'BNB', currency: null });
  expect(db.objectForKey('Asset', ZBTC_ADDRESS)).toBeUndefined();
});
