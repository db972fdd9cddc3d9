/*
 * Checks that a confirmed offer is held against the exchange's current terms before it goes ahead.
 * Each test makes the sandbox answer with slightly different terms, then calls `checkOffer`, which
 * rejects with a message or resolves to nothing.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import type { KeyPair, KeyPairPrice } from '@/services/api/ApiClient';
import type { Offer } from './swapRun';

// The stub and the sandbox must be in place before `swapRun` loads. A static import would run
// first, hence the `import()` below.
vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { checkOffer } = await import('./swapRun');
afterEach(() => sandbox.release());
afterAll(() => sandbox.close());

const asset = (family: number, abbr: string) => ({
  ...{ assetId: String(family), name: abbr, abbr, icon: '', precision: 6, family },
});
const OFFER: Offer = {
  youPay: { available: '1000', amount: '500', selectedAsset: asset(COIN.TRX, 'TRX') },
  youGet: { available: '0', amount: '1000', selectedAsset: asset(COIN.XRP, 'XRP') },
  ...{ sender: 'T', receiver: 'r', memo: '', priority: 3, networkFee: '0', zelFee: null },
};
/**
 * Agrees with `OFFER`: 500 times 2 is 1000, and 500 lies between 10 and 900. Each case therefore
 * fails only through its own change.
 */
const PRICE = { direction: 'SELL', priceWithSpread: 2, minAmount: 10, maxAmount: 900, providerTiers: [] };
const PAIR = {
  ...{ baseTokenId: 'TRX', baseFamily: 'TRX', base: 'TRX', basePrecision: 6 },
  ...{ quoteTokenId: 'XRP', quoteFamily: 'XRP', quote: 'XRP', quotePrecision: 6, isActive: true },
};

/** One address answers for pairs and prices. */
const offered = (price: Partial<KeyPairPrice>, pair: Partial<KeyPair> = {}) =>
  sandbox.steer('/swap-prices', new Reply(200, [{ ...PAIR, ...pair, ...PRICE, ...price }]));

// The limits miss the amount of 500 by just 1. A price of 1.9 would yield 950, 5 percent less than
// confirmed.
test.each([
  ['a price that fell', { priceWithSpread: 1.9 }, {}, 'The rate has changed'],
  ['a higher minimum', { minAmount: 501 }, {}, 'Minimum value is 501 TRX'],
  ['a lower maximum', { maxAmount: 499 }, {}, 'Max amount permitted: 499 TRX'],
  ['a pair that is off', {}, { isActive: false }, "TRX can't be swapped to XRP"],
])('%s stops what was confirmed', async (_, price, pair, message) => {
  offered(price, pair);
  await expect(checkOffer(OFFER)).rejects.toThrow(message);
});

test('a price that hardly moved does not', async () => {
  // 500 times 1.99 is 995, a loss of 0.5 percent, which is tolerated.
  offered({ priceWithSpread: 1.99 });
  await expect(checkOffer(OFFER)).resolves.toBeUndefined();
});
