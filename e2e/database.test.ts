/** The wallet's records in the browser, beyond the page that wrote them. */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { expect, inject } from 'vitest';
import { saveScreenshot, test } from './harness';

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

test('a second tab says at once why it waits, and opens by itself when the first is closed', async ({ openWallet }) => {
  const first = await openWallet();
  await started(first);
  const second = await openWallet();
  const message = second.getByText('The wallet is open in another tab.');
  await message.waitFor({ timeout: 4_000 });
  await saveScreenshot(second, 'open-elsewhere');
  await first.close();
  await second.getByText('Privacy Policy').waitFor();
  expect(await message.count()).toBe(0);
});

test('a browser that lets a page store nothing is named as the reason', async ({ openWallet }) => {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-browser-'));
  const cookiesBlocked = { profile: { default_content_setting_values: { cookies: 2 } } };
  mkdirSync(join(folder, 'Default'));
  writeFileSync(join(folder, 'Default/Preferences'), JSON.stringify(cookiesBlocked));
  const { origin } = new URL((await openWallet()).url());
  const context = await chromium.launchPersistentContext(folder, { executablePath: inject('chromium') });
  try {
    const page = await context.newPage();
    await page.goto(origin);
    await page.getByText('This browser does not let the wallet store anything.').waitFor();
  } finally {
    await context.close();
    rmSync(folder, { recursive: true });
  }
});

test.for([
  ['damaged', { 'Realm.contacts': 'not records', 'Realm.accounts2': '109' }],
  ['cut off', { 'Realm.accounts2': '#1.1\n109\n\nAccount2 id\n[1]\n["1-T"]' }],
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
  // The files have just been opened.
  await page.goto('/', { waitUntil: 'commit' });
  await page.waitForFunction(async () => (await indexedDB.databases()).length > 0);
  await page.reload();
  await page.getByText('Privacy Policy').waitFor();
  await page.close();
});
