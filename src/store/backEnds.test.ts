/*
 * Runs actions of the store against a simulated back end and checks the resulting state, the
 * number of requests and what the wallet has stored. The sandbox has to start first, so the wallet
 * and the slices are loaded afterwards with dynamic imports; static ones would be evaluated before
 * it. Before each test, a new wallet and a new store are set up and asset 2 is selected. The tests
 * then make a route fail or change its reply with `steer`, and some of them move the clock.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { statusStore } = await import('@/wallet/status/statusStore');
const { configureStore } = await import('./store');
const { setSelectedAsset } = await import('./slices/assetControl');
const price = await import('./slices/price');
const coins = await import('./slices/coins');
const tokenInfo = await import('./slices/tokenInfo');
const globals = await import('./slices/globals');
const review = await import('./slices/review');
const { linkCode } = await import('./slices/referral');

const DAY = 86_400_000;
let { dispatch, getState } = configureStore();

beforeEach(async () => {
  await createNewWallet('482913', 'TRX', 'BTC');
  ({ dispatch, getState } = configureStore());
  // The chart, market data and rating actions below are called without an asset, so one has to be
  // selected beforehand.
  await dispatch(setSelectedAsset('2'));
});
// Without this, a failed assertion in a test with a faked date would leave the later tests with
// the wrong time.
afterEach(() => vi.useRealTimers());

test('a price is requested at most once a minute, but again at once after a failure', async () => {
  // Only Date is faked. Real timers keep running, so requests that depend on them can still
  // finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  const ask = async (name = 'BTC') => {
    const before = sandbox.requests('/prices').length;
    // This relies on the callback being called in every outcome, even if no request is sent;
    // otherwise the promise would never settle.
    const quote = await new Promise((resolve) => dispatch(price.fetchAssetPrice('2', name, resolve)));
    return { requests: sandbox.requests('/prices').length - before, quote };
  };
  sandbox.steer('/prices', new Reply(503));
  expect(await ask()).toEqual({ requests: 1, quote: undefined });
  sandbox.release();
  // The faked clock hasn't moved since the failure, so a second request shows that the minute only
  // counts from a success.
  const { requests, quote } = await ask();
  expect(requests).toBe(1);
  expect(quote).toMatchObject({ assetId: '2', currency: 'USD' });
  expect(openAccountsStore().getAsset(2)).toMatchObject({ price: (quote as { price: number }).price });
  // A skipped request also yields undefined, so the quote alone doesn't tell it from a failure.
  expect(await ask()).toEqual({ requests: 0, quote: undefined });
  vi.setSystemTime(Date.now() + 60_001);
  expect((await ask()).requests).toBe(1);
  vi.setSystemTime(Date.now() + 60_001);
  sandbox.steer('/prices', new Reply(200, { AverageCurrencyPrice: 7, Exchanges: null }));
  expect(await ask(), 'other entries of the reply must not matter').toMatchObject({ requests: 1, quote: { price: 7 } });
});

test('the chart shows the period that was requested last, in dollars if there is no data in the chosen currency', async () => {
  // Not awaited, so that its reply is still outstanding when the 7 days are requested. It must not
  // replace their prices afterwards.
  const late = dispatch(coins.fetchMarketChart(365, 'USD'));
  await dispatch(coins.fetchMarketChart(7, 'XYZ'));
  const { prices } = getState().coins;
  await late;
  expect(getState().coins).toMatchObject({ prices, useDefaultCurrency: true, loading: false });
  // This bound makes sure that the prices saved above are those of the short period, not of the
  // year.
  expect(prices.length).toBeLessThan(150);
  expect(prices[0]?.hour).toMatch(/^\d\d\.\d\d$/);
  await dispatch(coins.fetchCoinInfo());
  expect(getState().coins.marketCap).toBeGreaterThan(0);
});

test("the user's rating of a token is loaded again after it was sent, and a failure is reported", async () => {
  const send = (done = vi.fn()) => dispatch(tokenInfo.sendRateToken([{ id: 'team_rating', rate: 5 }], done));
  const done = vi.fn();
  await send(done);
  expect(done).toHaveBeenCalledOnce();
  expect(getState().tokenInfo.addressRating).toMatchObject({ categories: [{ id: 'team_rating', rate: 5 }] });
  sandbox.steer('/services', new Reply(503));
  await send();
  expect(getState().tokenInfo).toMatchObject({ voteError: true, voteLoading: false });
});

test('the list of blocked websites is kept while the CMS is down', async () => {
  await dispatch(globals.fetchBlockedUrls());
  const { blockedUrls } = getState().globals;
  sandbox.steer('/cms', new Reply(503));
  await dispatch(globals.fetchBlockedUrls());
  // Without this check, two empty lists would be equal and the test would prove nothing.
  expect(blockedUrls.length).toBeGreaterThan(0);
  expect(getState().globals.blockedUrls).toEqual(blockedUrls);
});

test('the app asks for a rating, asks again a week after the user declined, and never again after a rating', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // The days add up from call to call. After the user declined, 3 days are too few, and 5 more
  // make 8, which is over a week.
  const offered = async (days: number) => {
    vi.setSystemTime(Date.now() + days * DAY);
    await dispatch(review.tryToOpenReview());
    return getState().review.review.shouldOpen;
  };
  await dispatch(review.loadReview());
  expect(await offered(0), 'before the remote configuration is loaded').toBe(false);
  await dispatch(globals.fetchSystemData());
  expect(await offered(0)).toBe(true);
  await dispatch(review.updateReviewDate());
  expect(await offered(3)).toBe(false);
  expect(await offered(5)).toBe(true);
  await dispatch(review.submitReview(3, 'Good', ['Speed']));
  await dispatch(review.closeReviewModal());
  await dispatch(review.loadReview());
  // The rating was passed as 3 and is kept as 4, so the two scales differ by one.
  expect(getState().review.review).toMatchObject({ rate: 4, shouldOpen: false });
  expect(await offered(30)).toBe(false);
});

test("a referral code is linked if it exists, and refused if it doesn't", async () => {
  const link = (code: string) => new Promise((resolve) => dispatch(linkCode(code, resolve)));
  expect(await link('nobody')).toBe(false);
  expect(await link('FRIEND')).toBe('FRIEND');
  expect(statusStore.referral).toBe('FRIEND');
  expect(getState().referral.isLoadingLink).toBe(false);
});
