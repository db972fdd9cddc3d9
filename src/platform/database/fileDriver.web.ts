/**
 * Database files of a browser, in IndexedDB: SQLite would need a worker there, and what that has not stored yet is lost
 * when the page is reloaded. A write block is on its way when it ends; what still waits is sent when the page hides.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb';
import { showAlert } from '../dialogs';
import { once } from '../once';
import { type FileDriver, OpenElsewhereError, unreadable } from './files';

const NAME = 'pelora-records';

interface Records extends DBSchema {
  texts: { key: [path: string, number: number]; value: string };
}

interface Change {
  path: string;
  number: number;
  text: string;
  /** Takes the place of all texts before it. */
  isWhole: boolean;
}

/** The lock lasts as long as the page. One that was just left may need a moment to go. */
const lockOutOtherTabs = () =>
  new Promise<void>((resolve, reject) => {
    const holdForever = () => {
      resolve();
      return new Promise(() => {});
    };
    navigator.locks
      .request(NAME, { signal: AbortSignal.timeout(1000) }, holdForever)
      .catch((error) => reject(error.name === 'TimeoutError' ? new OpenElsewhereError() : error));
  });

let db: IDBPDatabase<Records>;
let lastNumber = 0;
let waiting: Change[] = [];
let isSending = false;
let failure: unknown;

/** One transaction for all that waits; it comes to its end even if the page doesn't. */
async function send() {
  const changes = waiting;
  if (changes.length === 0) return;
  waiting = [];
  isSending = true;
  try {
    const transaction = db.transaction('texts', 'readwrite', { durability: 'strict' });
    const { store } = transaction;
    const requests = changes.flatMap(({ path, number, text, isWhole }) => [
      store.put(text, [path, number]),
      isWhole && store.delete(IDBKeyRange.bound([path], [path, number], false, true)),
    ]);
    transaction.commit();
    await Promise.all([...requests, transaction.done]);
    // Not earlier: a page that was left before it stored anything has lost nothing.
    if (!localStorage.getItem(NAME)) localStorage.setItem(NAME, 'stored');
    failure = undefined;
  } catch (error) {
    waiting = [...changes, ...waiting];
    if (!failure) {
      showAlert({
        title: 'Your changes are not being saved',
        message: 'This browser has no room for the wallet’s data. Make room, then try again.',
      });
    }
    failure = error;
  }
  isSending = false;
  if (!failure) send();
}

function add(path: string, text: string, isWhole: boolean) {
  if (failure) {
    send();
    throw new Error('This browser does not store the wallet’s data', { cause: failure });
  }
  lastNumber++;
  waiting.push({ path, number: lastNumber, text, isWhole });
  if (!isSending) send();
}

const open = once(async () => {
  await lockOutOtherTabs();
  db = await openDB<Records>(NAME, 1, { upgrade: (fresh) => void fresh.createObjectStore('texts') });
  const keys = await db.getAllKeys('texts');
  // Some browsers throw away a damaged database and go on with an empty one.
  if (keys.length === 0 && localStorage.getItem(NAME)) throw new Error('this browser has lost it');
  lastNumber = keys.reduce((highest, [, number]) => Math.max(highest, number), 0);
  addEventListener('pagehide', send);
  document.addEventListener('visibilitychange', send);
});

export const fileDriver: FileDriver = {
  async read(path) {
    try {
      await open();
      return await db.getAll('texts', IDBKeyRange.bound([path], [path, []]));
    } catch (error) {
      throw error instanceof OpenElsewhereError ? error : unreadable(path, error);
    }
  },
  append: (path, text) => add(path, text, false),
  replace: (path, text) => add(path, text, true),
};
