// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { System } from '../../../e2e/phone/device';
import { FAVOURITE, FORWARD, PARTNER, RISKY, startBrowser } from './testing';

const SHOP = 'https://shop.io/home';
/**
 * SHOP and CART share a host and BANK has another one, so the tests can tell a change within a
 * site from a change of site. `checkSite` only compares hosts.
 */
const CART = 'https://shop.io/cart';
const BANK = 'https://bank.io/login';
/**
 * The port contains a letter, so `new URL` throws for this string. `reload` recognises it by
 * `8o80` and then expects that no page is visible.
 */
const INVALID = 'https://bank.io:8o80';
const SYSTEMS = ['android', 'ios'] as const;

type Driver = Awaited<ReturnType<typeof startBrowser>>;

/** Opens a page and waits until it has loaded. */
async function visit({ open, settle, expectPage }: Driver, url: string) {
  // `open` only leaves a request waiting. `settle` answers it with a page and finishes the load,
  // so tests of an unfinished load call `open` without this helper.
  await open(url);
  await settle();
  expectPage();
}

test.for(SYSTEMS)("a page that changes its own URL isn't visible under the URL that is loading, on %s", async (os) => {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  await browser.open(BANK);
  await browser.inPage(() => browser.webView()?.embedItself());
  await browser.inPage(() => browser.webView()?.changeUrl(CART, false));
  // `deliver` hands over events but answers no request, so the shop's page is still in the web
  // view while BANK is loading.
  await browser.deliver();
  expect(browser.url()).toBe('bank.io/login');
  expect(browser.isVisible()).toBe(false);
  // The page pretends to be the next one.
  await browser.inPage(browser.renewKey);
  await browser.deliver();
  browser.checkSite();
  await browser.settle();
  browser.expectPage();
});

test.for(SYSTEMS)(
  'a page is visible before it has loaded completely, even if its site is the previous one, on %s',
  async (os) => {
    const browser = await startBrowser(os);
    await visit(browser, SHOP);
    await browser.open(BANK);
    // BANK redirects to CART, which has the same host as SHOP. There is no `finish` here, so the
    // page has to be visible before its load ends.
    await browser.answer('page', CART);
    await browser.deliver();
    browser.expectPage();
  },
);

test.for(SYSTEMS)("a page that never reports itself isn't visible under the URL of another site, on %s", async (os) => {
  const browser = await startBrowser(os);
  for (const isLink of [true, false]) {
    await visit(browser, SHOP);
    if (isLink) await browser.inPage(() => browser.webView()?.follow(BANK));
    else await browser.open(BANK);
    // The flag applies to the next page that is created and is then reset, so it has to be set
    // before the answer, and again in each round.
    browser.silence();
    await browser.answer('page');
    await browser.deliver();
    browser.checkSite();
    expect(browser.url()).toBe('bank.io/login');
    await browser.goBack();
    expect(browser.url()).toBe('shop.io/home');
  }
});

/** The URLs that bring no page: how they are opened, what happens then, and on which phone. */
const FAILURES = SYSTEMS.flatMap((os) => [
  ['typed', 'hangs', os] as const,
  ...(['typed', 'linked'] as const).flatMap((way) => [
    [way, 'failure', os] as const,
    [way, 'bad certificate', os] as const,
  ]),
]);

/** Opens such a URL from the second of two pages. */
async function openInVain([way, outcome, os]: (typeof FAILURES)[number]) {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  // With two pages in the history, a Back that goes one step too far would end at SHOP and be
  // noticed.
  await visit(browser, CART);
  if (way === 'linked') await browser.inPage(() => browser.webView()?.follow(BANK));
  else await browser.open(BANK);
  // A URL that hangs keeps its request waiting. `settle` would answer that request with a page,
  // hence the plain `deliver` below.
  if (outcome !== 'hangs') await browser.answer(outcome);
  await browser.deliver();
  expect(browser.url()).toBe('bank.io/login');
  return browser;
}

