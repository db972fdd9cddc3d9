/**
 * Tests for the page view of the wallet's browser, with web pages that attack the wallet. pageView.harness.tsx shows
 * the view without the rest of the wallet.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Frame, Page } from 'playwright-core';
import { expect } from 'vitest';
import { startSandbox } from '../sandbox';
import { siteUrl } from '../sandbox/sites/names';
import { runExpo } from '../scripts/build.mjs';
import { test as base } from './harness';
import type { Harness } from './pageView.harness';

declare global {
  interface Window {
    view: Harness;
  }
}

const ACCOUNT = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';

async function buildHarness() {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-view-'));
  const { code, output } = await runExpo(['export', '--platform', 'web', '--output-dir', folder], {
    env: { CI: '1', START: 'e2e/pageView.harness.tsx' },
  });
  if (code !== 0) throw new Error(output);
  return folder;
}

const test = base
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads here which fixtures are needed.
  .extend('sandbox', { scope: 'file' }, async ({}, { onCleanup }) => {
    const folder = await buildHarness();
    const sandbox = await startSandbox({ staticFolder: folder });
    rmSync(folder, { recursive: true });
    onCleanup(sandbox.close);
    return sandbox;
  })
  /**
   * Base URL of a server outside the sandbox. Its pages don't load the wallet's script, and pretend to be the site
   * `tidepool`.
   */
  .extend('other', { scope: 'file' }, async ({ sandbox }, { onCleanup }) => {
    const tidepool = siteUrl(sandbox.url, 'tidepool');
    const claim = (type: string) =>
      `top.postMessage('{"load":"1","type":"${type}","id":1,"url":"${tidepool}/","isStep":false}','*');`;
    const server = createServer(({ url }, response) => {
      if (url === '/away') response.writeHead(302, { location: tidepool });
      else response.writeHead(200, { 'content-type': 'text/html' });
      response.end(`<h1>Other</h1><a href="${tidepool}">Leave</a><script>${claim('hello')}${claim('sign')}</script>`);
    }).listen(0);
    onCleanup(() => void server.close());
    return `http://other.localhost:${(server.address() as AddressInfo).port}`;
  })
  .extend('view', async ({ browser, sandbox }, { onCleanup }) => {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
    onCleanup(() => context.close());
    const page = await context.newPage();
    await page.goto(`${sandbox.url}/`);
    await page.evaluate((address) => window.view.set({ address }), ACCOUNT);
    return createDriver(page, (name, path = '/') => siteUrl(sandbox.url, name) + path);
  });

function createDriver(page: Page, at: (site: string, path?: string) => string) {
  const log = () => page.evaluate(() => JSON.parse(JSON.stringify(window.view.log)) as Harness['log']);
  const told = async (event: string) => (await log()).filter(([name]) => name === event).map(([, payload]) => payload);
  const driver = {
    page,
    at,
    told,
    error: page.getByTestId('error'),
    /**
     * Returns the frame of the current page. The previous page's frame may still be in the document, so the newest
     * frame is taken.
     */
    site: () => page.frames().findLast((frame) => frame.parentFrame() === page.mainFrame()) as Frame,
    set: (changes: Partial<Parameters<Harness['set']>[0]>) => page.evaluate((next) => window.view.set(next), changes),
    command: (name: 'goBack' | 'goForward' | 'reload') => page.evaluate((one) => window.view.handle()?.[one](), name),
    /** Waits until the view reports this URL as the current page's. */
    shows: (url: string) =>
      expect.poll(async () => (await told('place')).at(-1), { timeout: 15_000 }).toMatchObject({ url }),
    async open(url: string) {
      await page.evaluate((next) => {
        window.view.log.length = 0;
        window.view.set({ url: next });
      }, url);
    },
    /** Opens a page of one of the sandbox's sites and waits until it has loaded. */
    async visit(name: string, path?: string) {
      await driver.open(at(name, path));
      await expect.poll(() => told('end'), { timeout: 15_000 }).toEqual([at(name, path)]);
      return driver.site();
    },
  };
  return driver;
}

