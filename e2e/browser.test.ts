/**
 * Tests for the wallet's browser: its start page, URL field, lists and menus, and the warnings and cards that cover
 * web pages.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { english } from '../corvane-browser/src/base/english';
import { test as inNewWallet, saveScreenshot } from './harness';
import { ask, enter, onCard, openBrowser, outcome, reject, site, siteAt } from './pages';
import { openBalance, placeOf, press, restoreWallet, see, shown, shownText, typePin } from './steps';
import { test } from './wallet';

/**
 * Shows the URL as text while nobody edits it, so the tests read textContent. A click replaces it
 * with a field that has a test ID of its own.
 */
const urlField = (page: Page) => page.getByTestId('browser-header-url-input');
/**
 * Goes up one level: from a web page to the start page, and from the start page to the wallet.
 */
const goHome = (page: Page) => page.getByTestId('browser-footer-go-home-btn').click();
const startPage = (page: Page) => see(page, 'Explore the crypto world');

async function openList(page: Page, name: string) {
  await shownText(page, name).first().click();
  await page.getByTestId('browser-list-modal-back-btn').waitFor();
}
const closeList = (page: Page) => page.getByTestId('browser-list-modal-back-btn').click();

test('the start page opens sites and remembers them, and going back leads through their pages to the wallet', async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await openList(page, 'Exchanges');
  const vote = page.getByRole('button', { name: 'Orchard: 187' });
  // The button's name contains the number of votes, so the vote counts only if 187 turns into 188.
  await vote.click();
  await page.getByRole('button', { name: 'Orchard: 188' }).waitFor();
  await saveScreenshot(page, 'browser-votes');
  await page.getByTestId('browser-favorite-item-0').click();
  await site(page).getByText('Your pool').waitFor();

  // Searches for a part of a site's name. The suggested sites come from the CMS.
  await urlField(page).click();
  await page.getByTestId('browser-header-url-input-IsEditing').fill('lantern');
  // The suggestions appear as soon as the user stops typing.
  await page
    .getByTestId('browser-favorite-item-0')
    .filter({ hasText: /lantern/i })
    .click();
  await site(page).getByText('Latest blocks').waitFor();
  // The fourth link leads to the page /blocks of the same site, which gives the site two entries
  // in the browser's history.
  await site(page).getByText('Open', { exact: true }).nth(3).click();
  await expect.poll(() => urlField(page).textContent()).toContain('/blocks');
  // Bookmarks the page /blocks, not the site's first page. The list of favorites is checked for
  // this path below.
  await page.getByTestId('browser-header-bookmark-btn').click();
  await saveScreenshot(page, 'browser-page');
  // Opens the menu anew for each entry.
  const menu = async (entry: string) => {
    await page.getByTestId('browser-header-more-icon').click();
    await page.getByTestId(`browser-header-${entry}`).click();
  };
  await menu('copy-icon');
  await see(page, 'Link copied to clipboard!');
  // The copied link must be the full URL with its path, even if the URL field shows less.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(siteAt(sandbox, 'lanternscan', '/blocks'));
  await menu('awake-btn');
  await menu('clear-btn');
  await site(page).getByText('All is quiet.').waitFor();

  // The way back is /blocks, the first page of lanternscan, then tidepool, which the list of
  // exchanges opened. Each step waits for the URL, because a second step back during a page change
  // could be lost.
  await page.goBack();
  await expect.poll(() => urlField(page).textContent()).not.toContain('/blocks');
  await page.goBack();
  await expect.poll(() => urlField(page).textContent()).toContain('tidepool');
  await page.getByTestId('browser-footer-go-forward-btn').click();
  await expect.poll(() => urlField(page).textContent()).toContain('lanternscan');
  await page.goBack();
  await expect.poll(() => urlField(page).textContent()).toContain('tidepool');
  // The wallet's browser adds a page to its history only when the page has finished loading.
  const body = site(page).locator('body');
  await expect.poll(() => body.evaluate(() => document.readyState)).toBe('complete');
  await page.goBack();
  await startPage(page);
  await page.getByTestId('browser-recents-dapp-0-1').waitFor();
  await see(page, '1 Favorite');
  await saveScreenshot(page, 'browser-start');

  await openList(page, 'Favorites');
  await page.getByTestId('browser-favorite-item-0').filter({ hasText: '/blocks' }).waitFor();
  await closeList(page);
  await openList(page, 'History');
  // Tidepool was opened before lanternscan, but it is at the top because the user came back to it
  // last.
  await page
    .getByTestId('browser-history-item-0')
    .filter({ hasText: siteAt(sandbox, 'tidepool') })
    .waitFor();
  await saveScreenshot(page, 'browser-history');
  await press(page, 'Clear');
  await press(page, 'Yes');
  await see(page, "You don't have any history yet.");
  await closeList(page);

  // Going back from the start page closes the browser. The browser must not open again.
  await page.goBack();
  await see(page, 'Portfolio');
  // Gives the browser time to come back. Without the pause, the check would pass before a late
  // reopening could happen.
  await page.waitForTimeout(800);
  expect(await urlField(page).count()).toBe(0);
});

