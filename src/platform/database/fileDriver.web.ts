/** Database files of a browser. A write block is on its way to the file when it ends. */
import { openDatabaseAsync, type SQLiteDatabase } from 'expo-sqlite';
import type { StoredRow } from './database';
import type { FileDriver } from './files';
import { CREATE, PURGE, READ, unreadable, WRITE, writeParameter } from './sql';

const files = new Map<string, SQLiteDatabase>();

/** After a failed write the file lacks a block: what follows must not be stored without it. */
let failure: unknown;

export const fileDriver: FileDriver = {
  async read(path) {
    try {
      const file = await openDatabaseAsync(path);
      await file.execAsync(`${CREATE}; ${PURGE};`);
      files.set(path, file);
      return await file.getAllAsync<StoredRow>(READ);
    } catch (error) {
      throw unreadable(path, error);
    }
  },

  write(path, rows) {
    if (failure) throw new Error('The wallet cannot store its data any more. Please restart it.', { cause: failure });
    files
      .get(path)
      ?.runAsync(WRITE, writeParameter(rows))
      .catch((error) => {
        failure = error;
      });
  },
};
