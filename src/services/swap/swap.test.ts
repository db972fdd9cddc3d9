/*
 * Checks with fixed numbers how the amounts and fees of a swap are calculated, and which assets
 * can be swapped for each other. Both directions of the calculation share `TIERS`. The list tests
 * start from `PAIRS`, which `parseTokenList` turns into `TOKENS`; the pairs decide what is
 * offered, and the tokens supply the details.
 */
import { COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { TETHER_TOKEN_ADDRESS, ZEL_ADDRESS } from '@/config/tokens';
import type { KeyPair } from '../api/ApiClient';
import {
  formatAmount,
  getCvFee,
  getSwapBaseQuoteInfo,
  getYouGetAmount,
  getYouPayAmount,
  swapShortNumberFormat,
} from './arithmetic';
import { checkIsValidKeyPair, getBaseTokens, getQuoteTokens, parseTokenList, selectValidKeyPair } from './tokenLists';

/**
 * `baseAmount` is the highest payment that a tier covers, so paying exactly 100 still costs 1.
 * Payments above the last tier keep its fee: 5000 * 2 - 0.5 = 9999.5.
 */
const TIERS = [
  { baseAmount: 100, quoteFee: 1 },
  { baseAmount: 1000, quoteFee: 0.5 },
];

test.each([
  [50, '99'],
  [100, '199'],
  [150, '299.5'],
  [5000, '9999.5'],
])('at a price of 2, a user who pays %s gets %s after the fee', (paid, received) => {
  expect(getYouGetAmount(paid, 2, TIERS)).toBe(received);
});

// The fee is added before dividing by the price: (99 + 1) / 2 = 50. For 200, the first fee would
// give 100.5, which exceeds that tier's 100, so the second applies: 200.5 / 2 = 100.25.
test.each([
  [99, '50'],
  [199, '100'],
  [200, '100.25'],
])('at a price of 2, a user who wants %s after the fee pays %s', (wanted, paid) => {
  expect(getYouPayAmount(wanted, 2, TIERS)).toBe(paid);
});

test('without a price, the user would pay 0, and get 0 minus the fee', () => {
  expect(getYouGetAmount(50, 0, TIERS)).toBe('-1');
  expect(getYouPayAmount(50, 0, TIERS)).toBe('0');
});

test('the fee of a swap is in ZEL if the user wants that, otherwise in the asset paid, and 0 if the swap is free', () => {
  const tier = { fee: 0.005, feeWithDiscount: 0.00375 };
  expect(getCvFee(200, tier, 4, false, false)).toBe('1');
  // The lower rate applies, and the price of 4 converts the fee to ZEL: 200 * 0.00375 * 4 = 3.
  expect(getCvFee(200, tier, 4, true, false)).toBe('3');
  expect(getCvFee(200, tier, 4, true, true)).toBe('0');
});

// Digits are cut off, not rounded, so 9999 doesn't become 10.00K.
test.each([
  [9999, '9.99K'],
  [999_999.999, '999.99K'],
  [1e12, '1T+'],
])('%s is shown as %s', (value, text) => {
  expect(swapShortNumberFormat(value, 2)).toBe(text);
});

test('large balances are shortened', () => {
  expect(formatAmount(1e9, 8)).toBe('1.00B');
  expect(formatAmount('2500000000', 8)).toBe('2.50B');
  expect(formatAmount(25, 8)).toBe('25');
});

interface Asset {
  id: string;
  family: string;
}

const pair = (base: Asset, quote: Asset, more: Partial<KeyPair> = {}) => ({
  baseTokenId: base.id,
  base: base.id.slice(0, 4),
  baseFamily: base.family,
  basePrecision: 8,
  quoteTokenId: quote.id,
  quote: quote.id.slice(0, 4),
  quoteFamily: quote.family,
  quotePrecision: 6,
  isActive: true,
  baseVolumeUsd: 1,
  quoteVolumeUsd: 1,
  ...more,
});
const BTC = { id: '2', family: 'BTC' };
const TRX = { id: '1', family: 'TRX' };
const ETH = { id: '3', family: 'ETH' };
const PAIRS = [
  pair(BTC, ETH, { baseVolumeUsd: 5 }),
  pair(BTC, TRX, { baseVolumeUsd: 9 }),
  pair(BTC, { id: TETHER_TOKEN_ADDRESS, family: 'TRX' }),
  pair(BTC, { id: ZEL_ADDRESS, family: 'TRX' }),
  pair(ETH, BTC, { isActive: false }),
  pair(TRX, BTC, { quoteVolumeUsd: 3 }),
];
/**
 * The order of this list matters: without Tether, `selectValidKeyPair` takes the first match in
 * it, whatever the volume.
 */
const TOKENS = parseTokenList(PAIRS);
const ids = (tokens: readonly { id: string }[]) => tokens.map(({ id }) => id);

test('assets are sorted by trading volume, but ZEL always comes first', () => {
  // ZEL has a volume of only 1 but precedes TRX with 9 and ETH with 5.
  expect(ids(getQuoteTokens(PAIRS, TOKENS, 0, '2'))).toEqual([ZEL_ADDRESS, '1', '3', TETHER_TOKEN_ADDRESS]);
  expect(ids(getQuoteTokens(PAIRS, TOKENS, COIN.ETH, '2'))).toEqual(['3']);
  // Assets to pay with are sorted by `quoteVolumeUsd`, here 3 for TRX and 1 for BTC. ETH is
  // missing because its only pair as base is inactive.
  expect(ids(getBaseTokens(PAIRS, TOKENS, 0))).toEqual(['1', '2']);
});

test('only active pairs are offered, and Tether is preselected for BTC', () => {
  expect(checkIsValidKeyPair(PAIRS, '3', '2')).toBe(false);
  expect(selectValidKeyPair(PAIRS, '3', TOKENS)).toBeNull();
  expect(selectValidKeyPair(PAIRS, '2', TOKENS)?.id).toBe(TETHER_TOKEN_ADDRESS);
  expect(selectValidKeyPair(PAIRS, '1', TOKENS)?.id).toBe('2');
});

test('the back ends get tickers for coins and checksum addresses for tokens on ETH', () => {
  const asset = { name: '', icon: '', precision: 6 };
  const token = '0xdac17f958d2ee523a2206206994597c13d831ec7';
  const info = getSwapBaseQuoteInfo(
    { selectedAsset: { ...asset, assetId: '1', abbr: 'TRX', family: COIN.TRX } },
    { selectedAsset: { ...asset, assetId: token, abbr: 'USDT', family: COIN.ETH } },
  );
  expect(info).toEqual({
    baseTokenId: 'TRX',
    baseFamily: 'TRX',
    base: 'TRX',
    quoteTokenId: '0xdAC17F958D2ee523a2206206994597C13D831ec7',
    quoteFamily: 'ETH',
    quote: 'USDT',
  });
});
