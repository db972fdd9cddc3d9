/**
 * Opens an IndexedDB database. Browsers may close it, for example when the disk is full. It is then opened again for
 * the next operation.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

const isClosed = (error: unknown) => (error as Error | undefined)?.name === 'InvalidStateError';

export function browserDatabase<Schema extends DBSchema>(
  name: string,
  makeStores: (fresh: IDBPDatabase<Schema>) => void,
  /**
   * Called each time the database has been opened. If it throws, the operation for which the database was opened fails
   * with the same error.
   */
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
   * Runs an operation on the database. If the database is already open, the operation starts immediately, without
   * waiting for a promise. Otherwise a change that is stored while the user closes the page could be lost.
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
