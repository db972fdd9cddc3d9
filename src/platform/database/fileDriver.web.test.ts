/*
 * Checks that the browser driver keeps changes in order and intact when the page is left, when
 * storing fails and when the database can't be opened. Each test opens a simulated page with a new
 * instance of the driver, makes IndexedDB fail at a chosen call if needed, and reads the file
 * back. The stored data isn't cleared between tests, so tests that store chunks use their own
 * paths.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { PendingDialog } from '../pendingDialogs';
import { createMemoryFiles } from './memoryFiles';

/**
 * Holds the `send` listeners that `claim` registers: first for `pagehide`, then for
 * `visibilitychange`. Calling one simulates leaving or hiding the page.
 */
const leavePage: (() => void)[] = [];
const flags = new Map<string, string>();

/** Loads the driver again, as a newly opened page does. */
async function openPage() {
  // Gives the next import an empty queue and `lastNumber` 0, as after a reload. Stored chunks
  // remain. The old listeners must go before `claim` adds new ones, or a test would also trigger
  // the previous page's `send`.
  vi.resetModules();
  leavePage.length = 0;
  const { fileDriver } = await import('./fileDriver.web');
  await fileDriver.claim?.(() => {});
  return fileDriver;
}

beforeEach(() => {
  vi.restoreAllMocks();
  const listen = (_event: string, listener: () => void) => leavePage.push(listener);
  // Grants the lock at once. The promise from `hold` never settles, but `claim` waits only for the
  // call itself.
  vi.stubGlobal('navigator', {
    locks: { request: async (_name: string, hold: () => void) => hold() },
  });
  vi.stubGlobal('localStorage', { getItem: (key: string) => flags.get(key), setItem: flags.set.bind(flags) });
  vi.stubGlobal('addEventListener', listen);
  vi.stubGlobal('document', { addEventListener: listen });
});

test('a file contains what was written before the page was left, in order', async () => {
  const page = await openPage();
  const memory = createMemoryFiles();
  // Opens the database first, so that `lastNumber` is above the stored keys before changes are
  // numbered.
  await page.read('one');
  for (const driver of [page, memory]) {
    driver.replace('one', ['lost', 'lost', 'lost']);
    driver.append('one', 'lost');
    driver.replace('one', ['1'.repeat(1_000_000), 'second']);
    driver.append('other', 'apart');
    // The file ends up with 249 chunks: the long one, 'second' and 247 from this loop. Reading the
    // short ones therefore takes several requests of up to 100 chunks.
    for (let number = 3; number < 250; number++) driver.append('one', `${number}`);
  }
  for (const leave of leavePage) leave();
  const next = await openPage();
  for (const path of ['one', 'other', 'none']) expect(await next.read(path), path).toEqual(await memory.read(path));
});

const refuse = (name: string) => () => {
  throw new DOMException('No room', name);
};

test.each([
  ['refuses', () => vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(refuse('QuotaExceededError'))],
  // When the disk is full, Chromium closes the database, which causes this error.
  ['closes', () => vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(refuse('InvalidStateError'))],
])(
  'if the browser %s the database because the disk is full, changes wait, are stored in order, and the user is warned once',
  async (name, fill) => {
    const page = await openPage();
    await page.read(name);
    const full = fill();
    page.append(name, 'first');
    await expect(page.flush()).rejects.toThrow('does not store');
    // After a failure, `add` only queues the change. The next `flush` therefore sends both changes
    // together, and its failure must not open a second dialog.
    page.append(name, 'second');
    await expect(page.flush()).rejects.toThrow('does not store');
    const { answerDialog, currentDialog } = await import('../dialogs.web');
    expect(currentDialog()).toMatchObject({ title: 'Your changes are not being saved' });
    answerDialog(currentDialog() as PendingDialog, 0);
    expect(currentDialog()).toBe(null);
    full.mockRestore();
    await page.flush();
    expect(await page.read(name)).toEqual(['first', 'second']);
  },
);

test("a change that couldn't be stored isn't appended after the file was replaced, even if the page was hidden in the meantime", async () => {
  const page = await openPage();
  await page.read('hidden');
  page.replace('hidden', ['old']);
  await page.flush();
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(refuse('QuotaExceededError'));
  page.append('hidden', 'change');
  page.replace('hidden', ['new']);
  // Starts further attempts that contain both changes. If they sent only 'new', a later retry
  // would store 'change' under its lower number, and the file would read 'change', 'new'.
  for (const leave of leavePage) leave();
  await page.flush().catch(() => {});
  await page.flush();
  expect(await page.read('hidden')).toEqual(['new']);
});

test.each([
  ['first', 1],
  ['second', 2],
])(
  'if the page is hidden while a change is being stored, the %s attempt can fail without a warning, and later changes are stored',
  async (name, failing) => {
    const page = await openPage();
    await page.read(name);
    const { put, add } = IDBObjectStore.prototype;
    let attempts = 0;
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, text, key) {
      attempts += 1;
      if (attempts !== failing) return put.call(this, text, key);
      // The first attempt fails immediately. The second fails after the first has ended, because the key exists then.
      return failing === 1 ? refuse('QuotaExceededError')() : add.call(this, text, key);
    });
    page.append(name, 'change');
    // Calls one listener only, so exactly two attempts run and `failing` selects between them.
    leavePage[0]?.();
    await page.flush();
    page.append(name, 'later');
    await vi.waitFor(async () => expect(await page.read(name)).toEqual(['change', 'later']));
    const { currentDialog } = await import('../dialogs.web');
    expect(currentDialog()).toBe(null);
  },
);

test("a file keeps its old chunks if the browser can't store the second of the new ones", async () => {
  const page = await openPage();
  await page.read('half');
  page.replace('half', ['old']);
  await page.flush();
  const { put } = IDBObjectStore.prototype;
  const refusing = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (
    this: IDBObjectStore,
    text,
    key,
  ) {
    return text === 'second' ? refuse('QuotaExceededError')() : put.call(this, text, key);
  });
  page.replace('half', ['first', 'second']);
  await expect(page.flush()).rejects.toThrow('does not store');
  expect(await page.read('half')).toEqual(['old']);
  // This attempt is refused too, but `rearrange` ignores the error and queues nothing. The
  // replacement from before is still waiting, and the last `flush` stores it.
  await page.rearrange?.('half', ['first', 'second']);
  refusing.mockRestore();
  await page.flush();
  expect(await page.read('half')).toEqual(['first', 'second']);
});

test.each([
  ['UnknownError', 'Encountered full disk while opening backing store for indexedDB.open.', 'has no room left'],
  ['QuotaExceededError', 'The operation failed.', 'has no room left'],
  ['UnknownError', 'Internal error opening backing store.', "The wallet's file one cannot be read: Internal error"],
])('the error %s, "%s", is explained to the user', async (name, reason, told) => {
  const page = await openPage();
  // `claim` doesn't open the database, so the read below is the first to meet this error.
  const opening = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException(reason, name);
  });
  await expect(page.read('one')).rejects.toThrow(told);
  opening.mockRestore();
});
