/**
 * Database files of a browser, in IndexedDB: SQLite would need a worker there, and what that has not stored yet is lost
 * when the page is reloaded. A write block is on its way when it ends; what still waits is sent when the page hides.
 */
import type { DBSchema } from 'idb';
import { browserDatabase } from '../browserDatabase';
import { noteStored } from '../unsaved';
import { type FileDriver, UnreadableFile } from './files';

const NAME = 'pelora-records';
/** Another tab says at once that it is there. One that sleeps doesn't, nor does a page that was just left and has to go. */
const PATIENCE = 5_000;
const RETRY_AFTER = 3_000;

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

let lastNumber = 0;
let waiting: Change[] = [];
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
    // Some browsers throw away a damaged database and go on with an empty one.
    if (keys.length === 0 && localStorage.getItem(NAME)) throw new RecordsLost();
    lastNumber = keys.reduce((highest, [, number]) => Math.max(highest, number), lastNumber);
  },
);

/** The lock lasts as long as the page. */
const holdForever = (hold: () => void) => () => {
  hold();
  return new Promise(() => {});
};

async function claim(tell: () => void) {
  if (globalThis.isSecureContext === false) {
    throw new Error('The wallet opens over HTTPS or at localhost only: elsewhere a browser keeps no secrets.');
  }
  const tabs = new BroadcastChannel(NAME);
  const patience = setTimeout(tell, PATIENCE);
  tabs.onmessage = ({ data }) => data === 'open here' && tell();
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

/** One transaction for all that waits; it comes to its end even if the page doesn't. */
const store = (changes: readonly Change[]) =>
  records(async (db) => {
    const transaction = db.transaction('texts', 'readwrite', { durability: 'strict' });
    const { store: texts } = transaction;
    const requests = changes.flatMap(({ path, number, text, isWhole }) => [
      texts.put(text, [path, number]),
      isWhole && texts.delete(IDBKeyRange.bound([path], [path, number], false, true)),
    ]);
    transaction.commit();
    await Promise.all([...requests, transaction.done]);
    // Not earlier: a page that was left before it stored anything has lost nothing.
    if (!localStorage.getItem(NAME)) localStorage.setItem(NAME, 'stored');
  });

function send() {
  const sent = sendWaiting().finally(() => sending.delete(sent));
  sending.add(sent);
}

async function sendWaiting() {
  const changes = waiting;
  if (changes.length === 0) return;
  waiting = [];
  clearTimeout(retry);
  try {
    await store(changes);
    if (failure) noteStored('records', true);
    failure = undefined;
  } catch (error) {
    waiting = [...changes, ...waiting];
    noteStored('records', false);
    failure = error;
    retry = setTimeout(send, RETRY_AFTER);
    return;
  }
  if (waiting.length > 0) send();
}

/** What the browser refuses waits: the next try stores all of it, in order. */
function add(path: string, text: string, isWhole: boolean) {
  lastNumber++;
  waiting.push({ path, number: lastNumber, text, isWhole });
  if (sending.size === 0 && !failure) send();
}

export const fileDriver: FileDriver = {
  claim,
  async read(path) {
    try {
      return await records((db) => db.getAll('texts', IDBKeyRange.bound([path], [path, []])));
    } catch (error) {
      throw new UnreadableFile(path, error instanceof RecordsLost, error);
    }
  },
  append: (path, text) => add(path, text, false),
  replace: (path, text) => add(path, text, true),
  async discard(path) {
    // Otherwise an empty database would be taken for a lost one.
    localStorage.removeItem(NAME);
    await records((db) => db.delete('texts', IDBKeyRange.bound([path], [path, []])));
  },
  async flush() {
    if (failure && sending.size === 0) send();
    while (sending.size > 0) await Promise.all(sending);
    if (failure) throw new Error('This browser does not store the wallet’s data', { cause: failure });
  },
};
