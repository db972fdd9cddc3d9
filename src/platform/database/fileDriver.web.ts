/**
 * The database files in a browser, in IndexedDB. SQLite isn't used: in a browser, it would run in a worker, and
 * reloading the page would lose the changes that the worker hasn't stored yet. The changes of each write block are sent
 * to IndexedDB when the write block ends. If an earlier change is still being stored, they wait for it, but not longer
 * than until the page is hidden.
 */
import type { DBSchema, IDBPDatabase } from 'idb';
import { browserDatabase } from '../browserDatabase';
import { noteStored } from '../unsaved';
import { type FileDriver, UnreadableFile } from './files';
import { CHUNK_LENGTH } from './sections';

const NAME = 'pelora-records';
/**
 * Milliseconds to wait for the wallet's lock, which only one tab can hold. Then the user is told that the wallet is
 * open in another tab. Usually the other tab reports itself at once, and the user is told immediately. The timeout is
 * for a tab that the browser has suspended, which can't report itself. A shorter timeout would cause false alarms,
 * because a tab that was just closed needs a moment to release the lock.
 */
const LOCK_TIMEOUT = 5_000;
const RETRY_AFTER = 3_000;
/** Number of short chunks that are read in one request. */
const SHORT_CHUNKS = 100;

interface Records extends DBSchema {
  texts: { key: [path: string, number: number]; value: string };
}

interface Change {
  path: string;
  /** Number of the first chunk. The other chunks have the following numbers. */
  number: number;
  chunks: readonly string[];
  /** Whether the chunks replace all earlier chunks of the file. */
  replacesFile: boolean;
}

let lastNumber = 0;
/** Changes that aren't stored yet. Each attempt stores all of them. */
let waiting: readonly Change[] = [];
const sending = new Set<Promise<void>>();
let failure: unknown;
let retry: ReturnType<typeof setTimeout>;

class RecordsLost extends Error {
  override readonly message = 'this browser has lost it';
}

const records = browserDatabase<Records>(
  NAME,
  (fresh) => void fresh.createObjectStore('texts'),
  async (db) => {
    const keys = await db.getAllKeys('texts');
    // Some browsers delete a damaged database and continue with an empty one. The entry in `localStorage` shows that
    // the database has contained records.
    if (keys.length === 0 && localStorage.getItem(NAME)) throw new RecordsLost();
    lastNumber = keys.reduce((highest, [, number]) => Math.max(highest, number), lastNumber);
  },
);

/**
 * Callback for a Web Locks request. Calls `hold` to report that this page has the lock. Returns a promise that never
 * resolves, so the browser keeps the lock until the page is closed.
 */
const holdForever = (hold: () => void) => () => {
  hold();
  return new Promise(() => {});
};

async function claim(onOpenElsewhere: () => void) {
  if (globalThis.isSecureContext === false) {
    throw new Error('The wallet opens over HTTPS or at localhost only: elsewhere a browser keeps no secrets.');
  }
  const tabs = new BroadcastChannel(NAME);
  const patience = setTimeout(onOpenElsewhere, LOCK_TIMEOUT);
  tabs.onmessage = ({ data }) => data === 'open here' && onOpenElsewhere();
  try {
    localStorage.getItem(NAME);
    tabs.postMessage('open elsewhere?');
    await new Promise<void>((resolve, reject) => {
      navigator.locks.request(NAME, holdForever(resolve)).catch(reject);
    });
  } catch (cause) {
    const message = 'This browser does not let the wallet store anything. Allow cookies for this page, then try again.';
    throw new Error(message, { cause });
  } finally {
    clearTimeout(patience);
  }
  tabs.onmessage = ({ data }) => data === 'open elsewhere?' && tabs.postMessage('open here');
  addEventListener('pagehide', send);
  document.addEventListener('visibilitychange', send);
}

