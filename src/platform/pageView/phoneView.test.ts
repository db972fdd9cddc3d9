/*
 * Drives the page view's logic with the calls that each phone's web view makes, and compares what
 * the wallet is told and shown. `setUp` builds the view around fakes: `told` collects the emitted
 * events in order, and mocks record the other calls. Pages are contexts of `node:vm` in which the
 * injected scripts really run, so the checks inside those scripts are tested too. A page first
 * exchanges its load number for a key, then puts this key before each message.
 */
import { createContext, runInContext } from 'node:vm';
import { expect, test, vi } from 'vitest';

// The replacement must return full UUIDs, because `receive` cuts off the first 36 characters of a
// message as its key.
vi.mock('expo-crypto', () => ({ randomUUID: () => crypto.randomUUID() }));
const { createPhoneView } = await import('./phoneView');

/** A page in the phone's web view. Contains the function through which the wallet script receives its key. */
function createPage(origin: string, load: string) {
  const heard: { type: string; key?: string }[] = [];
  // The injected script calls `window.pelora11` for the load 11, with a JSON string. `window` is
  // the page object itself, so the script finds this function and `location` as in a browser.
  const page = { location: { origin }, [`pelora${load}`]: (text: string) => heard.push(JSON.parse(text)) };
  return { heard, context: createContext(Object.assign(page, { window: page })) };
}

function setUp({ origin = 'https://shop.io', isAndroid = false } = {}) {
  const told: [string, unknown][] = [];
  const shop = createPage(origin, '11');
  let shown = shop;
  const setSight = vi.fn();
  const load = vi.fn();
  const reload = vi.fn();
  const unload = vi.fn();
  const view = createPhoneView({
    isAndroid,
    setSight,
    endProgress: () => {},
    load,
    system: () => ({
      // Runs in the page that is shown at the time of the call, even if the message was meant for
      // an iframe or an earlier page. The script's own check of origin and load number decides
      // whether the page hears it.
      injectJavaScript: (code) => void runInContext(code, shown.context),
      goBack: vi.fn(),
      goForward: vi.fn(),
      reload,
      stopLoading: vi.fn(),
      postMessage: vi.fn(),
    }),
    emit: (name, payload) => void told.push([name, payload]),
    introduce: () => ({ address: 'T1', devMode: false, tronNode: 'https://node.io' }),
    unload,
  });
  const show = (page: typeof shop) => {
    shown = page;
  };
  return {
    view,
    shop,
    show,
    told,
    setSight,
    load,
    reload,
    unload,
    // Reads the newest message, so it must be called before the page hears anything without a key,
    // such as a greeting or an answer.
    keyOf: (page: typeof shop) => page.heard.at(-1)?.key as string,
  };
}

const sign = (load: string) => JSON.stringify({ load, type: 'sign', id: 1, data: '00' });
const hello = (load: string, url: string) => JSON.stringify({ load, type: 'hello', url, isStep: false });

test("the page receives a key for its messages, the iframes inside it don't, and messages without a valid key are ignored", () => {
  const { view, shop, told, keyOf } = setUp();
  view.receive('11', 'https://shop.io/');
  const key = keyOf(shop);
  // Messages from two iframes inside the page: one of another site, and one of the same site without a key.
  view.receive('22', 'https://ads.io/');
  view.receive('33', 'https://shop.io/frame');
  expect(shop.heard).toHaveLength(1);
  view.receive(hello('22', 'https://ads.io/'), 'https://ads.io/');
  view.receive(crypto.randomUUID() + hello('33', 'https://shop.io/'), 'https://shop.io/');
  expect(told).toEqual([]);

  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told.map(([name]) => name)).toEqual(['onLoadStart', 'onNavigationStateChange', 'onSign']);
});

