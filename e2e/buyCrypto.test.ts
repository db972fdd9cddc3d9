/** Tests for buying coins with a card: the quote, the partner's checkout page, and the list of orders. */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Sandbox } from '../sandbox';
import { Reply } from '../sandbox/types';
import { checkAccessibility } from './harness';
import { inGroups, openBalance, placeOf, pressBack, pressUntil, see, shown } from './steps';
import { test } from './wallet';

/**
 * The address that the purchased bitcoins must reach. `checkOut` waits for it on the partner's
 * page, and the tests read its balance on the sandbox's chain.
 */
const OWN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const MINUTE = 60_000;

/**
 * A locator finds its element anew at each use, so the same call serves the button in each step of
 * the purchase.
 */
const next = (page: Page) => shown(page, 'swap-convert-button');

interface PaymentRequest {
  TransactionDetails: { PaymentDetails: { QuoteID: string; DestinationWallet: { Address: string } } };
}
/**
 * Returns the payment details of all recorded requests, not just those of the current step. A test
 * that cares about new requests must note the length beforehand.
 */
const payments = ({ requests }: Sandbox) =>
  requests('POST /simplex/payment-request').map(
    ({ body }) => (body as PaymentRequest).TransactionDetails.PaymentDetails,
  );

async function openBuying(page: Page) {
  await page.getByTestId('menu-settings-button').click();
  await page.getByTestId('settings-buy-simplex-button').click();
  await see(page, 'Step 1/4');
  await checkAccessibility(page, 'buy');
}

async function typeAmount(page: Page, amount: string) {
  await shown(page, 'buyCrypto-token-0').click();
  await shown(page, 'container-key-pad').waitFor();
  // `keyboard.type` sends the keys to whatever has the focus and waits for nothing, so the key pad
  // must be visible first.
  await page.keyboard.type(amount);
  await checkAccessibility(page, 'buy-quote');
}

/**
 * Doesn't wait for the quote itself. The next click on the button does that, because Playwright
 * clicks only when a button is enabled.
 */
async function quote(page: Page, amount: string) {
  await openBuying(page);
  await typeAmount(page, amount);
}

/**
 * Needs a page on which an amount has been typed. Choosing the account here decides which address
 * the payment request carries.
 */
async function chooseOwnAccount(page: Page) {
  await next(page).click();
  await see(page, 'Step 3/4');
  await checkAccessibility(page, 'buy-receiver');
  await shown(page, 'address-button').click();
  await page.getByTestId('select-account-0').click();
}

/**
 * Approves or declines the payment on the partner's checkout page, which opens in the wallet's browser. Closing the
 * browser leads to the home screen.
 */
async function checkOut(page: Page, decision: 'Approve' | 'Decline') {
  // The double click imitates an impatient user. It must not create a second order, which the
  // first test checks by expecting exactly one payment request.
  await next(page).dblclick();
  const checkout = page.frameLocator('iframe');
  await checkout.getByText(OWN).waitFor();
  // The checkout page is loaded a moment before the wallet uncovers it. A press before that doesn't reach the button,
  // so the button is pressed until the page shows the result.
  await pressUntil(checkout.getByRole('button', { name: decision }), checkout.getByText('Thank you').first());
  await page.getByTestId('browser-footer-go-home-btn').click();
  // The buying screen must be gone from the page, not just covered, because `openOrders` starts
  // again from the home screen's menu.
  await next(page).waitFor({ state: 'detached' });
  await see(page, 'Portfolio');
}

async function openOrders(page: Page) {
  await openBuying(page);
  await page.getByRole('tab', { name: 'Orders' }).click();
}

test('a quoted purchase is paid once, arrives at the chosen account and is in the list of orders', async ({
  page,
  sandbox,
}) => {
  await quote(page, '100');
  await chooseOwnAccount(page);
  const before = sandbox.chains.balance('BTC', OWN);
  await checkOut(page, 'Approve');
  // Comparing the whole list checks two things at once: the receiver is the chosen account, and
  // the double click in `checkOut` led to one request.
  expect(payments(sandbox).map(({ DestinationWallet }) => DestinationWallet.Address)).toEqual([OWN]);
  expect(sandbox.chains.balance('BTC', OWN)).toBeGreaterThan(before);

  await openOrders(page);
  await see(page, 'Approved');
  await checkAccessibility(page, 'orders');
  await shown(page, 'buyCrypto-payment-history-0').click();
  await see(page, '100 USD');
  await see(page, inGroups(OWN));
  await checkAccessibility(page, 'order');
});