/** Stores the changes in one transaction. The browser completes it even if the page is closed in the meantime. */
const store = (changes: readonly Change[]) =>
  records(async (db) => {
    const transaction = db.transaction('texts', 'readwrite', { durability: 'strict' });
    const requests: Promise<unknown>[] = [transaction.done];
    try {
      for (const { path, number, chunks, replacesFile } of changes) {
        for (const [index, chunk] of chunks.entries()) {
          requests.push(transaction.store.put(chunk, [path, number + index]));
        }
        if (replacesFile)
          requests.push(transaction.store.delete(IDBKeyRange.bound([path], [path, number], false, true)));
      }
      transaction.commit();
    } catch (error) {
      // Without `abort`, the browser would store the chunks before the one that failed, but not the others.
      transaction.abort();
      await Promise.allSettled(requests);
      throw error;
    }
    await Promise.all(requests);
    // Records that the database contains data, so that an empty database can later be recognised as lost. Set only
    // after the first successful write: before that, an empty database is normal.
    if (!localStorage.getItem(NAME)) localStorage.setItem(NAME, 'stored');
  });

/**
 * Starts an attempt to store all waiting changes. When the page is hidden, this can happen while earlier attempts are
 * running.
 */
function send() {
  const changes = waiting;
  if (changes.length === 0) return;
  clearTimeout(retry);
  const attempt = store(changes).then(
    () => {
      sending.delete(attempt);
      const stored = new Set(changes);
      waiting = waiting.filter((change) => !stored.has(change));
      if (failure) noteStored('records', true);
      failure = undefined;
      if (sending.size === 0) send();
    },
    (error) => {
      sending.delete(attempt);
      // The attempts that are still running may store the changes.
      if (sending.size > 0) return;
      if (!changes.some((change) => waiting.includes(change))) {
        // Another attempt has stored the changes, so nothing is wrong.
        send();
        return;
      }
      noteStored('records', false);
      failure = error;
      retry = setTimeout(send, RETRY_AFTER);
    },
  );
  sending.add(attempt);
}

function makeChange(path: string, chunks: readonly string[], replacesFile: boolean): Change {
  const number = lastNumber + 1;
  lastNumber += chunks.length;
  return { path, number, chunks, replacesFile };
}

/**
 * Stores a change. Changes stay in the queue until the browser has stored them, even while an attempt to store them is
 * running. When the page is hidden, a second attempt starts in parallel. If it stored only the newer changes and the
 * first attempt failed, an old change could be stored after the chunks that replaced it, and the file would be
 * unreadable.
 */
function add(change: Change) {
  waiting = [...waiting, change];
  if (sending.size === 0 && !failure) send();
}

/**
 * Reads a file's chunks in several requests, because the page is frozen while the browser returns the result of a
 * request. All requests belong to one transaction, so that no change is stored between them.
 */
async function readChunks(db: IDBPDatabase<Records>, path: string): Promise<string[]> {
  const { store: stored } = db.transaction('texts');
  const range = IDBKeyRange.bound([path], [path, []]);
  const [keys, chunks] = await Promise.all([stored.getAllKeys(range), stored.getAll(range, 1)]);
  // Long chunks are at the beginning of the file. Reads them one at a time, until a short one shows that only short
  // ones follow.
  while (chunks.length < keys.length && (chunks.at(-1) as string).length >= CHUNK_LENGTH) {
    chunks.push(...(await stored.getAll(keys[chunks.length])));
  }
  const requests: Promise<string[]>[] = [];
  for (let start = chunks.length; start < keys.length; start += SHORT_CHUNKS) {
    const end = Math.min(start + SHORT_CHUNKS, keys.length);
    requests.push(stored.getAll(IDBKeyRange.bound(keys[start], keys[end - 1])));
  }
  return [...chunks, ...(await Promise.all(requests)).flat()];
}

export const fileDriver: FileDriver = {
  claim,
  async read(path) {
    try {
      return await records((db) => readChunks(db, path));
    } catch (error) {
      throw new UnreadableFile(path, error instanceof RecordsLost, error);
    }
  },
  append: (path, chunk) => add(makeChange(path, [chunk], false)),
  replace: (path, chunks) => add(makeChange(path, chunks, true)),
  rearrange: (path, chunks) => store([makeChange(path, chunks, true)]).catch(() => {}),
  async discard(path) {
    // Otherwise the empty database would be reported as lost.
    localStorage.removeItem(NAME);
    await records((db) => db.delete('texts', IDBKeyRange.bound([path], [path, []])));
  },
  async flush() {
    if (failure && sending.size === 0) send();
    while (sending.size > 0) await Promise.all(sending);
    if (failure) throw new Error('This browser does not store the wallet’s data', { cause: failure });
  },
};