test("neither invalid messages nor many requests for keys prevent the page's own requests from being handled", () => {
  const { view, shop, told, keyOf } = setUp();
  // `['11']` would pass the pattern for load numbers, because `test` converts it to text, so
  // `receive` has to check the type first.
  for (const junk of [null, undefined, 5, '', ['11'], { length: 40 }]) view.receive(junk, 'https://shop.io/');
  for (const sender of [null, '', ['https://shop.io/'], 'about:blank']) view.receive('11', sender);
  expect(shop.heard).toEqual([]);
  // Twice the 100 keys that `keys` holds at most. The shop asks afterwards and uses its key at
  // once, which moves it to `inUse`, where the next 200 requests can't displace it.
  for (let load = 100; load < 300; load++) view.receive(String(load), 'https://ads.io/');
  view.receive('11', 'https://shop.io/');
  const key = keyOf(shop);
  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  for (let load = 300; load < 500; load++) view.receive(String(load), 'https://shop.io/');
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told.at(-1)?.[0]).toBe('onSign');
});

test("a page's key is refused in messages from another site, because older phones may report the next page as the sender", () => {
  const { view, shop, told, keyOf } = setUp();
  view.receive('11', 'https://shop.io/');
  view.receive(keyOf(shop) + hello('11', 'https://bank.io/'), 'https://bank.io/');
  view.receive(keyOf(shop) + sign('11'), 'https://bank.io/');
  expect(told).toEqual([]);
});

test("the next page can't receive an answer meant for the previous page, nor use its key", () => {
  const { view, shop, show, told, keyOf } = setUp();
  view.receive('11', 'https://shop.io/');
  const key = keyOf(shop);
  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  view.receive(key + sign('11'), 'https://shop.io/');

  const bank = createPage('https://bank.io', '44');
  // The bank's page tries to receive the answer to the shop's request.
  runInContext('window.pelora11 = window.pelora44', bank.context);
  show(bank);
  // `11/1` matches the load 11 and the id 1 of the shop's request. The bank now has a `pelora11`
  // too, so the script's comparison of `location.origin` is what withholds the answer.
  view.handle.postSign('11/1', '"signed"');
  expect(bank.heard).toEqual([]);

  view.receive('44', 'https://bank.io/');
  view.receive(keyOf(bank) + hello('44', 'https://bank.io/'), 'https://bank.io/');
  told.length = 0;
  // An iframe inside the bank's page shows the shop and uses the shop's old key.
  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  // `keys` was cleared when the shop first used its key, and the bank's key has since replaced it
  // in `inUse`.
  expect(told).toEqual([]);
});

test('while the wallet shows the URL of another site, the requests of the hidden page are refused', () => {
  const { view, shop, told, keyOf } = setUp();
  view.receive('11', 'https://shop.io/');
  const key = keyOf(shop);
  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  // The wallet's URL is now the bank's, which doesn't match the origin of the key in use, so
  // `isHeard` returns false.
  view.open('https://bank.io/', 1);
  told.length = 0;
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told).toEqual([]);
  expect(shop.heard.at(-1)).toMatchObject({ type: 'answer', id: 1, reply: { error: { code: 4900 } } });
  // The web view still contains the shop's page, so this drops the bank's URL from `asked` without
  // calling the web view's own `goBack`.
  view.handle.goBack();
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told.at(-1)?.[0]).toBe('onSign');
});

test('the URL that the web view reports overrules the one that the page reports', () => {
  const { view, shop, told, keyOf } = setUp();
  view.receive('11', 'https://shop.io/');
  view.receive(keyOf(shop) + hello('11', 'https://shop.io/'), 'https://shop.io/');
  // A PDF, which runs no scripts, has replaced the shop's page.
  view.end({ url: 'https://papers.io/a.pdf', canGoBack: true, canGoForward: false });
  expect(shop.heard.pop()).toEqual({ type: 'greet' });
  told.length = 0;
  // Searches by type, because the key is no longer sure to be the newest message, which `keyOf`
  // would read.
  const { key } = shop.heard.find(({ type }) => type === 'key') ?? {};
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told).toEqual([]);
  // The web view's report was late: the shop's page is still shown, and sends `hello` again.
  view.receive(key + hello('11', 'https://shop.io/'), 'https://shop.io/');
  view.receive(key + sign('11'), 'https://shop.io/');
  expect(told.at(-1)?.[0]).toBe('onSign');
});

