/*
 * Checks which state the swap slice is left in after good answers, failures and answers without a
 * usable price. The sandbox must run before the store and the slice are loaded, so both are
 * imported dynamically after it has started. Each test gets a new store, and `state` reads the
 * variable `store` when it is called, so it sees the current one.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { configureStore } = await import('./store');
const swap = await import('./slices/swap');

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const PAIR = { baseTokenId: 'TRX', quoteTokenId: 'BTC', baseFamily: 'TRX', quoteFamily: 'BTC' };
const OTHER = { ...PAIR, quoteTokenId: 'ETH', quoteFamily: 'ETH' };

let store = configureStore();
const state = () => store.getState().swap;
beforeEach(() => {
  store = configureStore();
});

test('the pairs are requested at most once a minute, but again at once after a failure', async () => {
  const onLoaded = vi.fn();
  sandbox.steer('/swap-prices', new Reply(503));
  // Of the three fetches in this test, just the second may call `onLoaded`: the first gets the
  // 503, and the third comes within the same minute.
  await store.dispatch(swap.fetchKeyPairs(onLoaded));
  expect(state()).toMatchObject({ fetchKeyPairError: true, isLoadingKeyPair: false });
  sandbox.release();
  await store.dispatch(swap.fetchKeyPairs(onLoaded));
  await store.dispatch(swap.fetchKeyPairs(onLoaded));
  expect(onLoaded).toHaveBeenCalledTimes(1);
  expect(state().fetchKeyPairError).toBe(false);
  expect(state().swapTokens.find(({ id }) => id === '2')).toMatchObject({ abbr: 'BTC', family: 2 });
});

test('a price is never shown for another pair', async () => {
  const first = store.dispatch(swap.fetchSwapPrices(PAIR, '0', false));
  await Promise.all([first, store.dispatch(swap.fetchSwapPrices(OTHER, '0', false))]);
  const { price } = state().prices;
  await store.dispatch(swap.fetchSwapPrices(OTHER, '0', false));
  // A ratio within 0.05 of 1 passes, so the price may move a little between two requests, but a
  // price of the other pair would be far off.
  expect(Number(state().prices.price) / Number(price)).toBeCloseTo(1, 1);

  sandbox.steer('/swap-prices', new Reply(200, [{ direction: 'SELL', priceWithSpread: 1, providerTiers: [] }]));
  await store.dispatch(swap.fetchSwapPrices(OTHER, '0', false));
  expect(state()).toMatchObject({ fetchError: false, loading: false });
  // The steered answer is no error for `OTHER`, which already has a price, but it is one for
  // `PAIR`.
  await store.dispatch(swap.fetchSwapPrices(PAIR, '0', false));
  expect(state()).toMatchObject({ fetchError: true, loading: false });
});

test("there is no VIP tier if it can't be read", async () => {
  const onAnswer = vi.fn();
  await store.dispatch(swap.loadVipTier(TRON, 'TRX-BTC', null, onAnswer));
  expect(state().vipTier).toMatchObject({ tier: 'VIP 0', fee: 0.0055, balance: 0 });
  sandbox.steer('/vip', new Reply(503));
  await store.dispatch(swap.loadVipTier(TRON, 'TRX-BTC', null, onAnswer));
  expect(state()).toMatchObject({ vipTier: null, fetchVipTierError: true, isLoadingVipTier: false });
  expect(onAnswer.mock.calls.map(([tier]) => tier?.tier)).toEqual(['VIP 0', undefined]);
});
