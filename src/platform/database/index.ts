export type { Changes, Collection, SortOrder } from './collection';
export type { Database } from './database';
export {
  databasesStored,
  eraseDatabase,
  type Migration,
  openDatabase,
  readDatabaseFiles,
  rewriteDatabase,
  UnreadableFile,
} from './files';
export {
  type DatabaseDescriptor,
  double,
  flag,
  int,
  only,
  optional,
  type Records,
  type RecordType,
  text,
} from './schema';
