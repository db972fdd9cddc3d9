export type { Changes, Collection, SortOrder } from './collection';
export type { Database } from './database';
export { type Migration, openDatabase, readDatabaseFiles } from './files';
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
