/** Tests for the home screen: the total, sorting, hiding amounts, searching, and choosing an account. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { saveScreenshot, test } from './harness';
import { openBalance, placeOf, press, pressBack, restoreWallet, typePin } from './steps';

const total = (page: Page) => page.getByTestId('home-amount-value').innerText();
/**
 * Drops every character except digits and dots, so "1,500.00" becomes 1500. Text without digits,
 * or none at all, gives 0, because Number('') is 0.
 */
const amountOf = (text = '') => Number(text.replace(/[^\d.]/g, ''));

/** Returns the id, name and value of each rendered row. */
async function readRows(page: Page) {
  // Two kinds of row carry different test id prefixes, and both have to be counted to reach the 20
  // entries that the portfolio test expects. Nothing here waits, so callers first wait for the
  // list or poll.
  const rows = page.locator('[data-testid^=home-familyItem], [data-testid^=home-tokenItem]');
  // The ids and the texts come from two separate calls and are paired by position, so the list
  // must not change in between.
  const ids = await rows.evaluateAll((all) => all.map(({ dataset }) => dataset.testid));
  // The name is the first line of a row's text. A row without "≈ … USD", for example while amounts
  // are hidden, gets the value 0 instead of failing.
  return (await rows.allInnerTexts()).map((text, index) => ({
    id: ids[index],
    name: text.split('\n')[0],
    value: amountOf(/≈ (.*) USD/.exec(text)?.[1]),
  }));
}

async function sortBy(page: Page, order: string) {
  await page.getByTestId('home-sort-button').click();
  await press(page, order);
}

test('a wallet restored without a network shows unknown balances instead of empty ones, and loads them later', async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet({ width: 360, height: 640 });
  // The faults must be in place before the restore. Otherwise the wallet could receive balances
  // first, and there would be nothing unknown to show.
  for (const route of ['/wallet', '/node', '/icons']) sandbox.steer(route, new Reply(503));
  await restoreWallet(page);
  await page.getByText('Balances could not be updated').waitFor();
  await page.getByTestId('home-familyItem-0').click();
  await page.getByTestId('balance-send-button').click();
  // An unknown balance appears as "-.--". A zero here would tell users that their money is gone.
  await page.getByTestId('select-token-dropdown-button').getByText('-.--').waitFor();
  await pressBack(page);
  const notice = page.getByText('Could not update. Please check your connection.');
  const { y, height } = await placeOf(notice);
  const tabs = await placeOf(page.getByTestId('menu-home-button'));
  // Compares the lower edge of the notice with the upper edge of the tab bar: a notice at y 500
  // with height 40 ends at 540 and must lie above the tabs. The small window of 360 × 640 makes
  // this the hard case.
  expect(y + height, 'visible without scrolling').toBeLessThan(tabs.y);
  // From here on the routes answer again. The test presses nothing afterwards, so the open screen
  // has to load its transactions by itself.
  sandbox.release();
  await page.getByTestId('balance-transaction-list-item-0').waitFor();
  await pressBack(page);
  await page.getByText('11 accounts / 20 cryptos').waitFor();
  // The icons were refused as well, so an image from that route shows that the wallet asked for
  // them again.
  await page.getByTestId('home-familyItem-0').locator('img[src*="/icons/"]').waitFor();
  // splice(0) returns the collected errors and also empties the list. The 503 errors were provoked
  // by this test, and any other error fails it.
  expect(errors.splice(0).filter((error) => !error.startsWith('503'))).toEqual([]);
});

test('the portfolio shows the right total, and its order and hidden amounts survive a restart', async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  const names = async () => (await readRows(page)).map(({ name }) => name);
  await page.getByText('11 accounts / 20 cryptos').waitFor();
  expect((await names()).slice(0, 3)).toEqual(['BTC', 'DGB', 'TRX']);
  const sum = amountOf(await total(page));
  await saveScreenshot(page, 'home');
  // The list renders only the rows near the visible part. The others are read after scrolling.
  const values = new Map((await readRows(page)).map(({ id, value }) => [id, value]));
  // The wheel acts on whatever is under the pointer, so the pointer is first placed on the list.
  await page.getByTestId('home-familyItem-0').hover();
  await page.mouse.wheel(0, 3000);
  await page.getByText('BNB Smart Chain tokens').waitFor();
  // Rows that were rendered both before and after scrolling have the same id, so the map counts
  // them once. Adding up two plain lists would count them twice.
  for (const { id, value } of await readRows(page)) values.set(id, value);
  expect(values.size).toBe(20);
  // Each row's value is cut to whole cents, so the sum may differ a little from the total.
  expect(Math.abs([...values.values()].reduce((before, value) => before + value) - sum)).toBeLessThan(0.2);

  await sortBy(page, 'Amount');
  const sorted = (await readRows(page)).map(({ value }) => value);
  // Sorts a copy, because sort() changes its array in place and the comparison would then hold for
  // every order.
  expect(sorted).toEqual([...sorted].sort((one, other) => other - one));
  await sortBy(page, 'Name');
  await expect.poll(async () => (await names()).slice(0, 3)).toEqual(['AVA', 'BCH', 'BNB']);
  // Read while amounts are still visible, since the element with the total is absent once they are
  // hidden. The same text must come back after the restart.
  const before = await total(page);
  await press(page, 'Hide amounts');
  await saveScreenshot(page, 'home-hidden');

  // Without the back end, the wallet shows the balances it has stored.
  sandbox.steer('/wallet', new Reply(503));
  await page.reload();
  await typePin(page);
  await expect.poll(async () => (await names()).slice(0, 3)).toEqual(['AVA', 'BCH', 'BNB']);
  // Hidden means that the total isn't on the page at all. For the rows it's enough that no "≈"
  // amount is visible.
  expect(await page.getByTestId('home-amount-value').count()).toBe(0);
  expect(await page.getByText('≈').filter({ visible: true }).count()).toBe(0);
  await press(page, 'Show amounts');
  expect(await total(page)).toBe(before);
  // The press must send a request immediately. The timeout is shorter than the pause before the next automatic refresh.
  const asked = () => sandbox.requests('POST /wallet/portfolio').length;
  // Requests add up over the whole test, so only a count above this one proves that the press sent
  // something.
  const askedBefore = asked();
  await press(page, 'Balances could not be updated. Try again');
  await expect.poll(asked, { timeout: 3000 }).toBeGreaterThan(askedBefore);
  const rowTop = async () => (await page.getByTestId('home-familyItem-0').boundingBox())?.y;
  const topWithNotice = await rowTop();
  sandbox.release();
  // The position may only be measured again once the notice is gone. Before that, both
  // measurements would include it and the comparison would prove nothing.
  await page.getByText('Balances could not be updated').waitFor({ state: 'detached' });
  expect(await rowTop(), 'the notice moves no rows, so that a tap never opens the neighbouring coin').toBe(
    topWithNotice,
  );
  expect(errors.splice(0).filter((error) => !error.startsWith('503'))).toEqual([]);
});

