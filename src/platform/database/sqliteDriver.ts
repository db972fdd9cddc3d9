/** Database files of SQLite: a row for each text. */
import { type FileDriver, UnreadableFile } from './files';

/** What is needed of a SQLite library. */
interface Sqlite {
  execSync(source: string): void;
  getAllSync<Row>(source: string): Row[];
  runSync(source: string, ...values: string[]): unknown;
  withTransactionSync(task: () => void): void;
}

const INSERT = 'INSERT INTO texts (text) VALUES (?)';

/** SQLite's own words. */
const DAMAGE = /malformed|not a database/;

const RETRY_AFTER = 3_000;

/** `noteStored` hears when the phone refuses to store something, and when it has taken everything. */
export function createSqliteDriver(
  open: (path: string) => Sqlite,
  remove: (path: string) => void,
  noteStored: (isStored: boolean) => void,
): FileDriver {
  const files = new Map<string, Sqlite>();
  const find = (path: string) => files.get(path) as Sqlite;
  /** What the phone has no room for waits, in order. */
  const waiting: (() => void)[] = [];
  let failure: unknown;
  let retry: ReturnType<typeof setTimeout>;

  function storeWaiting() {
    clearTimeout(retry);
    try {
      while (waiting[0]) {
        waiting[0]();
        waiting.shift();
      }
      if (failure) noteStored(true);
      failure = undefined;
    } catch (error) {
      noteStored(false);
      failure = error;
      retry = setTimeout(storeWaiting, RETRY_AFTER);
    }
  }
  function store(change: () => void) {
    waiting.push(change);
    if (!failure) storeWaiting();
  }

  return {
    async read(path) {
      try {
        const file = open(path);
        file.execSync(`
          PRAGMA page_size = 16384;
          PRAGMA journal_mode = WAL;
          PRAGMA secure_delete = ON;
          CREATE TABLE IF NOT EXISTS texts (id INTEGER PRIMARY KEY, text TEXT NOT NULL);`);
        files.set(path, file);
        return file.getAllSync<{ text: string }>('SELECT text FROM texts ORDER BY id').map(({ text }) => text);
      } catch (error) {
        throw new UnreadableFile(path, DAMAGE.test(String(error)), error);
      }
    },

    append: (path, text) => store(() => find(path).runSync(INSERT, text)),

    replace: (path, text) =>
      store(() => {
        const file = find(path);
        file.withTransactionSync(() => {
          file.execSync('DELETE FROM texts');
          file.runSync(INSERT, text);
        });
        // The log beside the file holds the old texts until then.
        file.getAllSync('PRAGMA wal_checkpoint(TRUNCATE)');
      }),

    discard: async (path) => remove(path),

    async flush() {
      if (failure) storeWaiting();
      if (failure) throw new Error('This phone does not store the wallet’s data', { cause: failure });
    },
  };
}