// `test.for` passes the tuple as one argument, while its elements fill the three placeholders of
// the title in order.
test.for(FAILURES)('Back leads from a %s URL (%s) to the page that was open before, on %s', async (failure) => {
  const browser = await openInVain(failure);
  // `goBack` works out the page to expect. If the web view still contains a known page while the
  // header shows another URL, Back must reveal that same page without a request. Otherwise the
  // previous entry is expected.
  await browser.goBack();
  // `goBack` returns without any check in some cases, for example if there is no reload button.
  // The header would then still show `bank.io/login` and this line would fail.
  expect(browser.url()).toBe('shop.io/cart');
  browser.expectRest();
});

test.for(FAILURES)('Reload loads a %s URL (%s) again, on %s', async (failure) => {
  const browser = await openInVain(failure);
  // `reload` expects exactly one more request: from 1 to 2 if the first one hangs, from 0 to 1
  // after a failure. The newest request is answered first.
  await browser.reload();
  expect(browser.url()).toBe('bank.io/login');
});

test.for(SYSTEMS)('the warning of a dangerous site stays until the user continues, on %s', async (os) => {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  await browser.open(RISKY);
  await browser.settle();
  expect(browser.url()).toBe('wheel.io/spin');
  await browser.tap('browser-risk-continue-btn');
  await browser.settle();
  browser.expectPage();
  // `expectPage` also accepts a page that is covered by the warning, so only this line proves that
  // the warning has gone.
  expect(browser.isVisible()).toBe(true);
});

test.for(SYSTEMS)("a dangerous site isn't loaded behind its warning if it is opened again, on %s", async (os) => {
  const browser = await startBrowser(os);
  for (let count = 0; count < 2; count++) {
    await browser.open(RISKY);
    // `settle` would answer any request with a page, which would then appear as an entry. An
    // undefined entry therefore shows that nothing was loaded.
    await browser.settle();
    expect(browser.entry()).toBeUndefined();
  }
});

test.for(SYSTEMS)('Back leads from the warning of a dangerous site to the page with the link, on %s', async (os) => {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  await browser.inPage(() => browser.webView()?.follow(RISKY));
  await browser.settle();
  await browser.goBack();
  expect(browser.url()).toBe('shop.io/home');
});

test("on Android, a `blob:` document isn't visible under the URL of another site", async () => {
  const browser = await startBrowser('android');
  await visit(browser, SHOP);
  await browser.inPage(() => browser.webView()?.follow(`blob:${SHOP}1`));
  await browser.settle();
  expect(browser.isVisible()).toBe(true);
  await browser.open(BANK);
  await browser.deliver();
  expect(browser.isVisible()).toBe(false);
  // A download brings no page, so the `blob:` document stays in the web view and must appear
  // again, under its own site.
  await browser.answer('download');
  await browser.deliver();
  expect(browser.isVisible()).toBe(true);
  browser.checkSite();
});

test.for(SYSTEMS)('the user can go back before the page has loaded completely, on %s', async (os) => {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  await browser.inPage(() => browser.webView()?.follow(CART));
  // Neither `finish` nor `settle` follows, so the load is still incomplete when Back is tapped.
  // `goBack` itself delivers the waiting events first.
  await browser.answer('page');
  await browser.goBack();
  expect(browser.url()).toBe('shop.io/home');
});

test.for(SYSTEMS)(
  'all buttons can be used after a small page has loaded and after the user has gone back, on %s',
  async (os) => {
    const browser = await startBrowser(os);
    await browser.open(SHOP);
    await browser.answer('page');
    // The load ends before any event of the page is delivered, so the wallet learns of its start
    // and its end in one go.
    browser.finish();
    await browser.deliver();
    browser.expectRest();
    await visit(browser, BANK);
    await browser.goBack();
    browser.expectRest();
  },
);