test('coins are found by name, and an account of another coin can be chosen', async ({ openWallet }) => {
  const page = await openWallet();
  await restoreWallet(page);
  await page.getByPlaceholder('Search coin or token').click();
  await page.keyboard.type('bitcoin');
  // None of these symbols contains "bitcoin", so the search must also look at names that aren't
  // the first line of a row.
  await expect.poll(async () => (await readRows(page)).map(({ name }) => name)).toEqual(['BCH', 'BTC', 'ZBTC']);
  // Typing continues in the same field, so the query is now "bitcoin (". Used as a regular
  // expression, the open bracket would be a syntax error. The search has to answer with an empty
  // result instead.
  await page.keyboard.type(' (');
  await page.getByText('No tokens found').waitFor();
  await page.goBack();
  await page.getByText('Total balance').waitFor();

  await openBalance(page, 'BTC');
  await page.getByTestId('balance-family-select').click();
  await page.getByText('BTC Main Account').last().waitFor();
  await press(page, 'All tokens');
  await page.getByRole('tab', { name: 'ETH' }).click();
  await saveScreenshot(page, 'all-tokens');
  await page.getByRole('radio', { name: 'USDT' }).last().click();
  await page.getByText('1,500.00').last().waitFor();
  await saveScreenshot(page, 'select-account');
  await page.getByText('ETH Main Account').last().click();
  await page.getByTestId('balance-family-select').getByText('USDT').waitFor();
  // Polls, because the balance may follow a moment after the name of the chosen token.
  await expect.poll(() => page.getByTestId('balance-total-value').innerText()).toBe('1,500.00');
});

/**
 * Begins to watch the animations on the page. Returns a handle to a function, which returns how many different
 * positions and opacities the most animated element has had since then.
 */
const watchMotion = (page: Page) =>
  page.evaluateHandle(() => {
    // Holds the distinct looks of each element. A look that returns, as in a loop between two
    // positions, counts only once.
    const seen = new Map<Element, Set<string>>();
    const changes = new MutationObserver((records) => {
      // The style is read when the records are delivered, not when it changed, so several changes
      // in one batch count as one look.
      for (const { target } of records as { target: HTMLElement }[] & MutationRecord[]) {
        const looks = seen.get(target) ?? new Set();
        seen.set(target, looks.add(`${target.style.transform} ${target.style.opacity}`));
      }
    });
    changes.observe(document.body, { attributes: true, attributeFilter: ['style'], subtree: true });
    // The 0 covers a page where nothing changed, because Math.max() without arguments is
    // -Infinity. An element seen with opacity 1, 0.5 and 0 gives 3. The look before its first
    // change isn't recorded.
    return () => Math.max(0, ...[...seen.values()].map(({ size }) => size));
  });

test("scrolling hides the tip, elements that aren't visible aren't animated, and users who prefer reduced motion see no animations", async ({
  openWallet,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  const tip = page.getByText('Add more accounts here');
  await tip.waitFor();
  await page.getByTestId('home-familyItem-0').hover();
  await page.mouse.wheel(0, 60);
  await tip.waitFor({ state: 'hidden' });

  // Each call starts with a new observer, so motion from an earlier period doesn't count.
  const moveWithin = async (milliseconds: number) => {
    const motion = await watchMotion(page);
    await page.waitForTimeout(milliseconds);
    return motion.evaluate((count) => count());
  };
  // Waits up to a minute for one second in which no element takes on more than one look.
  // Animations that run while the wallet loads may end first, but an endless one fails the test.
  await expect.poll(() => moveWithin(1000), { timeout: 60_000 }).toBeLessThan(2);

  await page.emulateMedia({ reducedMotion: 'reduce' });
  const reduced = await watchMotion(page);
  await page.getByTestId('menu-settings-button').click();
  await page.getByTestId('settings-activate-debug-button').getByRole('switch').click();
  await page.getByRole('switch', { name: 'Debug mode', checked: true }).waitFor();
  // Up to two looks are allowed, such as a switch that jumps from one state to the other. An
  // animation would pass through more positions in between.
  expect(await reduced.evaluate((count) => count())).toBeLessThan(3);
});
