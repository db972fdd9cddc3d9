/**
 * Tests that visible balances are refreshed automatically: after a night in the background, when a payment arrives, and
 * when the network is back.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { Reply } from '../sandbox/types';
import { SMALL_DARK, saveScreenshot, test } from './harness';
import { enterAmount, openBalance, openSend, pressBack, restoreWallet, shown, shownText, typePin } from './steps';

const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const MINUTE = 60_000;

/** Moves the wallet to the background ("hidden") or to the foreground ("visible"). */
const setVisibility = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((visibilityState) => {
    // An own property on `document` hides the browser's getter. It has to be configurable, because
    // the next call defines it again, and redefining a fixed property with another value throws.
    // The property fires no event by itself, so the event is dispatched after it, when listeners
    // can already read the new state.
    Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

test('the home screen and an open balance are refreshed automatically, but not while the wallet is locked', async ({
  openWallet,
  sandbox,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  // The clock is installed before the reload, so that the wallet's scripts start with the timers
  // that `fastForward` controls.
  await page.clock.install();
  await page.reload();
  await typePin(page);
  const { fund } = sandbox.chains;
  // Pays 1 BTC, which is 100,000,000 of its smallest units. The expected amounts follow from that:
  // 0.25 at first, then 1.25, 2.25 and 3.25, and 3.75 after the last payment of half a coin.
  const pay = () => fund('BTC', BITCOIN, 100_000_000n);
  const home = page.getByTestId('home-familyItem-0');
  const total = page.getByTestId('balance-total-value').first();
  const latest = page.getByTestId('balance-transaction-list-item-0');
  const countRefreshes = () =>
    sandbox.requests('POST /wallet/portfolio').length + sandbox.requests('GET /node/btc').length;

  // The payment arrives while the page is hidden, so the new amount can only come from a refresh
  // after the PIN. The requests are counted once the page is hidden, and compared just before the
  // PIN is entered.
  async function spendANight() {
    await setVisibility(page, 'hidden');
    const before = countRefreshes();
    pay();
    await page.clock.fastForward(8 * 60 * MINUTE);
    await setVisibility(page, 'visible');
    await page.getByText('Enter your PIN').waitFor();
    // Two minutes at the PIN screen are longer than the one minute in which an unlocked wallet is
    // expected to refresh. So a timer that ignored the lock would show up in the count.
    await page.clock.fastForward(2 * MINUTE);
    expect(countRefreshes(), 'no refresh while the wallet is locked or hidden').toBe(before);
    await typePin(page);
  }

  await home.getByText('0.25').waitFor();
  await spendANight();
  await home.getByText('1.25').waitFor();
  pay();
  await page.clock.fastForward(MINUTE);
  await home.getByText('2.25').waitFor();

  await home.click();
  await expect.poll(() => total.innerText()).toBe('2.25');
  await spendANight();
  await expect.poll(() => total.innerText()).toBe('3.25');
  fund('BTC', BITCOIN, 50_000_000n);
  await page.clock.fastForward(MINUTE);
  // Checks that the list of transactions is refreshed as well, not only the total.
  await latest.getByText('0.5').waitFor();
  await expect.poll(() => total.innerText()).toBe('3.75');
});

test('requests that failed at the start are repeated when the network is back, and a failed manual refresh is reported', async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet();
  await restoreWallet(page);
  for (const route of ['/cms', '/simplex', '/wallet', '/zel-staking']) sandbox.steer(route, new Reply(503));
  await page.reload();
  await typePin(page);
  await page.getByText('Balances could not be updated').waitFor();
  await page.getByText('Stake your coins and earn every day').waitFor();
  // Nothing is tapped or reloaded between this line and the disappearance of the message, so the
  // wallet has to repeat the requests by itself.
  sandbox.release();
  await page.getByText('Balances could not be updated').waitFor({ state: 'detached' });
  await openBalance(page, 'TRX');
  await page.getByTestId('balance-staking-button').waitFor();
  await page.getByTestId('balance-buy-button').waitFor();

  sandbox.steer('/node/tron', new Reply(503));
  await shown(page, 'sync-button').first().click();
  const message = page.getByText('Could not update. Please check your connection.');
  await message.waitFor();

  sandbox.release();
  await page.getByRole('tab', { name: 'Tokens' }).click();
  await page
    .getByTestId(/^home-tokenItem-/)
    .filter({ visible: true })
    .first()
    .waitFor();
  // The old message must be gone before the next failure is provoked. Otherwise the count below
  // could be 1 because of the first failure.
  await message.waitFor({ state: 'detached' });
  sandbox.steer('/node/tron', new Reply(503));
  // Wheel events go to whatever is under the pointer, so the pointer is placed over the list
  // first.
  await page.mouse.move(200, 300);
  // The first turns of the mouse wheel may only scroll the list to its top. Once the list is at the top, the next turn
  // refreshes the balances.
  const turnWheel = () => page.mouse.wheel(0, -1000).then(() => message.count());
  // Each poll turns the wheel once more and then counts the messages, with a second between the
  // turns.
  await expect.poll(turnWheel, { interval: 1000 }).toBe(1);
  expect(await page.getByText('Cannot fetch tokens').count(), 'the failure is reported only once').toBe(0);
  // Closes the page before the errors are checked. Otherwise the wallet would repeat the failed requests, and new
  // errors could arrive after the check.
  await page.close();
  // `splice(0)` returns the collected errors and empties the shared array. The 503 replies were
  // provoked here, while any other error fails the test.
  expect(errors.splice(0).filter((error) => !error.startsWith('503'))).toEqual([]);
});

test("a balance that was never read isn't called too low, and can be used as soon as it has been read", async ({
  openWallet,
  sandbox,
  errors,
}) => {
  const page = await openWallet(SMALL_DARK);
  // The balance of TRX can't be read. Those of TRON's tokens can.
  sandbox.steer('GET /node/tron/api/v2/address', ({ query }) => (query.has('contract') ? undefined : new Reply(503)));
  await restoreWallet(page);
  const message = shownText(page, 'Could not update. Please check your connection.');

  await openBalance(page, 'TRX');
  await shown(page, 'balance-freeze-button').click();
  await message.waitFor();
  await saveScreenshot(page, 'freeze-unread');
  await pressBack(page);
  await openSend(page);
  await page.keyboard.type('1');
  await message.waitFor();
  await saveScreenshot(page, 'send-unread');
  // Goes back twice, from the transfer and from the balance, because `openBalance` must start on
  // the home screen.
  await pressBack(page);
  await pressBack(page);

  // ZEL's own balance was read, so the amount is accepted. What is still unknown is the TRX that
  // pays the network fee.
  await openBalance(page, 'ZEL');
  await enterAmount(page, '1');
  await shown(page, 'send-to-text-input').fill(FRIEND);
  await message.waitFor();
  await saveScreenshot(page, 'send-fee-unread');
  sandbox.release();
  await message.waitFor({ state: 'detached' });
  // The amount and the receiver aren't entered again: the open transfer must become usable by
  // itself.
  await expect.poll(() => shown(page, 'send-next-button').isEnabled()).toBe(true);
  errors.length = 0;
});
