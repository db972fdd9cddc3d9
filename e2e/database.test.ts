/**
 * Tests for the wallet's database in the browser: after a crash, in a second tab, without permission to store anything,
 * and with damaged files.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { expect, inject, onTestFinished } from 'vitest';
import { saveScreenshot, test } from './harness';

/**
 * Returns the contents of all database files. If `replace` is given, first replaces all stored files with those in
 * `replace`.
 */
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

/** Resolves when the wallet has started. Until then the page is empty. */
const started = (page: Page) => page.locator('#root *').first().waitFor();

test('stored data survives a crash of the tab', async ({ openWallet }) => {
  const killed = await openWallet();
  await killed.goto('/referral?code=FIRST');
  await started(killed);
  const devTools = await killed.context().newCDPSession(killed);
  // A crashed page doesn't reply to the command that crashed it.
  void devTools.send('Page.crash').catch(() => {});
  await killed.waitForEvent('crash');

  const page = await openWallet();
  // The wallet keeps the first referral code. The second one would only be stored if the first were lost.
  await page.goto('/referral?code=SECOND');
  await started(page);
  const texts = (await storedTexts(page)).join();
  expect(texts).toContain('FIRST');
  expect(texts).not.toContain('SECOND');
});

test('a second tab says that the wallet is open elsewhere, and opens automatically when the first is closed', async ({
  openWallet,
}) => {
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

test("if the browser doesn't let the wallet store anything, the wallet says so", async ({ openWallet }) => {
  const folder = mkdtempSync(join(tmpdir(), 'pelora-browser-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const cookiesBlocked = { profile: { default_content_setting_values: { cookies: 2 } } };
  mkdirSync(join(folder, 'Default'));
  writeFileSync(join(folder, 'Default/Preferences'), JSON.stringify(cookiesBlocked));
  const { origin } = new URL((await openWallet()).url());
  const context = await chromium.launchPersistentContext(folder, { executablePath: inject('chromium') });
  onTestFinished(() => context.close());
  const page = await context.newPage();
  await page.goto(origin);
  await page.getByText('This browser does not let the wallet store anything.').waitFor();
});

test.for<{ state: string; texts: Record<string, string> }>([
  { state: 'damaged', texts: { 'Realm.contacts': 'not records', 'Realm.accounts2': '109' } },
  { state: 'cut off', texts: { 'Realm.accounts2': '#1.1\n109\n\nAccount2 id\n[1]\n["1-T"]' } },
  { state: 'lost', texts: {} },
])('a database file that is $state is reported and left unchanged', async ({ texts }, { openWallet }) => {
  const page = await openWallet();
  await started(page);
  await storedTexts(page, texts);
  await page.reload();
  await page.getByText(/^The wallet's file Realm\.\w+ cannot be read/).waitFor();
  expect((await storedTexts(page)).sort()).toEqual(Object.values(texts).sort());
});

test('the wallet opens after a reload that came before anything was stored', async ({ browser, sandbox }) => {
  const page = await browser.newPage({ baseURL: sandbox.url });
  onTestFinished(() => page.close());
  // Reloads the page when the wallet has just created its database and hasn't stored anything yet.
  await page.goto('/', { waitUntil: 'commit' });
  await page.waitForFunction(async () => (await indexedDB.databases()).length > 0);
  await page.reload();
  await page.getByText('Privacy Policy').waitFor();
});
