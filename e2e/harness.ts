/**
 * Test fixtures for whole flows: the built wallet runs in Chromium, and each test file has its own sandbox. Run a file
 * with `npx vitest run --config e2e/vitest.config.ts NAME`. The wallet is built first if something has changed.
 *
 *     import { expect } from 'vitest';
 *     import { Reply } from '../sandbox/types';
 *     import { APPEARANCES, saveScreenshot, test } from './harness';
 *     import { restoreWallet, see } from './steps';
 *
 *     test.for(APPEARANCES)('unknown balances are reported, %o', async (appearance, { openWallet, sandbox, errors }) => {
 *       const page = await openWallet(appearance);
 *       sandbox.steer('/wallet', new Reply(503));
 *       await restoreWallet(page);
 *       await see(page, 'Balances could not be updated. Try again');
 *       await saveScreenshot(page, `unknown-balances-${appearance.theme}`);
 *       expect(errors.splice(0)).not.toEqual([]);
 *     });
 *
 * Each test starts with empty storage. Calling `openWallet` again in the same test opens another tab of the same
 * browser.
 *
 * A test fails if a page wrote an error to the console or a request failed. A test that causes errors on purpose checks
 * `errors` and empties it: `expect(errors.splice(0)).toEqual([...])`.
 */
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { test as base, inject } from 'vitest';
import { type Sandbox, startSandbox } from '../sandbox';
import { dist } from '../scripts/build.mjs';
import { GLOBAL_THEME } from '../src/config/storageKeys';
import { CAMERA } from './camera';
import { findViolations } from './obstacles';

export interface Appearance {
  width: number;
  height: number;
  theme: 'dark' | 'light';
}

export const DARK: Appearance = { width: 390, height: 844, theme: 'dark' };
export const SMALL_DARK: Appearance = { width: 360, height: 640, theme: 'dark' };
export const SMALL_LIGHT: Appearance = { width: 360, height: 640, theme: 'light' };

/** The sizes and themes in which each screen is checked. */
export const APPEARANCES = [DARK, { ...DARK, theme: 'light' }, SMALL_DARK, SMALL_LIGHT] satisfies Appearance[];

/** What web pages may do in each browser profile without asking. */
export const PERMISSIONS = ['camera', 'clipboard-read', 'clipboard-write'];

function collectErrors(context: BrowserContext, errors: string[]) {
  context.on('weberror', (error) => errors.push(String(error.error())));
  context.on('console', (message) => {
    // Skips the messages about failed requests. The listeners below record those requests together with their URL.
    const isRequest = message.text().startsWith('Failed to load resource');
    if (message.type() === 'error' && !isRequest) errors.push(message.text());
  });
  context.on('response', (response) => {
    // A node replies with 404 while a transaction isn't in a block yet. That is no error.
    if (response.status() === 404 && /\/node\/.*\/tx\//.test(response.url())) return;
    if (response.status() >= 400) errors.push(`${response.status()} ${response.request().method()} ${response.url()}`);
  });
  context.on('requestfailed', (request) => {
    const reason = request.failure()?.errorText;
    // A page that closes cancels its requests. That is no error.
    if (reason !== 'net::ERR_ABORTED') errors.push(`${reason} ${request.method()} ${request.url()}`);
  });
}

/** Closes the dialog that asks for a review after a transfer. The dialog would disturb tests about something else. */
const declineReview = (page: Page) =>
  page
    .addLocatorHandler(page.getByTestId('review-close'), (button) => button.click({ timeout: 1000 }).catch(() => {}))
    .catch(() => {}); // Fails if the page has already been closed.

/** Opens a browser profile with empty storage. Adds the errors of its pages to `errors`. */
export async function openContext(browser: Browser, sandbox: Sandbox, errors: string[]) {
  const { width, height } = DARK;
  const context = await browser.newContext({
    baseURL: sandbox.url,
    permissions: PERMISSIONS,
    viewport: { width, height },
  });
  collectErrors(context, errors);
  context.on('page', declineReview);
  return context;
}

/**
 * Stores the light theme, as the settings screen does, and reloads the page. Waits first until the wallet has created
 * its storage.
 */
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
  // The wallet adds history entries to handle the back button. A reload while they are being added would lose them.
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
      // Blocks all hosts except this machine, so that the tests don't depend on the network.
      args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE *.localhost', ...CAMERA],
      // Shows scrollbars, as most computers do, because they take space away from the content.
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

    return async (appearance: Partial<Appearance> = {}): Promise<Page> => {
      const { width, height, theme } = { ...DARK, ...appearance };
      const page = await context.newPage();
      await page.setViewportSize({ width, height });
      await page.goto('/');
      if (theme === 'light') await chooseLightTheme(page);
      // Until the splash is gone, the page shows only a static copy of the first screen.
      await page.locator('#splash').waitFor({ state: 'detached' });
      return page;
    };
  });

// Saves a screenshot of each open page if a test has failed.
test.afterEach(async ({ task, browser }) => {
  if (task.result?.state !== 'fail') return;
  const pages = browser.contexts().flatMap((context) => context.pages());
  for (const [index, page] of pages.entries()) {
    const path = `test-results/failed-${task.name.replace(/\W+/g, '-').slice(0, 200)}-${index + 1}.png`;
    await page.screenshot({ path, timeout: 5000 }).then(
      () => console.log(`The page when the test failed: ${path}`),
      // The page may have crashed, for example.
      (error) => console.log(`The page when the test failed can't be shown: ${error.message}`),
    );
  }
});

/**
 * Names of the screens whose accessibility was already checked. Other sizes of the same screen would show nothing new.
 */
const checkedScreens = new Set<string>();

/** Throws if the current screen has accessibility violations. Checks each name only once, because the check is slow. */
export async function checkAccessibility(page: Page, name: string) {
  if (checkedScreens.has(name)) return;
  checkedScreens.add(name);
  // Repeats the check for up to five seconds, because texts that are still fading in have too little contrast. Only
  // violations that remain count.
  const end = Date.now() + 5000;
  let violations: string[];
  do {
    await page.waitForTimeout(250);
    violations = await findViolations(page);
  } while (violations.length && Date.now() < end);
  if (violations.length) throw new Error(`Not everybody can use "${name}":\n${violations.join('\n')}`);
}

/** Saves a screenshot in test-results/, with the size in the file name, and checks the screen's accessibility. */
export async function saveScreenshot(page: Page, name: string) {
  // Waits until the screen has faded in.
  await page.waitForTimeout(250);
  const size = page.viewportSize();
  await page.screenshot({ path: `test-results/${name}-${size?.width}x${size?.height}.png`, animations: 'disabled' });
  await checkAccessibility(page, name);
}
