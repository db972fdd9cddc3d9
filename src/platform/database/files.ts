/**
 * The wallet's database files. They are read whole before the rest of the app runs; from then on opening, reading and
 * writing don't wait.
 */
import { Database, type StoredRow } from './database';
import type { DatabaseDescriptor } from './schema';

/** Where files lie: on the device, or in the memory of a test. */
export interface FileDriver {
  /** All rows in the order in which they were first written; none for a file that doesn't exist yet. */
  read(path: string): Promise<StoredRow[]>;
  /** Stores the rows together or not at all. */
  write(path: string, rows: readonly StoredRow[]): void;
}

/** Brings records up to the descriptor's version. `before` is the file as it was, read-only. */
export type Migration = (before: Database, after: Database, oldVersion: number) => void;

const VERSION = { type: '', key: 'version' };

let driver: FileDriver;
const contents = new Map<string, StoredRow[]>();
const opened = new Map<string, Database>();

/** Fails when a file can't be read, is damaged, or when the wallet is open elsewhere; nothing is changed then. */
export async function readDatabaseFiles(paths: readonly string[], from: FileDriver) {
  driver = from;
  opened.clear();
  for (const path of paths) contents.set(path, await driver.read(path));
}

/** Every caller gets the same open database. A failing migration leaves the file as it was. */
export function openDatabase(descriptor: DatabaseDescriptor, migrate?: Migration): Database {
  const { path, schemaVersion } = descriptor;
  const known = opened.get(path);
  if (known) return known;
  const rows = contents.get(path);
  if (!rows) throw new Error(`The database file ${path} has not been read`);
  const oldVersion = Number(rows.find(({ type }) => type === VERSION.type)?.json ?? 0);
  if (oldVersion > schemaVersion) throw new Error(`The database file ${path} is of a newer version of the wallet`);

  const migrated: StoredRow[] = [];
  let commit = (changed: readonly StoredRow[]) => {
    migrated.push(...changed);
  };
  const database = new Database(descriptor, rows, (changed) => commit(changed));
  if (oldVersion < schemaVersion) {
    if (migrate && oldVersion > 0) {
      const before = new Database(descriptor, rows, () => {
        throw new Error('The old state of a file is read-only');
      });
      database.write(() => migrate(before, database, oldVersion));
    }
    driver.write(path, [...migrated, { ...VERSION, json: String(schemaVersion) }]);
  }
  commit = (changed) => driver.write(path, changed);
  opened.set(path, database);
  contents.delete(path);
  return database;
}