const SHOP = { url: 'https://shop.io/', canGoBack: false, canGoForward: false };
const BANK = { ...SHOP, url: 'https://bank.io/form.zip' };
/** What each phone reports when a page loads, and when a URL leads to a download. */
const PHONES = {
  android: {
    // On Android, `see` makes the URL that of the shown page and `end` announces the end of the
    // load. On an iPhone, `end` does both.
    load: (view: ReturnType<typeof createPhoneView>, place: typeof SHOP) => {
      view.see(place);
      view.end(place);
    },
    // Progress reaches 1 while the web view still names the previous page, or the download's URL
    // if there was no page.
    download: (view: ReturnType<typeof createPhoneView>, place = BANK) => view.advance({ ...place, progress: 1 }),
    fail: (view: ReturnType<typeof createPhoneView>, place: typeof SHOP) => {
      view.end(place);
      view.fail(place, 'No answer');
      // Android shows an error page of its own, under the URL that has failed.
      view.see({ ...place, canGoBack: true });
    },
  },
  ios: {
    load: (view: ReturnType<typeof createPhoneView>, place: typeof SHOP) => view.end(place),
    download: (view: ReturnType<typeof createPhoneView>, _place?: typeof SHOP) => view.ignoreLoad(),
    fail: (view: ReturnType<typeof createPhoneView>, place: typeof SHOP) => {
      view.begin(place);
      // An iPhone names the previous page, which is still there.
      view.fail(SHOP, 'No answer');
    },
  },
};

test.for(['android', 'ios'] as const)(
  'the URL of another site is never reported while the previous page is still shown, on %s',
  (os) => {
    const { view, told, setSight } = setUp({ isAndroid: os === 'android' });
    const { load, download, fail } = PHONES[os];
    view.open(SHOP.url, 1);
    load(view, SHOP);
    expect(told.at(-1)).toEqual(['onLoadEnd', SHOP]);
    expect(setSight).toHaveBeenLastCalledWith('page');

    // The wallet shows the URL that it opens, so the shop's page is hidden until the download turns out to be none.
    view.open(BANK.url, 1);
    expect(setSight).toHaveBeenLastCalledWith('waiting');
    told.length = 0;
    download(view, SHOP);
    expect(told).toEqual([
      ['onNavigationStateChange', SHOP],
      ['onLoadEnd', SHOP],
    ]);
    expect(setSight).toHaveBeenLastCalledWith('page');

    // The bank's server doesn't answer. Back then leads to the shop's page.
    view.open(BANK.url, 1);
    told.length = 0;
    fail(view, BANK);
    expect(told).toContainEqual(['onError', { message: 'No answer' }]);
    expect(told).toContainEqual(['onLoadEnd', { ...BANK, canGoBack: true }]);

    // No page can have this URL.
    view.open('https://bank.io:8o80', 1);
    expect(setSight).toHaveBeenLastCalledWith('nothing');
    // Back is possible for different reasons: an iPhone still contains the shop's page, while
    // Android's web view has reported history before its error page.
    expect(told.at(-1)).toEqual(['onLoadEnd', { url: 'https://bank.io:8o80', canGoBack: true, canGoForward: false }]);
  },
);

test.for(['android', 'ios'] as const)(
  'a URL that is already shown is reloaded when it is opened again, because %s ignores it otherwise',
  async (os) => {
    const { view, reload, load } = setUp({ isAndroid: os === 'android' });
    view.open(SHOP.url, 1);
    PHONES[os].load(view, SHOP);
    expect(reload).not.toHaveBeenCalled();
    view.open(SHOP.url, 2);
    expect(reload).toHaveBeenCalledOnce();

    // Another site doesn't answer. Android regards its URL as shown, but an iPhone still that of the previous page.
    view.open(BANK.url, 3);
    // Lets the queued loads run. The shop's load from the first `open` is among them, but it finds
    // the bank in `asked` and does nothing, so the count is 1.
    await null;
    expect(load).toHaveBeenCalledOnce();
    PHONES[os].fail(view, BANK);
    view.open(BANK.url, 4);
    await null;
    // Android's error page has made the bank's URL the shown one, so it is reloaded. On the
    // iPhone, the shop's URL is still shown, so the bank's is loaded anew.
    expect(reload).toHaveBeenCalledTimes(os === 'android' ? 2 : 1);
    expect(load).toHaveBeenCalledTimes(os === 'android' ? 1 : 2);
    PHONES[os].fail(view, BANK);
    view.open(SHOP.url, 5);
    await null;
    // Now the iPhone reloads, from 1 to 2, because the shop's page is still there. Android has to
    // load the shop's URL and stays at 2.
    expect(reload).toHaveBeenCalledTimes(2);
  },
);

