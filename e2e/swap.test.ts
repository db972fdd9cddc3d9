/** Tests for swaps: the wallet pays the exchange, only once, and receives another coin from it. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Sandbox } from '../sandbox';
import { Reply } from '../sandbox/types';
import { RUX_ADDRESS, ZEL_ADDRESS } from '../src/config/tokens';
import { checkAccessibility } from './harness';
import { confirmWithPin, placeOf, shown } from './steps';
import { test } from './wallet';

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const EXCHANGE = 'POST /graphql/swap';

/** The topmost visible element with this test id. The screens of a swap have some ids in common. */
const top = (page: Page, testID: string) => shown(page, testID).last();
/**
 * Several screens of a swap have a button with this id. The locator is evaluated at each use, so
 * it means the button of whichever screen is on top at that moment.
 */
const button = (page: Page) => top(page, 'swap-convert-button');

async function choose(page: Page, side: 'youpay' | 'youget', ticker: string) {
  await top(page, `swap-input-${side}-dropdown`).click();
  await checkAccessibility(page, 'swap-tokens');
  await top(page, 'inputSearch').getByRole('textbox').fill(ticker);
  await page.getByTestId(`swap-token-list-item-${ticker}`).first().click();
  // The choice must have reached the swap screen before the next list is opened or an amount is
  // typed.
  await top(page, `swap-selected-token-${ticker}`).waitFor();
}

async function enter(page: Page, base: string, quote: string, amount: string) {
  await page.getByTestId('menu-swap-button').click();
  await choose(page, 'youpay', base);
  await choose(page, 'youget', quote);
  // The minimum appears once the limits of the chosen pair are known. The amount is typed after
  // that, to the page and not into a field. The function leaves the main button unpressed, so that
  // tests can check its state.
  await page.getByTestId('swap-alert').getByText('Minimum').waitFor();
  await page.keyboard.type(amount);
  await checkAccessibility(page, 'swap');
}

/** Opens the confirmation screen and chooses the user's own account on the other chain as the receiver. */
async function review(page: Page) {
  await button(page).click();
  await checkAccessibility(page, 'swap-review');
  await top(page, 'address-button').click();
  await page.getByTestId('select-account-0').click();
}

async function confirm(page: Page) {
  // A double tap must open only one PIN pad, since `confirmWithPin` fails if it finds two.
  await button(page).dblclick();
  await confirmWithPin(page);
}

/**
 * Converts to whole coins: 1 TRX has 1e6 of the smallest units and 1 BTC has 1e8. The results are
 * floating-point numbers, so differences are compared with a tolerance.
 */
const held = ({ chains }: Sandbox) => ({
  trx: Number(chains.balance('TRX', TRON)) / 1e6,
  btc: Number(chains.balance('BTC', BITCOIN)) / 1e8,
});

/**
 * Other operations use the same route, so only requests whose body contains `runSwap` count as
 * swaps.
 */
const countSwaps = (sandbox: Sandbox) =>
  sandbox.requests(EXCHANGE).filter(({ body }) => JSON.stringify(body).includes('runSwap')).length;

test('TRX is swapped for BTC, and BTC for TRX', async ({ page, sandbox }) => {
  const before = held(sandbox);
  await enter(page, 'TRX', 'BTC', '1000');
  await page.getByRole('radio', { name: 'You Pay 1,000', exact: true }).waitFor();
  await review(page);
  // Removes the sign, spaces and thousands separators, so "≈ 1,234.5" becomes 1234.5. It is read
  // before confirming, while the review is still on the screen.
  const promised = Number((await top(page, 'swap-you-get').innerText()).replace(/[≈ ,]/g, ''));
  await confirm(page);
  await page.getByText('Your order was placed!').waitFor();
  // Besides the deposit, the chain burns a few TRX for the second transfer, which pays the exchange's fee.
  expect(before.trx - held(sandbox).trx).toBeCloseTo(1000, -1);
  sandbox.chains.mine();
  await expect.poll(() => held(sandbox).btc).toBeGreaterThan(before.btc);
  // Compares the ratio of received to promised BTC with 1. One digit of precision allows a
  // difference of 0.05, so about 5 percent.
  expect((held(sandbox).btc - before.btc) / promised).toBeCloseTo(1, 1);
  // A double tap closes the result. Its second tap must not press anything on the screen below.
  const { x, y } = await placeOf(button(page));
  // Clicks at a fixed position instead of on the element, so the second tap lands on the same spot
  // even if another screen has appeared there.
  await page.mouse.dblclick(x + 20, y + 20, { delay: 40 });
  await top(page, 'balance-transaction-list-item-0').getByText(/swap/i).first().waitFor();

  // The first swap changed both balances, so the second one needs its own starting point.
  const between = held(sandbox);
  await enter(page, 'BTC', 'TRX', '0.01');
  await review(page);
  await top(page, 'swap-fee').getByText(/ BTC$/).waitFor();
  // Pays the exchange's fee in ZEL from an account on TRON.
  const zel = sandbox.chains.balance('TRX', TRON, ZEL_ADDRESS);
  await top(page, 'swap-pay-with-zel').click();
  await top(page, 'select-account-0').click();
  await top(page, 'swap-fee').getByText(/ ZEL$/).waitFor();
  await confirm(page);
  await page.getByText('Your order was placed!').waitFor();
  sandbox.chains.mine();
  await expect.poll(() => held(sandbox).trx).toBeGreaterThan(between.trx);
  // Three digits allow a difference of 0.0005 BTC, which leaves room for the network fee.
  expect(between.btc - held(sandbox).btc).toBeCloseTo(0.01, 3);
  expect(sandbox.chains.balance('TRX', TRON, ZEL_ADDRESS)).toBeLessThan(zel);
  await button(page).click();
});

