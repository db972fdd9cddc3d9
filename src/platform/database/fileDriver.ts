/** Database files of a phone. A write block is stored when it ends. */
import { openDatabaseSync, type SQLiteDatabase } from 'expo-sqlite';
import type { StoredRow } from './database';
import type { FileDriver } from './files';
import { CREATE, PURGE, READ, unreadable, WRITE, writeParameter } from './sql';

const files = new Map<string, SQLiteDatabase>();

export const fileDriver: FileDriver = {
  async read(path) {
    try {
      const file = openDatabaseSync(path);
      file.execSync(`PRAGMA journal_mode = WAL; ${CREATE}; ${PURGE};`);
      files.set(path, file);
      return file.getAllSync<StoredRow>(READ);
    } catch (error) {
      throw unreadable(path, error);
    }
  },

  write(path, rows) {
    files.get(path)?.runSync(WRITE, writeParameter(rows));
  },
};
