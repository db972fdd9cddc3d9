/**
 * Whole flows: the built wallet in Chromium, with a sandbox of its own for each test file. Run them with
 * `npx vitest run --config e2e/vitest.config.ts NAME`; the wallet is built first when something changed.
 *
 *     import { expect } from 'vitest';
 *     import { LOOKS, saveScreenshot, test } from './harness';
 *
 *     test.for(LOOKS)('shows the balance, %o', async (look, { openWallet, sandbox }) => {
 *       const page = await openWallet(look);
 *       sandbox.steer('POST /wallet', new Reply(503));
 *       await page.getByText('Balance').click();
 *       await saveScreenshot(page, 'balance');
 *     });
 *
 * Storage is empty at the beginning of a test. Further calls of `openWallet` in it open further tabs of one browser.
 * A test fails when its pages wrote an error to the console or a request failed. One that provokes that looks at
 * `errors` and empties it: `expect(errors.splice(0)).toEqual([...])`.
 */
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { test as base, inject } from 'vitest';
import { type Sandbox, startSandbox } from '../sandbox';
import { dist } from '../scripts/build.mjs';
import { GLOBAL_THEME } from '../src/config/storageKeys';
import { CAMERA } from './camera';
import { findObstacles } from './obstacles';

export interface Look {
  width: number;
  height: number;
  theme: 'dark' | 'light';
}

const DEFAULT_LOOK: Look = { width: 390, height: 844, theme: 'dark' };

/** Every screen is looked at in these. */
export const LOOKS: Look[] = [
  DEFAULT_LOOK,
  { width: 390, height: 844, theme: 'light' },
  { width: 360, height: 640, theme: 'dark' },
  { width: 360, height: 640, theme: 'light' },
];

function collectErrors(context: BrowserContext, errors: string[]) {
  context.on('weberror', (error) => errors.push(String(error.error())));
  context.on('console', (message) => {
    // Failed requests are noted below, with their address.
    const isRequest = message.text().startsWith('Failed to load resource');
    if (message.type() === 'error' && !isRequest) errors.push(message.text());
  });
  context.on('response', (response) => {
    // So a node says that a transaction isn't in a block yet.
    if (response.status() === 404 && /\/node\/.*\/tx\//.test(response.url())) return;
    if (response.status() >= 400) errors.push(`${response.status()} ${response.request().method()} ${response.url()}`);
  });
  context.on('requestfailed', (request) => {
    const reason = request.failure()?.errorText;
    // A page that closes takes back what it asked for.
    if (reason !== 'net::ERR_ABORTED') errors.push(`${reason} ${request.method()} ${request.url()}`);
  });
}

/** After a transfer the wallet asks for a review, whatever the test is about. */
const declineReview = (page: Page) =>
  page
    .addLocatorHandler(page.getByTestId('review-close'), (button) => button.click({ timeout: 1000 }).catch(() => {}))
    .catch(() => {}); // A page that is closed again at once asks for nothing.

/** A browser that was never used. What goes wrong in it is added to `errors`. */
export async function openContext(browser: Browser, sandbox: Sandbox, errors: string[]) {
  const { width, height } = DEFAULT_LOOK;
  const context = await browser.newContext({
    baseURL: sandbox.url,
    permissions: ['camera', 'clipboard-read', 'clipboard-write'],
    viewport: { width, height },
  });
  collectErrors(context, errors);
  context.on('page', declineReview);
  return context;
}

/** As the settings screen does, once the wallet has made its storage. */
async function chooseLightTheme(page: Page) {
  await page.evaluate(async (key) => {
    const isMade = async () => (await indexedDB.databases()).some(({ name }) => name === 'pelora-device');
    while (!(await isMade())) await new Promise((resolve) => setTimeout(resolve, 20));
    await new Promise((resolve, reject) => {
      const opening = indexedDB.open('pelora-device');
      opening.onerror = reject;
      opening.onsuccess = () => {
        const transaction = opening.result.transaction('settings', 'readwrite');
        transaction.objectStore('settings').put('LIGHT', key);
        transaction.onabort = reject;
        transaction.oncomplete = resolve;
      };
    });
  }, GLOBAL_THEME);
  // Reloaded at the moment at which it takes over the back button, the page would lose it.
  await page.waitForFunction(() => history.state !== null);
  await page.reload();
}

export const test = base
  // biome-ignore lint/correctness/noEmptyPattern: Vitest reads here which fixtures are needed.
  .extend('sandbox', { scope: 'file' }, async ({}, { onCleanup }) => {
    const sandbox = await startSandbox({ staticFolder: dist });
    onCleanup(sandbox.close);
    return sandbox;
  })
  // biome-ignore lint/correctness/noEmptyPattern: as above.
  .extend('browser', { scope: 'file' }, async ({}, { onCleanup }) => {
    const browser = await chromium.launch({
      executablePath: inject('chromium'),
      // Nothing outside this machine is asked, whatever network it has.
      args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE *.localhost', ...CAMERA],
      // Most computers show them, and they take their room from what they scroll.
      ignoreDefaultArgs: ['--hide-scrollbars'],
    });
    onCleanup(() => browser.close());
    return browser;
  })
  .extend('errors', async (): Promise<string[]> => [])
  .extend('openWallet', async ({ sandbox, browser, errors }, { onCleanup }) => {
    const context = await openContext(browser, sandbox, errors);
    onCleanup(async () => {
      await context.close();
      sandbox.release();
      if (errors.length) throw new Error(`The page reported errors:\n${errors.join('\n')}`);
    });

    return async (look: Partial<Look> = {}): Promise<Page> => {
      const { width, height, theme } = { ...DEFAULT_LOOK, ...look };
      const page = await context.newPage();
      await page.setViewportSize({ width, height });
      await page.goto('/');
      if (theme === 'light') await chooseLightTheme(page);
      // Until then the page shows what the wallet is about to draw.
      await page.locator('#splash').waitFor({ state: 'detached' });
      return page;
    };
  });

/** Screens that were judged; further sizes of them have nothing new to tell. */
const judged = new Set<string>();

/** Fails when somebody who sees, hears or moves differently can't use what is shown now. Costs time once for each name. */
export async function judge(page: Page, name: string) {
  if (judged.has(name)) return;
  judged.add(name);
  // Half faded in, texts are pale: only what stays is in the way.
  const end = Date.now() + 5000;
  let obstacles: string[];
  do {
    await page.waitForTimeout(250);
    obstacles = await findObstacles(page);
  } while (obstacles.length && Date.now() < end);
  if (obstacles.length) throw new Error(`Not everybody can use "${name}":\n${obstacles.join('\n')}`);
}

/** Into test-results/, under a name that tells the size. */
export async function saveScreenshot(page: Page, name: string) {
  // Screens fade in.
  await page.waitForTimeout(250);
  const { width, height } = page.viewportSize() as { width: number; height: number };
  await page.screenshot({ path: `test-results/${name}-${width}x${height}.png`, animations: 'disabled' });
  await judge(page, name);
}
