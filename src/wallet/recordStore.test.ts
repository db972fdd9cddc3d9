/*
 * Tests the base class of the stores on the database of contacts, which is emptied before each
 * test so that counts and insertion indexes start at zero.
 */
import { COIN } from '@wallet-sdk/coins';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { openDatabase } from '@/platform/database';
import { contactsDatabase } from './contactsStore';
import { SaveDataError } from './errors';
import { RecordStore } from './recordStore';

const store = new RecordStore(openDatabase(contactsDatabase), 'Contact2');
/**
 * The tests look these records up with the family 1 and the id prefix '1-', so they rely on
 * `COIN.TRX` being 1.
 */
const contact = (address: string, more: object = {}) => ({
  id: `1-${address}`,
  address,
  name: address,
  alias: `@${address}`,
  family: COIN.TRX,
  ...more,
});

beforeEach(() => store.resetData());

test('if one record of a list is incomplete, none is saved, and the error contains no secrets', () => {
  const secrets = { pin: '123456', mnemonic: 'words', privateKey: 'key', password: 'word' };
  // Only the last record lacks a name, so the failure comes after two records were already written
  // in the same block.
  const data = [contact('a', secrets), contact('b'), { id: '1-c', address: 'c', ...secrets }];
  let error: unknown;
  try {
    store.save(data);
  } catch (thrown) {
    error = thrown;
  }
  expect(error).toBeInstanceOf(SaveDataError);
  expect(error).toMatchObject({
    type: 2,
    name: 'RealmSaveDataError',
    message: 'Contact2.name is missing',
    collection: 'Contact2',
  });
  expect((error as SaveDataError).payload).toEqual([contact('a'), contact('b'), { id: '1-c', address: 'c' }]);
  expect(String(error)).toBe(
    'name: RealmSaveDataError;\nmessage: Contact2.name is missing;\nRealm Colection: Contact2;\npayload: null;\n',
  );
  // The write block is undone as a whole, including the two complete records.
  expect(store.findAll().length).toBe(0);
});

test('an address is found and deleted only if it is exactly the same, even if it contains quotation marks', async () => {
  // Pasted into the text of a query, this address would change its meaning. It matches literally
  // because it is passed as the value of a placeholder.
  const address = `a' OR "b" == $0`;
  store.save([contact(address), contact('other')]);
  expect(store.findByAddressAndFamily(address.toUpperCase(), 1)).toBeNull();
  expect(store.findByAddressAndFamily(address, 1)?.address).toBe(address);
  await store.deleteByAddressAndFamily(address, 1);
  // No contact has the family 2, so this must delete nothing.
  await store.deleteByColumn('Contact2', 'family', 2);
  expect(store.findAll().records.map(({ id }) => id)).toEqual(['1-other']);
  // Value and suffix are joined to '1-other' before the comparison.
  await store.deleteByColumn('Contact2', 'id', '1-', 'other');
  expect(store.findAll().length).toBe(0);
});

test('`delete` returns whether the records could be deleted', async () => {
  store.save(contact('a'));
  const records = store.findAll().records;
  expect(await store.delete(records)).toBe(true);
  // The array still holds the record that is already deleted. The database refuses it, and
  // `delete` turns that error into false.
  expect(await store.delete(records)).toBe(false);
  // Deleting from an empty store counts as success.
  expect(await store.deleteAll()).toBe(true);
});

test('a listener can only be removed with the handle that `addListener` has returned', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  onTestFinished(() => warn.mockRestore());
  const listener = vi.fn();
  const handle = store.addListener(listener);
  store.removeListener(listener);
  expect(warn).toHaveBeenCalledWith("This method is deprecated use returns of the 'addListener' return instead");
  // Lets the first call, with the still empty collection, happen before the change, so that the
  // next call reports the new record as an insertion.
  await Promise.resolve();
  store.save(contact('a'));
  await Promise.resolve();
  // The listener still runs, so `removeListener` has only warned.
  expect(listener).toHaveBeenLastCalledWith(expect.anything(), { insertions: [0], modifications: [], deletions: [] });
  handle.remove();
  store.save(contact('b'));
  await Promise.resolve();
  // One call came at the start and one for 'a'; 'b' was saved after the removal.
  expect(listener).toHaveBeenCalledTimes(2);
});
