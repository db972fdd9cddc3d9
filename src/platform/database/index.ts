export type { Changes, Collection, SortOrder } from './collection';
export type { AnyRecord, Database } from './database';
export {
  databasesStored,
  eraseDatabase,
  type Migration,
  openDatabase,
  readDatabaseFiles,
  rewriteDatabase,
  UnreadableFile,
} from './files';
export type { Checked, Values } from './queryTypes';
export {
  type DatabaseDescriptor,
  type DataFor,
  double,
  flag,
  int,
  only,
  optional,
  type Records,
  type RecordType,
  text,
} from './schema';
