/** Small texts under text keys, kept on the device. */
import { openDatabaseAsync } from 'expo-sqlite';
import { SQLiteStorage } from 'expo-sqlite/kv-store';

const FILE = 'ExpoSQLiteStorage';
const storage = new SQLiteStorage(FILE);

export const getItem = (key: string): Promise<string | null> => storage.getItem(key);
export const setItem = (key: string, value: string): Promise<void> => storage.setItem(key, value);
export const removeItem = (key: string): Promise<void> => storage.removeItem(key);

/** Leaves no trace of the others: removed alone, they would stay in the file until something is written over them. */
export async function eraseItemsExcept(kept: readonly string[]): Promise<void> {
  // The table is there from its first use on.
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
