export type { Changes, Collection, SortOrder } from './collection';
export type { Database } from './database';
export { type Migration, openDatabase, readDatabaseFiles } from './files';
export type { DatabaseDescriptor, RecordType } from './schema';
