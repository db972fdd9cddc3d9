/*
 * Buys coins through a simulated payment partner: it asks for quotes, requests payments and reads
 * the order history. The sandbox has to start before the wallet and the store are imported.
 * `quote` and `pay` carry out the usual steps, and the tests cut or refuse single requests to see
 * which order id and which answer the callback receives. Each test gets a new wallet and store,
 * while the sandbox and its request log are shared, so requests are counted as a difference or by
 * payment id.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { createNewWallet } = await import('@/wallet/testing');
const { configureStore } = await import('./store');
const buying = await import('./slices/buyCrypto');

const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';

let store = configureStore();
/**
 * A function, because `store` is replaced before each test and once within a test.
 */
const state = () => store.getState().buyCrypto;
beforeEach(async () => {
  // The partner lists orders by the wallet's address, so that a new wallet has none.
  await createNewWallet('482913', 'TRX');
  store = configureStore();
});

/**
 * `requested` is the currency in which `amount` is typed: with USD it is the total to pay, with
 * BTC the coins to receive.
 */
const quote = (amount: string, requested = 'USD') => store.dispatch(buying.fetchQuote('BTC', 'USD', requested, amount));

test('only the quote for the amount that was requested last is used', async () => {
  const first = quote('100');
  const second = quote('200');
  expect(await first).toBeNull();
  expect(await second).toMatchObject({ fiatMoney: { totalAmount: '200' } });
  expect(state().quote.quoteId).not.toBe('');

  const left = quote('300');
  // Setting an error, even an empty one, makes the outstanding quote obsolete. Its late reply must
  // not fill in a quote again.
  store.dispatch(buying.setQuoteError(''));
  expect(await left).toBeNull();
  expect(state()).toMatchObject({ quote: { quoteId: '' }, isLoadingQuote: false });
});

test.each([
  ['101', 'BTC', '0.5', 'error@simplexSupportedCountry', { digital: '0.5', total: '0' }],
  ['7', 'USD', '100', 'error@simplexGeneralError', { digital: '0', total: '100' }],
])(
  'if the partner refuses a quote with the code %s, the typed amount in %s stays',
  async (message, requested, amount, quoteError, { digital, total }) => {
    // The partner's code arrives in `message`. Code 101 has a text of its own, while 7 gets the
    // general one.
    sandbox.steer('/simplex/get-quote', new Reply(400, { message }));
    await quote(amount, requested);
    expect(state()).toMatchObject({
      quoteError,
      quote: { quoteId: '', digitalMoney: { amount: digital }, fiatMoney: { totalAmount: total } },
    });
  },
);

test.each(['0', '', '0.', 'x'])('no quote is requested for the amount "%s"', async (amount) => {
  const before = sandbox.requests('/simplex').length;
  await quote(amount);
  expect(state()).toMatchObject({ quoteError: false, quote: { quoteId: '', fiatMoney: { totalAmount: '0' } } });
  expect(sandbox.requests('/simplex')).toHaveLength(before);
});

/**
 * Gets a quote, then starts two payment requests at once with the same callback. Returns the
 * arguments of its calls, so a single entry shows that the second request was dropped.
 */
async function pay(onAnswer = vi.fn()) {
  await quote('100');
  const request = () => store.dispatch(buying.fetchPaymentRequest(state().quote.quoteId, 'BTC', BITCOIN, '', onAnswer));
  await Promise.all([request(), request()]);
  return onAnswer.mock.calls;
}

test('only one payment request runs at a time, and a refused one is reported', async () => {
  expect(await pay()).toEqual([[expect.stringMatching(/^[\da-f-]{36}$/), true]]);
  sandbox.steer('/simplex/payment-request', new Reply(503));
  expect(await pay()).toEqual([[expect.any(String), undefined]]);
  expect(state().isLoadingPaymentRequest).toBe(false);
});

test('the checkout page opens although the response to the order was lost', async () => {
  // The order reaches the partner, but its reply is lost. The history below proves that the order
  // exists.
  sandbox.steer('POST /simplex/payment-request', 'cut');
  const [[paymentId, canGoOn]] = (await pay()) as [[string, boolean]];
  expect(canGoOn).toBe(true);
  await store.dispatch(buying.fetchPaymentHistory());
  expect(state().paymentHistory[0]?.paymentId).toBe(paymentId);
});

test("while the partner doesn't say whether it has an order, no second one is created", async () => {
  // The counts limit the failures: one lost reply to the order, then two failed lookups. So the
  // first two payments stay undecided, and the third finds the order and goes on with the same id.
  sandbox.steer('POST /simplex/payment-request', 'cut', 1);
  sandbox.steer('GET /simplex/events', 'cut', 2);
  const [[paymentId, canGoOn]] = (await pay()) as [[string, boolean]];
  expect(canGoOn).toBeUndefined();
  expect(await pay()).toEqual([[paymentId, undefined]]);
  expect(await pay()).toEqual([[paymentId, true]]);
  expect(
    sandbox.requests('POST /simplex/payment-request').filter(({ body }) => JSON.stringify(body).includes(paymentId)),
  ).toHaveLength(1);
  // The checkout page of this order has been opened now, so the next payment creates a new order.
  expect(await pay()).toEqual([[expect.not.stringMatching(paymentId), true]]);
});

test('a user who left before the checkout page opened gets the same order again', async () => {
  // A callback that returns false says that the page wasn't opened, so the order is kept for the
  // next attempt. The usual mock returns undefined, which counts as opened.
  const [[paymentId]] = (await pay(vi.fn(() => false))) as [[string]];
  expect(await pay()).toEqual([[paymentId, true]]);
});

test('orders are loaded page by page without duplicates, and the stored ones are shown while the partner is down', async () => {
  // A page holds 20 orders, so 24 of them fill the first page and leave some for a second one.
  for (let order = 0; order < 24; order++) await pay();
  await store.dispatch(buying.fetchPaymentHistory());
  expect(state()).toMatchObject({ page: 1, loadMore: true });
  // A new order moves all others down, so the last order of the first page is also the first one of the second page.
  await pay();
  await store.dispatch(buying.loadMoreOrders());
  const ids = state().paymentHistory.map(({ paymentId }) => paymentId);
  expect(new Set(ids).size).toBe(ids.length);
  expect(state()).toMatchObject({ page: 2, loadMore: false });

  sandbox.steer('/simplex', new Reply(503));
  store = configureStore();
  const onLoaded = vi.fn();
  store.dispatch(buying.loadPaymentHistoryFromCache(onLoaded));
  // Checked without awaiting anything, so the stored orders have to be there as soon as the
  // dispatch returns.
  expect(onLoaded).toHaveBeenCalledTimes(1);
  await store.dispatch(buying.fetchPaymentHistory());
  // Only the first page survives in the cache, and the failed refresh must leave it as it is.
  expect(state().paymentHistory.map(({ paymentId }) => paymentId)).toEqual(ids.slice(0, 20));
  expect(state().isLoadindPaymentHistory).toBe(false);
});

test('only currencies that both the CMS and the partner offer can be bought', async () => {
  await store.dispatch(buying.fetchCryptoCurrencies());
  expect(state().simplexCryptoCurrencies.map(({ id }) => id)).toContain('2');
  // A valid but empty list from the partner must clear the currencies, unlike a failed request,
  // which says nothing about them.
  sandbox.steer('/simplex/supported-crypto-currencies', new Reply(200, { SupportedCryptoCurrencies: [] }));
  await store.dispatch(buying.fetchCryptoCurrencies());
  expect(state().simplexCryptoCurrencies).toEqual([]);
});