test("the browser warns of risky sites, never shows blocked ones, and reports pages that can't be loaded", async ({
  page,
  sandbox,
  errors,
}) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'lanternscan'));
  // The third link leads to a site that the wallet considers risky. The warning must also appear
  // when a web page opens the site, not only when the user types its URL.
  await site(page).getByText('Open', { exact: true }).nth(2).click();
  await see(page, 'High risk alert!');
  await saveScreenshot(page, 'browser-risk');
  await press(page, 'I understand and want to continue');
  // Accepting the first warning doesn't silence the second: a request from the site shows the risk
  // again on the confirmation card.
  await ask(page, 'spin');
  await see(page, 'This site has been identified as high risk');
  await onCard(page, 'reject').click();
  expect(await outcome(page, 'spin')).toContain('Failed');
  // One step back must lead to the page before the risky one, without stopping at the warning.
  await page.goBack();
  await site(page).getByText('Latest blocks').waitFor();

  await enter(page, siteAt(sandbox, 'pelora-support'));
  await see(page, 'Scam alert');
  // A risky site can be opened after a warning, but a blocked one offers no button to continue.
  expect(await page.getByTestId('browser-risk-continue-btn').count()).toBe(0);
  await press(page, 'Take me out');
  await startPage(page);

  // A single word without a dot is no host name that the browser would open.
  await enter(page, 'word');
  await see(page, 'Invalid URL');
  await enter(page, siteAt(sandbox, 'lanternscan'));
  await site(page).getByText('Latest blocks').waitFor();
  // The open page must disappear. Otherwise it would be shown as a page of shop.example.
  await enter(page, 'shop.example:8o80');
  await see(page, 'Invalid URL');
  expect(await urlField(page).textContent()).toContain('shop.example:8o80');
  await page.goBack();
  await site(page).getByText('Latest blocks').waitFor();
  expect(await urlField(page).textContent()).toContain('lanternscan');
  expect(await page.getByText('Invalid URL').count()).toBe(0);
  // The host includes the port but no scheme. The sandbox's site is reached by HTTP, which the
  // wallet tries only after the user agrees.
  const { host } = new URL(siteAt(sandbox, 'lanternscan'));
  await enter(page, host);
  await press(page, 'Try accessing as HTTP');
  await site(page).getByText('Latest blocks').waitFor();
  // Failed loads are expected in this test. Setting the length empties the shared array itself, so
  // its other users see it empty, too.
  errors.length = 0;
});

test('opening a help page leaves the open balance as it was', async ({ page, errors }) => {
  await openBalance(page, 'BTC');
  await see(page, 'BTC Main Account');
  await page.getByTestId('menu-settings-button').click();
  await page.getByTestId('settings-help-center-button').click();
  await goHome(page);
  // The browser covers the wallet until it has closed, so the menu can be used only after this.
  await page.getByTestId('browser-footer-go-home-btn').waitFor({ state: 'detached' });
  await page.getByTestId('menu-home-button').click();
  // The home button must return to the open balance, not to the portfolio.
  await see(page, 'BTC Main Account');
  errors.length = 0;
});

test('the user can leave a page that tries to prevent it', async ({ page, sandbox, errors }) => {
  await openBrowser(page);
  // All four pages are left with a single click on the button, which must work whatever the page
  // is doing. The loop then goes on with the same browser, so a page that still blocked it would
  // make the next round fail.
  for (const path of ['/silence', '/heavy', '/circle', '/redirects']) {
    await enter(page, siteAt(sandbox, 'mirage', path));
    // Gives the page some time to begin.
    await page.waitForTimeout(500);
    await goHome(page);
    await startPage(page);
  }
  await enter(page, siteAt(sandbox, 'mirage'));
  await ask(page, 'alerts');
  await goHome(page);
  await startPage(page);

  await enter(page, siteAt(sandbox, 'mirage'));
  await ask(page, 'nag');
  // Rejects several requests in a row. The button must still work after the page has asked again
  // and again.
  for (let count = 0; count < 4; count++) await reject(page);
  await goHome(page);
  await startPage(page);
  errors.length = 0;
});