test.for(SYSTEMS)('a favourite of a partner site is still marked after Back, and can be removed, on %s', async (os) => {
  const browser = await startBrowser(os);
  const mark = () => browser.find(FAVOURITE)?.getAttribute('aria-label');
  await visit(browser, PARTNER);
  await browser.tap(FAVOURITE);
  expect(mark()).toBe('Remove from favorites');
  await visit(browser, BANK);
  expect(mark()).toBe('Add to favorites');
  await browser.goBack();
  expect(mark()).toBe('Remove from favorites');
  // Removing only works if the favourite is found under the URL that the page has after Back, with
  // or without the referral code.
  await browser.tap(FAVOURITE);
  expect(mark()).toBe('Add to favorites');
});

test.for(SYSTEMS)('nothing seems to load any more if a link or Reload has led to a download, on %s', async (os) => {
  const browser = await startBrowser(os);
  await browser.open(SHOP);
  await browser.answer('page');
  await browser.deliver();
  // The page hasn't loaded completely yet. An iPhone stops that when the page opens another URL.
  await browser.inPage(() => browser.webView()?.follow(BANK));
  await browser.answer('download');
  await browser.settle();
  browser.expectRest();
  // `browser.reload` doesn't fit here, because it answers its request with a page and leaves no
  // room for a download.
  await browser.open(SHOP);
  await browser.answer('download');
  await browser.settle();
  browser.expectRest();
});

test.for(SYSTEMS)('nothing seems to load any more if the user goes back within the page instead, on %s', async (os) => {
  const browser = await startBrowser(os);
  await visit(browser, SHOP);
  await browser.inPage(() => browser.webView()?.changeUrl(CART, true));
  await browser.inPage(() => browser.webView()?.follow(BANK));
  await browser.goBack();
  browser.expectRest();
});

test('a page that opens another app at once is visible, on ios', async () => {
  const browser = await startBrowser('ios');
  await browser.open('https://ads.io/1');
  await browser.answer('page', SHOP);
  // Nothing has been delivered since the answer, so the refused URL reaches the wallet right
  // behind the first events of the page.
  browser.openApp();
  await browser.settle();
  browser.expectPage();
});

test('a page that loads itself again after a failed reload is visible, on ios', async () => {
  const browser = await startBrowser('ios');
  await visit(browser, SHOP);
  await browser.tap('browser-header-reload-btn');
  await browser.answer('failure');
  await browser.deliver();
  expect(browser.isVisible()).toBe(false);
  // The page reloads without a tap on a button, so the wallet can only learn of it from the web
  // view's events.
  await browser.inPage(() => browser.webView()?.commands.reload());
  await browser.settle();
  browser.expectPage();
});

