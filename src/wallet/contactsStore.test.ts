/*
 * Tests the uniqueness rules of the address book, and the migration of the contacts and status
 * databases. The migration test first stores records under an old version number and then opens
 * the database normally, so that the real migration function runs on them. All data lives in
 * memory files that are replaced before each test.
 */
import { COIN } from '@wallet-sdk/coins';
import { beforeEach, expect, test } from 'vitest';
import {
  type Database,
  type DatabaseDescriptor,
  openDatabase,
  type Records,
  type RecordType,
  readDatabaseFiles,
} from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { Contact, contactsDatabase, openContactsStore } from './contactsStore';
import { migrateShowApplePay, statusDatabase } from './status/schema';

beforeEach(() => readDatabaseFiles([contactsDatabase.path, statusDatabase.path], createMemoryFiles()));

test('a name is unique regardless of upper and lower case, an address only on its own chain', async () => {
  const store = openContactsStore();
  // An empty address book accepts a name before its length is checked, so 40 characters pass here
  // but fail below, where the limit of 32 applies.
  expect(store.isAliasUnique('a'.repeat(40))).toBe(true);
  store.initContacts([{ name: 'Ana Lima', address: '0x01', family: 3 }]);
  expect(store.contacts.records).toMatchObject([{ id: '3-0x01', alias: '@ana_lima' }]);
  const names = ['@ana_lima', 'ANA LIMA', '', 'a'.repeat(40), 'Bea'];
  // The first name equals the stored alias, and the second matches the stored name once case is
  // ignored. The empty and the overlong name are refused without a search.
  expect(names.filter((name) => store.isAliasUnique(name))).toEqual(['Bea']);
  expect(store.isAddressUnique('0x01', COIN.ETH)).toBe(false);
  expect(store.isAddressUnique('0x01', COIN.BSC)).toBe(true);
  // The contact exists only with family 3, so the lookup with 26 finds nothing, and the error
  // comes before anything is marked as changed or written.
  await expect(store.updateAlias('0x01', 26, 'Bea', '@bea')).rejects.toThrow('no contact');
});

/** Creates a database file of an older version. `save` saves its records. */
async function storeOld<Types extends readonly RecordType[]>(
  database: DatabaseDescriptor<Types>,
  schemaVersion: number,
  save: (old: Database<Records<Types>>) => void,
) {
  const files = createMemoryFiles();
  await readDatabaseFiles([database.path], files);
  // No migration is passed here, since the records are meant to stay in their old form.
  const old = openDatabase({ ...database, schemaVersion });
  old.write(() => save(old));
  await readDatabaseFiles([database.path], files);
}

test('databases of older versions keep all their data when they are opened', async () => {
  const contact = { address: 'TOld', name: 'Old', alias: '@old', family: COIN.TRX };
  await storeOld(contactsDatabase, 100, (old) => old.save('Contact', contact));
  const { db: contacts } = openContactsStore();
  expect(contacts.objects('Contact2').records).toEqual([{ ...new Contact('Old', 'TOld', '@old', 1) }]);
  expect(contacts.objects('Contact').records).toEqual([contact]);

  const settings = { id: '1', language: 'pt-br', showAppePayAlert: false };
  await storeOld(statusDatabase, 102, (old) => old.save('Status', settings));
  const status = openDatabase(statusDatabase, migrateShowApplePay);
  // The stored false is expected to become true, while the language stays as it was.
  expect(status.objectForKey('Status', '1')).toMatchObject({ language: 'pt-br', showAppePayAlert: true });
});
