/** The database files of a phone. Each write block is stored by the time it ends. */
import { deleteDatabaseSync, openDatabaseSync } from 'expo-sqlite';
import { noteStored } from '../unsaved';
import { createSqliteDriver } from './sqliteDriver';

export const fileDriver = createSqliteDriver(
  (path) => openDatabaseSync(path),
  deleteDatabaseSync,
  (isStored) => noteStored('records', isStored),
);
