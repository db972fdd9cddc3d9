/*
 * Keeps strings in the `settings` store of the browser's database, under the caller's keys.
 */
import { browserData } from './browserData';

export const getItem = async (key: string): Promise<string | null> =>
  (await browserData((db) => db.get('settings', key))) ?? null;

export async function setItem(key: string, value: string): Promise<void> {
  await browserData((db) => db.put('settings', value, key));
}

export const removeItem = (key: string): Promise<void> => browserData((db) => db.delete('settings', key));

export const eraseItemsExcept = (kept: readonly string[]): Promise<void> =>
  browserData(async (db) => {
    // Strict durability asks the browser to report completion only once the changes are on the
    // disk.
    const transaction = db.transaction('settings', 'readwrite', { durability: 'strict' });
    const keys = await transaction.store.getAllKeys();
    const erased = keys.filter((key) => !kept.includes(key)).map((key) => transaction.store.delete(key));
    // Waits for the commit too, since finished deletions alone could still be rolled back.
    await Promise.all([...erased, transaction.done]);
  });