test('RUX is swapped for ZEL by a contract, within the same account', async ({ page, sandbox }) => {
  const balances = () => ({
    rux: sandbox.chains.balance('TRX', TRON, RUX_ADDRESS),
    zel: sandbox.chains.balance('TRX', TRON, ZEL_ADDRESS),
  });
  // Adds 20,000 RUX, counted in millionths, so that 15,000 can be swapped.
  sandbox.chains.fund('TRX', TRON, 20_000_000_000n, RUX_ADDRESS);
  const before = balances();
  await enter(page, 'RUX', 'ZEL', '15000');
  // `review` would choose a receiver on another chain. Here the coins stay in the same account, so
  // the button alone leads to the confirmation.
  await button(page).click();
  await confirm(page);
  await page.getByText('Below is your transaction hash:').waitFor();
  sandbox.chains.mine();
  const after = balances();
  // The comparison is exact, because no fee is taken in RUX.
  expect(before.rux - after.rux).toBe(15_000_000_000n);
  expect(after.zel).toBeGreaterThan(before.zel);
  await button(page).click();
});

test("an amount beyond the limits can't be swapped", async ({ page }) => {
  await enter(page, 'TRX', 'BTC', '1');
  await page.getByTestId('swap-alert').getByText('Minimum value is').waitFor();
  expect(await button(page).isDisabled()).toBe(true);
  // The digits are appended to the 1 that is already there, which makes 100,000 TRX: first too
  // little, now more than the account holds.
  await page.keyboard.type('00000');
  await page.getByTestId('swap-alert').getByText('Your balance is not enough').waitFor();
  expect(await button(page).isDisabled()).toBe(true);
  await page.getByTestId('50-percentage-button').click();
  expect(await button(page).isEnabled()).toBe(true);
});

test('if a fee in ZEL leaves too few TRX, the wallet says so before it asks for the PIN', async ({ page }) => {
  await enter(page, 'TRX', 'BTC', '1');
  // Replaces the 1 with the whole balance, so no TRX remain for the costs on the chain.
  await page.getByTestId('100-percentage-button').click();
  await review(page);
  const problem = top(page, 'swap-confirmation-info').getByText(/^You need [\d.]+ more TRX/);
  await problem.waitFor();
  await checkAccessibility(page, 'swap-missing');
  expect(await button(page).isDisabled()).toBe(true);
  // The fee is set to ZEL at first. The first press switches that off and the problem disappears,
  // and the second press brings both back. The message must follow the choice without leaving the
  // screen.
  await top(page, 'swap-pay-with-zel').click();
  await problem.waitFor({ state: 'detached' });
  await top(page, 'swap-pay-with-zel').click();
  await problem.waitFor();
});

test("a swap isn't signed if the price has fallen since it was shown", async ({ page, sandbox }) => {
  await enter(page, 'TRX', 'BTC', '500');
  await review(page);
  const before = held(sandbox);
  const swaps = countSwaps(sandbox);
  const [price] = (await (
    await fetch(`${sandbox.url}/swap-prices`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ baseTokenId: 'TRX', quoteTokenId: 'BTC' }),
    })
  ).json()) as { priceWithSpread: number }[];
  const pairs = await (await fetch(`${sandbox.url}/swap-prices`, { method: 'POST' })).json();
  // Lowers the price by a tenth: a price of 2 would become 1.8. The reply is replaced only after
  // the review was opened, so the screen still shows the old price when the swap is confirmed.
  const fallen = { ...price, priceWithSpread: (price?.priceWithSpread ?? 0) * 0.9 };
  // The wallet requests both the list of pairs and the current price from this route. So the reply contains all pairs,
  // and first the pair with the lower price.
  sandbox.steer('POST /swap-prices', new Reply(200, [fallen, ...pairs]));
  await confirm(page);
  await top(page, 'swap-problem').getByText('The rate has changed').waitFor();
  expect(countSwaps(sandbox)).toBe(swaps);
  // Both balances must be exactly equal, so not even a fee was paid.
  expect(held(sandbox)).toEqual(before);
});

test('a swap that fails before the deposit costs nothing, and one whose reply was lost is repeated and paid once', async ({
  page,
  sandbox,
  errors,
}) => {
  await enter(page, 'TRX', 'BTC', '500');
  await review(page);
  const before = held(sandbox);
  // The price is requested again after the PIN, before anything is paid. Its failure therefore
  // ends the swap while the balances are still untouched.
  sandbox.steer('POST /swap-prices', new Reply(503));
  await confirm(page);
  await top(page, 'swap-problem').getByText('Error while performing swap').waitFor();
  expect(held(sandbox)).toEqual(before);
  sandbox.release();

  await expect.poll(() => button(page).isEnabled(), { timeout: 20_000 }).toBe(true);
  // This time the request for the swap itself loses its reply, so the wallet can't know whether
  // the exchange accepted it. That is why the message is different and offers to retry.
  sandbox.steer(EXCHANGE, 'cut');
  await confirm(page);
  await top(page, 'swap-problem').getByText('your swap may still go through').waitFor();
  sandbox.release();
  await page.getByRole('button', { name: 'Retry' }).click();
  await page.getByText('Your order was placed!').waitFor();
  // A precision of -1 allows a difference of 5 TRX, enough for the costs on the chain. A second
  // deposit would make about 1,000 and fail.
  expect(before.trx - held(sandbox).trx).toBeCloseTo(500, -1);
  // The lost replies must have been recorded as errors. `splice(0)` also empties the shared array,
  // so these expected errors don't stay in it.
  expect(errors.splice(0).length).toBeGreaterThan(0);
  await button(page).click();
});
