/** Setup for unit tests: each test file starts with empty database files in memory. */
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from './files';
import { createMemoryFiles } from './memoryFiles';

await readDatabaseFiles(DATABASE_FILES, createMemoryFiles());