test('a declined payment is shown as declined, and nothing arrives', async ({ page, sandbox }) => {
  await quote(page, '100');
  await chooseOwnAccount(page);
  const before = sandbox.chains.balance('BTC', OWN);
  await checkOut(page, 'Decline');
  await openOrders(page);
  await see(page, 'Declined');
  // Balances are bigints in the smallest unit, so this comparison is exact.
  expect(sandbox.chains.balance('BTC', OWN)).toBe(before);
});

test('an order continues to the checkout even if the reply to it was lost', async ({ page, sandbox, errors }) => {
  await quote(page, '100');
  await chooseOwnAccount(page);
  const before = payments(sandbox).length;
  // Must be set before the click, so that it affects the reply to this order.
  sandbox.steer('POST /simplex/payment-request', 'cut');
  // `checkOut` can't be used here, because it also approves or declines. This order must stay
  // undecided to be listed as "Awaiting/Process".
  await next(page).click();
  await page.frameLocator('iframe').getByText(OWN).waitFor();
  await page.getByTestId('browser-footer-go-home-btn').click();
  await next(page).waitFor({ state: 'detached' });
  // Chromium itself repeats a request when the connection breaks. So the partner may get several requests, but all of
  // them must be for the same quote.
  const quotes = payments(sandbox).map(({ QuoteID }) => QuoteID);
  // Three requests for the same quote give a set of size 1. A renewed quote would give 2, and no
  // request at all would give 0.
  expect(new Set(quotes.slice(before)).size).toBe(1);
  // `splice(0)` returns the collected errors and also empties the list, so the expected error
  // doesn't stay in it.
  expect(errors.splice(0)).toEqual([expect.stringContaining('payment-request')]);

  await openOrders(page);
  await shown(page, 'buyCrypto-payment-history-0').getByText('Awaiting/Process').click();
  await see(page, '100 USD');
});

test('if the reply to an approval is lost, the purchase is paid once, and the reloaded checkout page shows it as approved', async ({
  page,
  sandbox,
  errors,
}) => {
  await quote(page, '100');
  await chooseOwnAccount(page);
  const before = sandbox.chains.balance('BTC', OWN);
  await next(page).click();
  const checkout = page.frameLocator('iframe');
  await checkout.getByText(OWN).waitFor();
  sandbox.steer('POST /simplex/checkout', 'cut');
  const reload = page.getByTestId('browser-error-reload-btn');
  // The reply is lost, so the page never reaches its "Thank you". The sign that the press has
  // worked is the browser's reload button.
  await pressUntil(checkout.getByRole('button', { name: 'Approve' }), reload);
  await reload.click();
  await checkout.getByText('payment_simplexcc_approved').waitFor();
  const bought = await checkout.getByText(/^[\d.]+ BTC$/).innerText();
  // The balance counts units of 1/100,000,000 BTC. If it grew by 150,000, the text is "0.0015
  // BTC", which must equal the amount on the checkout page. A purchase paid twice would give
  // "0.003 BTC".
  expect(`${Number(sandbox.chains.balance('BTC', OWN) - before) / 1e8} BTC`).toBe(bought);
  expect(errors.splice(0)).toEqual([expect.stringContaining('checkout')]);
});

test('for an amount out of range, the wallet shows the limits in the chosen currency', async ({ page, errors }) => {
  await quote(page, '12');
  await see(page, 'Minimum value: 50.00 USD and maximum value: 20,000.00 USD');
  // `isEnabled` answers at once without waiting, so the message about the limits has to be awaited
  // first.
  expect(await next(page).isEnabled()).toBe(false);
  await page.getByRole('button', { name: 'Select fiat currency' }).click();
  await page.getByText('EUR', { exact: true }).click();
  await see(page, 'Minimum value: 43.00 EUR and maximum value: 17,000.00 EUR');
  // Adds a digit to the 12 already typed. The resulting 120 EUR lies between 43 and 17,000, so a
  // quote is possible.
  await page.keyboard.type('0');
  await next(page).and(page.locator(':enabled')).waitFor();
  // One refused quote for 12 USD and one for 12 EUR. The quote for 120 EUR must succeed.
  expect(errors.splice(0)).toEqual([expect.stringContaining('get-quote'), expect.stringContaining('get-quote')]);
});

