/**
 * Opens an IndexedDB database, and opens it again when it is next used after the browser closed it. Browsers close a
 * database when the disk is full.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

const isClosed = (error: unknown) => (error as Error | undefined)?.name === 'InvalidStateError';

export function browserDatabase<Schema extends DBSchema>(
  name: string,
  makeStores: (fresh: IDBPDatabase<Schema>) => void,
  /** Called each time the database was opened. If this throws, the operation that needed the database fails, too. */
  check: (db: IDBPDatabase<Schema>) => Promise<void> = async () => {},
) {
  let current: IDBPDatabase<Schema> | undefined;
  let opening: Promise<IDBPDatabase<Schema>> | undefined;
  function forget() {
    current = undefined;
    opening = undefined;
  }
  async function start() {
    try {
      const opened = await openDB<Schema>(name, 1, { upgrade: makeStores, terminated: forget });
      await check(opened);
      current = opened;
      return opened;
    } catch (error) {
      forget();
      throw error;
    }
  }
  function open() {
    opening ??= start();
    return opening;
  }

  /**
   * Runs an operation on the database. While the database is open, the operation begins at once, because a page that
   * the user leaves has no time to wait.
   */
  return async function use<Result>(work: (db: IDBPDatabase<Schema>) => Promise<Result>): Promise<Result> {
    try {
      return await work(current ?? (await open()));
    } catch (error) {
      if (!isClosed(error)) throw error;
      forget();
      return work(await open());
    }
  };
}
