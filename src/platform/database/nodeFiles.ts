/** Stores database files in Node with the same SQLite code as phones, for tests and benchmarks. */
import { readdirSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import Sqlite from 'libsql';
import { createSqliteDriver } from './sqliteDriver';

export function createNodeFiles(folder: string) {
  const opened: Sqlite.Database[] = [];
  const open = (path: string) => {
    const file = new Sqlite(join(folder, path));
    opened.push(file);
    return {
      execSync: (source: string) => void file.exec(source),
      getAllSync: <Row>(source: string) => file.prepare(source).all() as Row[],
      runSync: (source: string, ...values: string[]) => file.prepare(source).run(...values),
      withTransactionSync: (task: () => void) => file.transaction(task)(),
    };
  };
  const remove = (path: string) => {
    for (const name of readdirSync(folder)) if (name.startsWith(path)) rmSync(join(folder, name));
  };
  const driver = createSqliteDriver(open, remove, () => {});
  /** Closes all files, as a phone does when it ends the app. */
  const close = () => {
    for (const file of opened.splice(0)) file.close();
  };
  return { ...driver, close };
}