test('an iPhone still shows the previous page after a failed load, so it stays hidden until the web view reports a page', () => {
  const { view, setSight } = setUp();
  view.open(SHOP.url, 1);
  view.end(SHOP);
  view.open(BANK.url, 2);
  view.fail(SHOP, 'No answer');
  expect(setSight, 'the error page covers the web view').toHaveBeenLastCalledWith('nothing');
  view.open(BANK.url, 3);
  expect(setSight, 'nothing covers the web view while the URL is loaded again').toHaveBeenLastCalledWith('waiting');
  view.fail(SHOP, 'No answer');
  // Opens the bank's URL again, not the shop's, because `place()` prefers `asked` to `shown`.
  view.handle.reload();
  view.end(BANK);
  expect(setSight).toHaveBeenLastCalledWith('page');
});

test('an iPhone reports the failure of a link under the right URL, although a URL that the user opened before led to a download', () => {
  const { view, told } = setUp();
  view.open(SHOP.url, 1);
  view.end(SHOP);
  view.open(BANK.url, 2);
  // Clears `asked`, so the failure below takes its URL from `begunUrl`, which `begin` sets.
  // Otherwise the bank's URL would be reported.
  view.ignoreLoad();
  const link = { ...SHOP, url: `${SHOP.url}gone` };
  view.begin(link);
  view.fail(SHOP, 'No answer');
  expect(told.at(-1)).toEqual(['onLoadEnd', { ...link, canGoBack: true }]);
});

test('on Android, an error stays if the opened URL was redirected to a site that failed', () => {
  const { view, told } = setUp({ isAndroid: true });
  view.open(SHOP.url, 1);
  view.end(BANK);
  // Puts the bank's URL into `asked` in place of the shop's. `contain` recognises the error page
  // by this URL; with the shop's, it would take it for a real page.
  view.fail(BANK, 'No answer');
  told.length = 0;
  // Android reports its own error page as a page with the failed URL. `onLoadStart` would remove the wallet's error.
  view.see(BANK);
  expect(told).toEqual([['onNavigationStateChange', BANK]]);
});

test.for(['android', 'ios'] as const)('loading ends if the first URL leads to a download, on %s', (os) => {
  const { view, told, setSight } = setUp({ isAndroid: os === 'android' });
  view.open(BANK.url, 1);
  PHONES[os].download(view);
  expect(told).toEqual([['onLoadEnd', BANK]]);
  expect(setSight).toHaveBeenLastCalledWith('nothing');
});

test("after the web view has died, the user can't go back, and opening a URL creates a new web view", async () => {
  const { view, load, unload, told } = setUp({ isAndroid: true });
  view.open(SHOP.url, 1);
  // The page has history, so the `canGoBack: false` of `SHOP` expected below shows that `die` has
  // reset it.
  PHONES.android.load(view, { ...SHOP, canGoBack: true });
  view.die();
  expect(told.slice(-2)).toEqual([
    ['onError', { message: 'The page has stopped.' }],
    ['onLoadEnd', SHOP],
  ]);
  view.open(BANK.url, 2);
  await null;
  expect(unload).toHaveBeenCalledOnce();
  expect(load).toHaveBeenLastCalledWith(BANK.url);
});

test('an iPhone reloads a URL that the page itself has set, when the user opens it again', () => {
  const { view, shop, reload, keyOf } = setUp();
  view.receive('11', SHOP.url);
  const key = keyOf(shop);
  view.receive(key + hello('11', SHOP.url), SHOP.url);
  view.end(SHOP);
  const url = `${SHOP.url}cart`;
  // The web view itself reports nothing about the new URL. `shown` gets it through this message,
  // so `open` finds it already shown and reloads.
  view.receive(key + JSON.stringify({ load: '11', type: 'moved', url, isStep: true }), SHOP.url);
  view.open(url, 2);
  expect(reload).toHaveBeenCalledOnce();
});
