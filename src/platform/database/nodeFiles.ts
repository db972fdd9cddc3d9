/** The phone's database files in Node, for tests and measurements. */
import { join } from 'node:path';
import Sqlite from 'libsql';
import { createSqliteDriver } from './sqliteDriver';

export function createNodeFiles(folder: string) {
  const opened: Sqlite.Database[] = [];
  const driver = createSqliteDriver((path) => {
    const file = new Sqlite(join(folder, path));
    opened.push(file);
    return {
      execSync: (source) => void file.exec(source),
      getAllSync: <Row>(source: string) => file.prepare(source).all() as Row[],
      runSync: (source, ...values) => file.prepare(source).run(...values),
      withTransactionSync: (task) => file.transaction(task)(),
    };
  });
  /** As when the phone ends the app. */
  const close = () => {
    for (const file of opened.splice(0)) file.close();
  };
  return { ...driver, close };
}
