/** Stores short strings on the device, each under a key. */
import { openDatabaseAsync } from 'expo-sqlite';
import { SQLiteStorage } from 'expo-sqlite/kv-store';

const FILE = 'ExpoSQLiteStorage';
const storage = new SQLiteStorage(FILE);

export const getItem = (key: string): Promise<string | null> => storage.getItem(key);
export const setItem = (key: string, value: string): Promise<void> => storage.setItem(key, value);
export const removeItem = (key: string): Promise<void> => storage.removeItem(key);

/**
 * Deletes all entries except those with the given keys. Also removes the deleted data from the disk, where SQLite would
 * otherwise leave it until something overwrites it.
 */
export async function eraseItemsExcept(kept: readonly string[]): Promise<void> {
  // Creates the table if it doesn't exist yet. The library does this at the first access of any kind.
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
