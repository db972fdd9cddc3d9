/** Small texts under text keys, kept on the device. */
import { openDatabaseAsync } from 'expo-sqlite';
import { SQLiteStorage } from 'expo-sqlite/kv-store';

const FILE = 'ExpoSQLiteStorage';
const storage = new SQLiteStorage(FILE);

export const getItem = (key: string): Promise<string | null> => storage.getItem(key);
export const setItem = (key: string, value: string): Promise<void> => storage.setItem(key, value);
export const removeItem = (key: string): Promise<void> => storage.removeItem(key);

/** Removes them without a trace: removed alone, they would stay in the file until something is written over them. */
export async function eraseItems(keys: readonly string[]): Promise<void> {
  for (const key of keys) await storage.removeItem(key);
  const file = await openDatabaseAsync(FILE, { useNewConnection: true });
  try {
    await file.execAsync('PRAGMA secure_delete = ON; VACUUM; PRAGMA wal_checkpoint(TRUNCATE);');
  } finally {
    await file.closeAsync();
  }
}
