import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { type DatabaseDescriptor, type Migration, openDatabase, readDatabaseFiles } from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { Contact, type Contact2, contactsDatabase, openContactsStore } from './contactsStore';
import { migrateShowApplePay, type Status, statusDatabase } from './status/schema';

test('a name is unique regardless of upper and lower case, an address only on its own chain', async () => {
  const store = openContactsStore();
  expect(store.isAliasUnique('a'.repeat(40))).toBe(true);
  store.initContacts([{ name: 'Ana Lima', address: '0x01', family: 3 }]);
  expect(store.contacts.records).toMatchObject([{ id: '3-0x01', alias: '@ana_lima' }]);
  expect(['@ana_lima', 'ANA LIMA', '', 'a'.repeat(40), 'Bea'].map((name) => store.isAliasUnique(name))).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]);
  expect([COIN.ETH, COIN.BSC].map((family) => store.isAddressUnique('0x01', family))).toEqual([false, true]);
  await expect(store.updateAlias('0x01', 26, 'Bea', '@bea')).rejects.toThrow('no contact');
});

/** Creates a database file of an older version with one record, and opens it with the current version. */
async function migrated(database: DatabaseDescriptor, version: number, type: string, record: object, by?: Migration) {
  const files = createMemoryFiles();
  await readDatabaseFiles([database.path], files);
  const old = openDatabase({ ...database, schemaVersion: version });
  old.write(() => old.save(type, record));
  await readDatabaseFiles([database.path], files);
  return by ? openDatabase(database, by) : openContactsStore().db;
}

test('databases of older versions keep all their data when they are opened', async () => {
  const contact = { address: 'TOld', name: 'Old', alias: '@old', family: 1 };
  const contacts = await migrated(contactsDatabase, 100, 'Contact', contact);
  expect(contacts.objects<Contact2>('Contact2').records).toEqual([{ ...new Contact('Old', 'TOld', '@old', 1) }]);
  expect(contacts.objects('Contact').records).toEqual([contact]);

  const settings = { id: '1', language: 'pt-br', showAppePayAlert: false };
  const status = await migrated(statusDatabase, 102, 'Status', settings, migrateShowApplePay);
  expect(status.objectForKey<Status>('Status', '1')).toMatchObject({ language: 'pt-br', showAppePayAlert: true });
});