test("a small amount can't be bought for an account that isn't activated yet", async ({ page, sandbox }) => {
  await openBalance(page, 'XRP');
  await shown(page, 'balance-buy-button').click();
  const DigitalMoney = { Currency: 'XRP', Amount: 19.9 };
  const FiatMoney = { Currency: 'USD', BaseAmount: 48, TotalAmount: 50 };
  sandbox.steer('/simplex/get-quote', new Reply(200, { QuoteID: 'quote', DigitalMoney, FiatMoney }));
  // Set after the balance screen has opened. From here on, the XRP node replies that the account
  // doesn't exist on the ledger.
  sandbox.steer('/node/xrp', new Reply(200, { result: { status: 'error', error: 'actNotFound' } }));
  const before = payments(sandbox).length;
  await shown(page, 'container-key-pad').waitFor();
  await page.keyboard.type('50');
  await next(page).click();
  // The purchase was started from the balance of the XRP account, so this account is already chosen as the receiver,
  // and the warning appears at once. Pressing the button shows the warning again.
  const closeWarning = async () => {
    await see(page, 'Uninitialized Account');
    await page.getByText('Close', { exact: true }).click();
  };
  await closeWarning();
  await next(page).click();
  await closeWarning();
  // Neither press of the button may create an order: the warning has to come before the payment
  // request.
  expect(payments(sandbox)).toHaveLength(before);
});

test('an expired quote is renewed before it is paid', async ({ page, sandbox, errors }) => {
  await page.clock.install();
  await quote(page, '100');
  await chooseOwnAccount(page);
  const quotes = () => sandbox.requests('POST /simplex/get-quote').length;
  const before = quotes();
  // Moves only the partner's clock forward. So the partner refuses a quote that the wallet still considers valid.
  sandbox.clock.advance(15 * MINUTE);
  await next(page).click();
  await see(page, 'Error on payment request. Please, try again later...');
  // The refusal alone must make the wallet fetch one new quote, though by its own clock the old
  // one is still valid.
  await expect.poll(quotes).toBe(before + 1);
  expect(errors.splice(0)).toEqual([expect.stringContaining('payment-request')]);

  sandbox.clock.advance(15 * MINUTE);
  // Now the wallet's clock moves too, so the wallet has to renew the quote by itself, without a
  // refusal.
  await page.clock.fastForward(15 * MINUTE);
  await expect.poll(quotes).toBe(before + 2);
  await checkOut(page, 'Approve');
  const paid = payments(sandbox).map(({ QuoteID }) => QuoteID);
  // The last request is the approved payment, the one before it the refused one. Equal IDs would
  // mean that the expired quote was used again.
  expect(paid.at(-1)).not.toBe(paid.at(-2));
});

test('without the partner nothing can be bought, but earlier orders are still shown', async ({
  page,
  sandbox,
  errors,
}) => {
  // This test creates no order itself. It relies on a declined one being in the list already.
  await openOrders(page);
  await see(page, 'Declined');
  const topOfOrder = async () => (await placeOf(shown(page, 'buyCrypto-payment-history-0'))).y;
  const topBefore = await topOfOrder();
  sandbox.steer('/simplex', new Reply(503));
  await page.getByRole('tab', { name: 'Cryptos' }).click();
  await typeAmount(page, '100');
  await see(page, 'Could not generate the quote.');
  expect(await next(page).isEnabled()).toBe(false);
  // Ends the failure, so that the sync button can fetch a quote. This shows that the wallet
  // recovers without the amount being typed again.
  sandbox.release();
  await shown(page, 'sync-button').click();
  await next(page).and(page.locator(':enabled')).waitFor();
  sandbox.steer('/simplex', new Reply(503));
  await pressBack(page);
  await page.getByRole('tab', { name: 'Orders' }).click();
  await see(page, 'Declined');
  await see(page, 'Could not update. Please check your connection.');
  expect(await topOfOrder(), 'the message moves no orders').toBe(topBefore);
  // The number of failed requests isn't fixed, so the test checks only that no error concerns
  // anything else.
  expect(errors.splice(0).filter((error) => !error.includes('/simplex/'))).toEqual([]);
});
