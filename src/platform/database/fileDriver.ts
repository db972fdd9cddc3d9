/** The database files on phones, in SQLite. The changes of each write block are stored before `write` returns. */
import { deleteDatabaseSync, openDatabaseSync } from 'expo-sqlite';
import { noteStored } from '../unsaved';
import { createSqliteDriver } from './sqliteDriver';

export const fileDriver = createSqliteDriver(
  (path) => openDatabaseSync(path),
  deleteDatabaseSync,
  (isStored) => noteStored('records', isStored),
);
