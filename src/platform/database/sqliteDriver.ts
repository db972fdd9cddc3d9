/** Stores database files in SQLite. Each chunk of a file is a row in the table `texts`. */
import { type FileDriver, UnreadableFile } from './files';

/** The functions of a SQLite library that the driver uses. */
interface Sqlite {
  execSync(source: string): void;
  getAllSync<Row>(source: string): Row[];
  runSync(source: string, ...values: string[]): unknown;
  withTransactionSync(task: () => void): void;
}

interface Change {
  path: string;
  chunks: readonly string[];
  /** Whether the chunks replace all earlier chunks of the file. */
  replacesFile: boolean;
}

const INSERT = 'INSERT INTO texts (text) VALUES (?)';

/** Matches the error messages of SQLite for a damaged file. */
const DAMAGE = /malformed|not a database/;

const RETRY_AFTER = 3_000;

/**
 * Creates the driver. `noteStored` is called with false when the phone can't store a change, and with true when all
 * changes are stored again.
 */
export function createSqliteDriver(
  open: (path: string) => Sqlite,
  remove: (path: string) => void,
  noteStored: (isStored: boolean) => void,
): FileDriver {
  const files = new Map<string, Sqlite>();
  const find = (path: string) => files.get(path) as Sqlite;
  /** Changes that couldn't be stored yet, usually because the disk is full, in their original order. */
  let waiting: Change[] = [];
  let failure: unknown;
  let retry: ReturnType<typeof setTimeout>;

  /**
   * Stores either all changes or none. Otherwise an older change could be stored without the newer one that reverses
   * it.
   */
  function storeTogether(path: string, changes: readonly Change[]) {
    const file = find(path);
    const write = () => {
      for (const { chunks, replacesFile } of changes) {
        if (replacesFile) file.execSync('DELETE FROM texts');
        for (const chunk of chunks) file.runSync(INSERT, chunk);
      }
    };
    const isAnyReplaced = changes.some(({ replacesFile }) => replacesFile);
    if (changes.length > 1 || isAnyReplaced) file.withTransactionSync(write);
    else write();
    // Until this checkpoint, SQLite's write-ahead log still contains the old chunks.
    if (isAnyReplaced) file.getAllSync('PRAGMA wal_checkpoint(TRUNCATE)');
  }
  function storeWaiting() {
    clearTimeout(retry);
    try {
      for (const path of new Set(waiting.map((change) => change.path))) {
        const isHere = (change: Change) => change.path === path;
        storeTogether(path, waiting.filter(isHere));
        waiting = waiting.filter((change) => !isHere(change));
      }
      if (failure) noteStored(true);
      failure = undefined;
    } catch (error) {
      noteStored(false);
      failure = error;
      retry = setTimeout(storeWaiting, RETRY_AFTER);
    }
  }
  function store(change: Change) {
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

    append: (path, chunk) => store({ path, chunks: [chunk], replacesFile: false }),
    replace: (path, chunks) => store({ path, chunks, replacesFile: true }),

    discard: async (path) => remove(path),

    async flush() {
      if (failure) storeWaiting();
      if (failure) throw new Error('This phone does not store the wallet’s data', { cause: failure });
    },
  };
}