// The long timeout is for building the harness, which happens during the first test.
test('the view reports the real URL of a page, whatever the page claims', { timeout: 180_000 }, async ({
  view,
  other,
}) => {
  const { open, shows, error, visit, told } = view;
  await open(other);
  await shows(`${other}/`);
  await view.page.frameLocator('iframe').frameLocator('iframe').getByText('Leave').click();
  await error.getByText('tidepool').waitFor();

  await open(`${other}/away`);
  await error.getByText('tidepool').waitFor();
  await shows(`${other}/away`);

  // A page may navigate to the other server, but must not submit a form to it.
  const tidepool = await visit('tidepool');
  await tidepool.evaluate((url) => window.setTimeout(() => location.assign(url)), other);
  await shows(`${other}/`);
  await (await visit('tidepool')).evaluate((url) => {
    document.body.innerHTML = `<form method="post" action="${url}"></form>`;
    document.forms[0]?.submit();
  }, other);
  await error.waitFor();
  expect((await told('start')).at(-1)).toBe(other);

  // The wallet's own page must not be loaded inside the frame.
  await open(view.page.url());
  await error.waitFor();
  expect(new URL(view.site().url()).host).not.toBe(new URL(view.page.url()).host);
  await visit('tidepool');
  await expect.poll(() => error.count()).toBe(0);
  expect(await told('sign')).toEqual([]);
});

test("a request of a malicious page is reported with the page's real URL, and only once", async ({ view }) => {
  const { at, told, visit } = view;
  const ask = async (button: string) => {
    const page = await visit('mirage');
    await page.click(button);
    return page;
  };
  await ask('#named');
  await expect.poll(() => told('sign')).toMatchObject([{ url: at('mirage') }]);

  await (await ask('#nonsense')).getByText('Written').waitFor();
  expect(await told('open')).toEqual([]);
  expect(await view.error.count()).toBe(0);

  const page = await ask('#twice');
  await expect.poll(() => told('sign')).toHaveLength(1);
  await view.page.waitForTimeout(500);
  expect(await told('sign')).toHaveLength(1);
  await page.evaluate(() => location.reload());
  await expect.poll(() => told('gone')).toHaveLength(1);

  const outer = await ask('#within');
  await outer.getByText('Asked from within').waitFor();
  expect(await told('sign')).toEqual([]);

  await ask('#leave');
  await view.shows(at('tidepool'));
  expect(await told('gone')).toHaveLength(1);
  expect(await view.site().locator('output').allTextContents()).toEqual(['', '', '', '']);
});

test("a page doesn't receive what the user types into the wallet", async ({ view, sandbox }) => {
  const { page } = view;
  const pin = page.getByTestId('pin');
  await (await view.visit('mirage')).click('#keys');
  await view.set({ isAsking: true });
  await pin.waitFor();
  // Waits a moment before the first digit, because users don't begin to type immediately either.
  await page.waitForTimeout(300);
  await page.keyboard.type('482913', { delay: 80 });
  expect(await pin.inputValue()).toBe('482913');
  expect(sandbox.requests('POST /heard')).toEqual([]);
  await view.set({ isAsking: false });
  await view.error.getByText('keyboard').waitFor();
});

test.for([
  ['opens alerts for ever', '#alerts'],
  ['never stops talking', '#flood'],
  ['leads in circles', '[href="/circle"]'],
  ['never answers', '[href="/silence"]'],
  ['is ten megabytes long', '[href="/heavy"]'],
] as const)('a page that %s can be left', async ([, button], { view }) => {
  await (await view.visit('mirage')).click(button, { noWaitAfter: true });
  await view.page.waitForTimeout(1000);
  await view.visit('tidepool');
  expect(await view.site().getByText(ACCOUNT).isVisible()).toBe(true);
});

test("the wallet's back and forward buttons navigate between web pages, but the browser's own back button doesn't", async ({
  view,
}) => {
  const { at, page, shows, command } = view;
  const lantern = await view.visit('lanternscan');
  await lantern.click('[href="/blocks"]');
  await shows(at('lanternscan', '/blocks'));
  await view.site().click('[href="/"]');
  await shows(at('lanternscan'));
  await command('goBack');
  await shows(at('lanternscan', '/blocks'));
  await view.site().evaluate(() => history.back());
  await shows(at('lanternscan'));
  await command('goForward');
  await shows(at('lanternscan', '/blocks'));
  // The browser's back button belongs to the wallet. A press must not go back within the web pages' history.
  const before = view.site().url();
  await page.goBack();
  expect(view.site().url()).toBe(before);
  expect(await page.evaluate(() => history.state)).toHaveProperty('openedAt');

  await view.visit('lanternscan');
  await view.site().click('[target="_blank"]');
  await expect.poll(() => view.told('open')).toEqual([at('orchard')]);
  await view.site().click('#close');
  await expect.poll(() => view.told('wallet')).toHaveLength(1);
});
