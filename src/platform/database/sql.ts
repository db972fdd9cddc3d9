/** How a file keeps records: a row for each, in the order of their making. One statement stores a whole write block. */
import type { StoredRow } from './database';

export const CREATE = 'CREATE TABLE IF NOT EXISTS records (type TEXT, key TEXT, json TEXT, PRIMARY KEY (type, key))';
export const PURGE = 'DELETE FROM records WHERE json IS NULL';
export const READ = 'SELECT type, key, json FROM records ORDER BY rowid';

/** A deleted record is a row without JSON until the file is read again. */
export const WRITE = `
  INSERT INTO records (type, key, json)
  SELECT value ->> 0, value ->> 1, value ->> 2 FROM json_each(?) WHERE true
  ON CONFLICT (type, key) DO UPDATE SET json = excluded.json`;

export const writeParameter = (rows: readonly StoredRow[]) =>
  JSON.stringify(rows.map(({ type, key, json }) => [type, key, json]));

export const unreadable = (path: string, cause: unknown) =>
  new Error(`The wallet's file ${path} cannot be read. Nothing in it has been changed.`, { cause });