test("a web page can't scroll the wallet's URL field out of sight", async ({ page, sandbox }) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  const last = site(page).locator('button').last();
  await last.waitFor();
  // The field's width is left out, because it changes for a moment after the user has typed the URL.
  async function readCorner() {
    const { x, y } = await placeOf(urlField(page));
    return { x, y };
  }
  const before = await readCorner();
  // Scrolling an element into view can also scroll the elements around the iframe. The three
  // positions pull in different directions, vertically and horizontally.
  for (const block of ['start', 'center', 'end'] as const) {
    await last.evaluate((button, place) => button.scrollIntoView({ block: place, inline: place }), block);
    expect(await readCorner(), block).toEqual(before);
  }
  // Two more ways to scroll: focusing an element and jumping to a fragment. The ID must be set
  // before the hash, or the jump would find no target.
  await last.evaluate((button) => {
    button.focus();
    button.id = 'last';
    location.hash = '#last';
  });
  expect(await readCorner()).toEqual(before);
  // The page runs in another process, so its scrolling could take effect later. The wallet can try at once whether any
  // element around the page can be scrolled, also while the confirmation card slides in from below the window.
  const scrolled = await page.locator('iframe').evaluate((iframe) => {
    const card = document.createElement('div');
    // Placed just below the window, the element gives its surroundings something to scroll to, as
    // the real card does. Without it, an element that can be scrolled could go unnoticed.
    card.style.cssText = 'position: absolute; top: 100%; width: 100%; height: 100%';
    document.body.append(card);
    const found: string[] = [];
    for (let element = iframe.parentElement; element; element = element.parentElement) {
      // Scrolls without animation, so the position can be read in the next line. An element that
      // can't scroll stays at 0.
      element.scrollTo({ top: 1000, left: 1000, behavior: 'instant' });
      // Keeps the start of the element's HTML, so a failed test shows which element moved.
      if (element.scrollTop || element.scrollLeft) found.push(element.outerHTML.slice(0, 200));
    }
    card.remove();
    return found;
  });
  expect(scrolled).toEqual([]);
});

// Uses a wallet of its own, because the theme and the window size are set when the wallet opens.
inNewWallet('the browser works in the light theme, in portrait and in landscape', async ({ openWallet, sandbox }) => {
  const page = await openWallet({ theme: 'light', width: 360, height: 640 });
  await restoreWallet(page);
  await openBrowser(page);
  await saveScreenshot(page, 'browser-start-light');
  await enter(page, siteAt(sandbox, 'tidepool'));
  await ask(page, 'tip');
  await onCard(page, 'confirm').waitFor();
  await saveScreenshot(page, 'browser-card-light');
  await page.setViewportSize({ width: 740, height: 360 });
  // In landscape, the footer disappears. That's why the test later leaves the page with a step
  // back instead of the home button.
  await page.getByTestId('browser-footer-go-home-btn').waitFor({ state: 'detached' });
  // The open card grows with the screen. In landscape, the site fills half of the card.
  expect((await placeOf(onCard(page, 'site'))).width).toBeGreaterThan(300);
  await saveScreenshot(page, 'browser-card-light');
  await onCard(page, 'reject').click();
  // The web page must learn of the refusal as an error with exactly this message.
  expect(await outcome(page, 'tip')).toBe('Failed: Cancel action');
  await saveScreenshot(page, 'browser-page-light');
  await page.goBack();
  await startPage(page);
  await saveScreenshot(page, 'browser-start-light');
});

inNewWallet("the confirmation card is in the wallet's language", async ({ openWallet, sandbox }) => {
  const page = await openWallet({ width: 360, height: 640 });
  await restoreWallet(page);
  await page.getByTestId('menu-settings-button').click();
  await page.getByTestId('settings-language-button').click();
  await press(page, 'Português');
  // Choosing a language reloads the wallet. The test starts to wait for the load event before it
  // clicks, because a fast reload could otherwise be missed. After the reload, the wallet is
  // locked and needs the PIN.
  await Promise.all([page.waitForEvent('load'), page.getByRole('alertdialog').getByRole('button').last().click()]);
  await typePin(page);
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'orchard', '/#plant'));
  await shown(page, 'select-account-0').click();
  await onCard(page, 'fee-fast').waitFor();
  const card = page.getByRole('dialog');
  // Collects the lines shown in all states of the card, in lower case so that capitals made by
  // styles don't matter. Its growing size also gives the screenshots different names, starting
  // with 0.
  const said = new Set<string>();
  const listen = async () => {
    await saveScreenshot(page, `browser-card-portuguese-${said.size}`);
    for (const text of (await card.innerText()).split('\n')) said.add(text.toLowerCase());
  };
  // The card is read three times: when it opens, with the choices for automatic signing, and with
  // the PIN prompt.
  await listen();
  await onCard(page, 'auto').click();
  await listen();
  // 300,000 milliseconds are the '5 minutos' expected at the end.
  await onCard(page, 'duration-300000').click();
  await onCard(page, 'confirm').click();
  await page.getByText('Digite seu PIN').waitFor();
  await listen();
  // The texts are nested in groups, so this descends until it reaches strings and returns them in
  // one flat list.
  const textsOf = (tree: object): string[] =>
    Object.values(tree).flatMap((value) => (typeof value === 'string' ? value.toLowerCase() : textsOf(value)));
  // An English text among the collected lines means a missing translation. Only 'site' may remain,
  // because the word is the same in Portuguese.
  expect(textsOf(english.sign).filter((text) => said.has(text))).toEqual(['site']);
  // Makes sure that the card was really read. If nothing had been collected, no English text would
  // be found either.
  expect([...said]).toEqual(expect.arrayContaining(['valor', 'recusar', 'assinar automaticamente', '5 minutos']));
});
