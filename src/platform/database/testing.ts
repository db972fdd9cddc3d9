/** Set-up of the unit tests: every test file starts with empty database files, in memory. */
import { readDatabaseFiles } from './files';
import { createMemoryFiles } from './memoryFiles';

await readDatabaseFiles(['Realm.accounts2', 'Realm.globalStatus', 'Realm.contacts'], createMemoryFiles());
