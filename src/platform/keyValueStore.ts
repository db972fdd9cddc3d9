/** Stores small texts under keys on the device. */
import { openDatabaseAsync } from 'expo-sqlite';
import { SQLiteStorage } from 'expo-sqlite/kv-store';

const FILE = 'ExpoSQLiteStorage';
const storage = new SQLiteStorage(FILE);

export const getItem = (key: string): Promise<string | null> => storage.getItem(key);
export const setItem = (key: string, value: string): Promise<void> => storage.setItem(key, value);
export const removeItem = (key: string): Promise<void> => storage.removeItem(key);

/**
 * Deletes all entries except those with the given keys, and wipes them from the file. SQLite otherwise leaves deleted
 * entries in the file until something overwrites them.
 */
export async function eraseItemsExcept(kept: readonly string[]): Promise<void> {
  // Any access creates the table if it doesn't exist yet.
  await storage.getLengthAsync();
  const file = await openDatabaseAsync(FILE, { useNewConnection: true });
  try {
    await file.execAsync('PRAGMA busy_timeout = 5000; PRAGMA secure_delete = ON;');
    await file.runAsync(`DELETE FROM storage WHERE key NOT IN (${kept.map(() => '?')})`, [...kept]);
    await file.execAsync('VACUUM; PRAGMA wal_checkpoint(TRUNCATE);');
  } finally {
    await file.closeAsync();
  }
}
