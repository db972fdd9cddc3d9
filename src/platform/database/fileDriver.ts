/** Database files of a phone. A write block is stored when it ends. */
import { deleteDatabaseSync, openDatabaseSync } from 'expo-sqlite';
import { noteStored } from '../unsaved';
import { createSqliteDriver } from './sqliteDriver';

export const fileDriver = createSqliteDriver(
  (path) => openDatabaseSync(path),
  deleteDatabaseSync,
  (isStored) => noteStored('records', isStored),
);