/** Returns a generator of random numbers that repeats them for the same seed (mulberry32). */
function createRandom(seed: number) {
  let state = seed;
  const next = () => {
    // `| 0` wraps the sum to 32 bits, so it stays exact however many numbers are drawn.
    state = (state + 0x6d2b79f5) | 0;
    // `Math.imul` keeps the low 32 bits of the product. An ordinary multiplication could exceed 2
    // ** 53 and round them away.
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // `>>> 0` makes the number unsigned, so the result is at least 0 and below 1. A negative one
    // would give `pick` an index outside the list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const chance = (part: number) => next() < part;
  // For six URLs, 0.5 selects index 3. The comma in `<Item,>` keeps the parser from reading a JSX
  // tag.
  return { chance, pick: <Item,>(list: readonly Item[]) => list[Math.floor(next() * list.length)] as Item };
}

const URLS = [SHOP, CART, BANK, 'https://bank.io/home', 'https://ads.io/home', RISKY];
const STEPS = 12;

/** Plays a random sequence of what the user, the pages, the sites and the phone can do. */
async function play(os: System, seed: number) {
  // The same generator also decides in which order the browser delivers events and messages. One
  // more or one fewer draw anywhere changes the rest of the sequence, so old seeds then play
  // something else.
  const { chance, pick } = createRandom(seed);
  const browser = await startBrowser(os, chance);
  const { answer, entry, inPage, isEnabled, say, tap, webView } = browser;
  const ownUrl = (path: string) => new URL(path, entry()?.url.replace('blob:', '')).href;
  const actions: Record<string, (url: string) => unknown> = {
    open: browser.open,
    'open an invalid URL': () => browser.open(INVALID),
    back: browser.goBack,
    forward: () => isEnabled(FORWARD) && tap(FORWARD),
    // The arrow function drops the URL, which `reload` would otherwise take for the test ID of a
    // button.
    reload: () => browser.reload(),
    'try again': () => browser.find('browser-error-reload-btn') && browser.reload('browser-error-reload-btn'),
    continue: () => tap('browser-risk-continue-btn'),
    'follow a link': (url) => inPage(() => webView()?.follow(url)),
    'change the URL': () =>
      inPage((page) => {
        // An iPhone that loads another URL reports that one instead. So the wallet can't know the URL of a silent page.
        if (page.isSilent && webView()?.state().loading) return;
        webView()?.changeUrl(ownUrl(pick(['/a', '/b'])), chance(0.5));
        // Older iPhones don't tell the wallet script. So the wallet can't know this URL while they load another one.
        if (chance(0.5) || webView()?.state().loading) say(page, { type: 'moved', url: entry()?.url, isStep: true });
      }),
    'greet again': () => inPage((page) => say(page, { type: 'hello', url: entry()?.url, isStep: false })),
    'ask for another key': () => inPage(browser.renewKey),
    'embed itself': () => inPage(() => webView()?.embedItself()),
    'become a blob': () => os === 'android' && inPage(() => webView()?.follow(`blob:${ownUrl('/1')}`)),
    'open another app': () => inPage(browser.openApp),
    'ask for a signature': () => inPage((page) => say(page, { type: 'sign', id: 1, data: entry()?.url })),
    'answer with a page': () => answer('page'),
    'answer with a silent page'() {
      // If no request is waiting, the answer does nothing and the flag stays set for whichever
      // page is created next.
      browser.silence();
      return answer('page');
    },
    'redirect to': (url) => answer('page', url),
    fail: () => answer('failure'),
    'fail with a bad certificate': () => answer('bad certificate'),
    download: () => answer('download'),
    'have no content': () => answer('no content'),
    'load more': () => webView()?.advance(),
    'finish loading': browser.finish,
    die: () => chance(0.2) && browser.kill(),
  };
  const story: string[] = [];
  try {
    for (let step = 0; step < STEPS; step++) {
      const name = chance(0.25) ? 'open' : pick(Object.keys(actions));
      const url = pick(URLS);
      // The step is recorded before it runs, so that the error message includes the step that
      // failed.
      story.push(`${name} ${url}`);
      await actions[name]?.(url);
      // The next step may come before the wallet has handled all events.
      const isPatient = chance(0.7);
      // An impatient step asks again before each event, so with events waiting, about 9% of the
      // steps (0.3 × 0.3) deliver none at all.
      await browser.deliver(() => isPatient || chance(0.7));
      // While events are still waiting, the header may lag behind the web view, so the sites are
      // only compared once everything has been delivered.
      if (isPatient) browser.checkSite();
    }
    await browser.settle();
    // An iPhone doesn't report the end of a load without content, so the wallet can't know that nothing is loading.
    if (os === 'android' || !/no content/.test(story.join())) browser.expectRest();
  } catch (error) {
    throw new Error(`SEED=${seed} on ${os}: ${story.join(', ')}\n${error instanceof Error ? error.message : error}`);
  } finally {
    // The browser is removed after a failure, too, because the next one uses the same document and
    // the same module-wide fake.
    await browser.close();
  }
}

/** `SEED=7` repeats the sequence 7 after a failure. `SEQUENCES=10000` tries more than the usual number. */
const { SEED = 1, SEQUENCES = process.env.SEED ? 1 : 30 } = process.env;

test.for(SYSTEMS)(
  'no page is visible under the URL of another site, Back leads to the last page, and Reload loads the URL that is shown, on %s',
  async (os) => {
    // The sequences run one after another because they share that fake. Environment variables are
    // strings, hence `Number`: `SEED=7` with `SEQUENCES=3` plays 7, 8 and 9, whereas `'7' + 1`
    // would be `'71'`.
    for (let count = 0; count < Number(SEQUENCES); count++) await play(os, Number(SEED) + count);
  },
);
