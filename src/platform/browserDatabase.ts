/**
 * A database of the browser. Browsers close it when the disk is full, and don't open it again by themselves: here the
 * next use does.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';

const isClosed = (error: unknown) => (error as Error | undefined)?.name === 'InvalidStateError';

export function browserDatabase<Schema extends DBSchema>(
  name: string,
  makeStores: (fresh: IDBPDatabase<Schema>) => void,
  /** Looks at it each time that it was opened; when that fails, so does the use. */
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

  /** Begins at once while the database is open: a page that is left has no time to wait. */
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
