/** The wallet's records in the browser, beyond the page that wrote them. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './harness';

/** The database files' texts; `replace` puts others in their place. */
const storedTexts = (page: Page, replace?: Record<string, string>) =>
  page.evaluate(
    (texts) =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('pelora-records');
        opening.onerror = reject;
        opening.onsuccess = () => {
          const store = opening.result.transaction('texts', 'readwrite').objectStore('texts');
          if (texts) store.clear();
          for (const [path, text] of Object.entries(texts ?? {})) store.put(text, [path, 1]);
          const reading = store.getAll();
          reading.onsuccess = () => resolve(reading.result);
        };
      }),
    replace,
  );

/** The wallet shows nothing before it has started. */
const started = (page: Page) => page.locator('#root *').first().waitFor();

test('what was stored is there after the tab was killed', async ({ openWallet }) => {
  const killed = await openWallet();
  await killed.goto('/referral?code=FIRST');
  await started(killed);
  const devTools = await killed.context().newCDPSession(killed);
  // A killed page never answers.
  devTools.send('Page.crash').catch(() => {});
  await killed.waitForEvent('crash');

  const page = await openWallet();
  // An invitation never replaces an earlier one, if the wallet still knows of it.
  await page.goto('/referral?code=SECOND');
  await started(page);
  const texts = (await storedTexts(page)).join();
  expect([texts.includes('FIRST'), texts.includes('SECOND')]).toEqual([true, false]);
});

test('a second tab waits until the first is closed', async ({ openWallet }) => {
  const first = await openWallet();
  await started(first);
  const second = await openWallet();
  const message = second.getByText('The wallet is open in another tab.');
  await message.waitFor();
  await first.close();
  await second.getByText('Try again').click();
  await message.waitFor({ state: 'detached' });
  await started(second);
  expect(await message.count()).toBe(0);
});

test.for([
  ['damaged', { 'Realm.contacts': 'not records', 'Realm.accounts2': '109' }],
  ['lost', {}],
] as const)('a file that is %s is reported and left as it is', async ([, texts], { openWallet }) => {
  const page = await openWallet();
  await started(page);
  await storedTexts(page, texts);
  await page.reload();
  await page.getByText(/^The wallet's file Realm\.\w+ cannot be read/).waitFor();
  expect((await storedTexts(page)).sort()).toEqual(Object.values(texts).sort());
});

test('a page that was left before it stored anything has lost nothing', async ({ browser, sandbox }) => {
  const page = await browser.newPage({ baseURL: sandbox.url });
  // The files are opened, and the part of the wallet that writes them never comes.
  await page.route('**/App-*.js', (route) => route.abort());
  await page.goto('/');
  await page.getByText('Try again').waitFor();
  await page.unrouteAll();
  await page.reload();
  await page.getByText('Privacy Policy').waitFor();
  await page.close();
});
