/*
 * Runs the stores of history, favourites and tabs against database files in memory, with a clock
 * that the tests move by hand. Before each test, the hook supplies new memory files and sets the
 * clock back to the start. The key-value storage and the referral codes in the tabs module aren't
 * reset here, so they can carry over. Tests that load pages replace the global `fetch`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from '@/platform/database';
import { createMemoryFiles } from '@/platform/database/memoryFiles';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { DAPPS_BOOKMARK, DAPPS_HOME_HISTORY } from '../base/constants';
import { Bookmarks } from './bookmarks';
import { Store } from './history';
import { fetchLinkPreview } from './linkPreview';
import { resetBrowser } from './reset';
import { State } from './tabs';

/**
 * Falls on a whole second. The ids of visits contain the time in seconds, so a visit 900 ms later
 * still gets the same id, and one 1000 ms later a new one.
 */
const START = Date.UTC(2026, 2, 5, 12);

beforeEach(async () => {
  // Only `Date` is faked. Timers such as `setTimeout` stay real, so that asynchronous work can
  // still finish.
  vi.useFakeTimers({ now: START, toFake: ['Date'] });
  await readDatabaseFiles(DATABASE_FILES, createMemoryFiles());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Passes the time explicitly, because a record saved without one gets the time at which the module
 * with the fields was loaded. All visits would then have equal times and no defined order.
 */
function visit(url: string, title = '') {
  Store.save({ url, title, update_at: new Date().toISOString() });
}
function visitOneByOne(urls: string[]) {
  for (const url of urls) {
    vi.advanceTimersByTime(1000);
    visit(url);
  }
}
const urls = (sites: readonly { url: string }[]) => sites.map(({ url }) => url);

test('two visits to a page within a second share a record', () => {
  visit('https://a.io', 'first');
  vi.advanceTimersByTime(900);
  visit('https://a.io', 'second');
  expect(Store.history.map(({ title }) => title)).toEqual(['second']);
  vi.advanceTimersByTime(100);
  visit('https://a.io', 'third');
  visit('');
  expect(Store.history.map(({ title }) => title)).toEqual(['third', 'second']);
});

test('the recent sites are up to six different hosts from the last sixteen visits, newest first', () => {
  // Makes 16 visits. The one to `a.io/last` is the 17th and pushes `old.io` out of the 16 that
  // `recents` reads, so only two hosts are left although six would be allowed.
  visitOneByOne([
    'https://old.io',
    ...Array.from({ length: 14 }, (_, index) => `https://a.io/${index}`),
    'https://b.io/x',
  ]);
  vi.advanceTimersByTime(1000);
  visit('https://a.io/last');
  expect(urls(Store.recents)).toEqual(['https://a.io/last', 'https://b.io/x']);
  visitOneByOne(Array.from({ length: 150 }, (_, index) => `https://host${index}.io`));
  expect(urls(Store.recents)).toEqual([149, 148, 147, 146, 145, 144].map((index) => `https://host${index}.io`));
  expect(Store.historyToSuggestions).toHaveLength(100);
  // These 30 visits fill more than one batch of 20, so `latestOfHosts` must read a second batch
  // before it meets another host.
  visitOneByOne(Array.from({ length: 30 }, (_, index) => `https://a.io/${index}`));
  expect(urls(Store.latestOfHosts(3))).toEqual(['https://a.io/29', 'https://host149.io', 'https://host148.io']);
});

test("a page that opens many URLs of its own site doesn't push other sites out of the history", () => {
  visitOneByOne(['https://bank.io', 'https://bank.io.shop.io']);
  visitOneByOne(Array.from({ length: 250 }, (_, index) => `https://shop.io/${index}`));
  // Of the 250 visits to `shop.io` the newest 200 remain, plus the two other sites.
  expect(Store.history).toHaveLength(202);
  expect(urls(Store.history).slice(-2)).toEqual(['https://bank.io.shop.io', 'https://bank.io']);
  // Together with the 202 stored visits this would make 2,202, so the total limit removes the 202
  // oldest.
  visitOneByOne(Array.from({ length: 2_000 }, (_, index) => `https://host${index}.io`));
  expect(Store.history).toHaveLength(2_000);
});

test('a favourite is found by the URL under which it was added', () => {
  Bookmarks.save({ id: 'https://a.io', url: 'https://a.io', title: 'A' });
  // Leaves out the title, which must stay "A". The URL changes but the id doesn't, so `isBookmark`
  // still finds only the old URL.
  Bookmarks.save({ id: 'https://a.io', url: 'https://a.io/new' });
  expect(Bookmarks.isBookmark('https://a.io')).toBe(true);
  expect(Bookmarks.isBookmark('https://a.io/new')).toBe(false);
  expect(Bookmarks.isBookmark('')).toBe(false);
  const { all } = Bookmarks;
  expect(all.records).toMatchObject([{ title: 'A', url: 'https://a.io/new' }]);
  Bookmarks.remove('https://b.io');
  Bookmarks.remove('https://a.io');
  expect(all).toHaveLength(0);
});

test('a reset leaves only one empty tab', async () => {
  State.init();
  // Must come before `add`, because the code is applied when the new tab's URL is assigned.
  State.siteRefs([{ url: 'https://a.io', ref: '?r=1' }]);
  const tab = State.add('https://a.io/x');
  expect(State).toMatchObject({ index: 1, tab: { url: 'https://a.io/x?r=1' }, tabs: { length: 2 } });
  await State.remove(tab.id);
  expect(State.tabs).toHaveLength(1);
  visit('https://a.io');
  Bookmarks.save({ id: 'https://a.io', url: 'https://a.io' });

  await resetBrowser();
  expect(Store.history).toHaveLength(0);
  expect(Bookmarks.all).toHaveLength(0);
  expect(State.index).toBe(0);
  expect(State.tabs).toMatchObject([{ url: '', position: 0 }]);
});

test("the lists of older versions are imported once, even if a page can't be loaded", async () => {
  const page = '<title>Shop</title><meta name="description" content="Sells"><link rel="shortcut icon" href="/i.png">';
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.includes('gone')) throw new Error('offline');
    return new Response(page, { headers: { 'content-type': 'text/html' } });
  });
  const former = [
    { href: 'https://shop.io', update_at: '2020-01-02T03:04:05.000Z' },
    { href: 'https://gone.io', title: 'Gone' },
  ];
  for (const list of [DAPPS_HOME_HISTORY, DAPPS_BOOKMARK]) await keyValueStorage.setJSON(list, former);
  visit('https://kept.io');

  await Promise.all([Store.runMigration(), Bookmarks.runMigration()]);
  // Sorted because `gone.io` and `kept.io` have the same time: the clock stands still, and an
  // entry without a time gets the current one.
  expect(urls(Store.history).sort()).toEqual(['https://gone.io', 'https://kept.io', 'https://shop.io']);
  await vi.waitFor(() =>
    expect(Bookmarks.db.records.find(({ id }) => id === 'https://shop.io')).toMatchObject({
      title: 'Shop',
      description: 'Sells',
      favicons: ['https://shop.io/i.png'],
      update_at: '2020-01-02T03:04:05.000Z',
    }),
  );
  // The old list is still in the key-value storage, but the flag stops the second run. A preview
  // that arrives late doesn't bring back a deleted entry either.
  Store.delete();
  await Store.runMigration();
  expect(Store.history).toEqual([]);
});

test('the preview of a page that redirects contains the new URL, and no malformed links', async () => {
  const answer = new Response('<link rel="icon" href="https://[1"><link rel="icon" href="/i.png">');
  // A `Response` built by hand has an empty `url`, so the URL after the redirect is defined here.
  // The relative icon link must be resolved against it, not against the requested URL.
  Object.defineProperty(answer, 'url', { value: 'https://new.io/shop' });
  vi.stubGlobal('fetch', async () => answer);
  expect(await fetchLinkPreview('https://old.io')).toMatchObject({
    url: 'https://new.io/shop',
    favicons: ['https://new.io/i.png'],
  });
});
