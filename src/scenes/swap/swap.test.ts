/*
 * Checks the calculations of the swap form and of the fee tiers, with prices, assets and tiers
 * passed in as arguments. An amount stays text on its way from a pressed key, through the
 * conversion between the two sides, to the checks against the balance, the maximum and the
 * minimum. The tier functions compare a tier that carries the user's balance with a list of tiers.
 */
import { expect, test } from 'vitest';
import type { VipTier } from '@/services/swap/vipTiers';
import type { SwapPrices } from '@/store/slices/swap';
import { amountsOf, deleteKey, findExcess, reachesMinimum, shareOf, typeKey } from './swapForm';
import {
  formatRuxHold,
  getAmountToNextVipTier,
  getNextVipTier,
  getPercentageToNextVipTier,
  getVipTierDiscount,
} from './vipProgress';

const PRICES: SwapPrices = {
  price: '2',
  minAmountPay: '5',
  minAmountGet: '9',
  maxAmountPay: '500',
  providerTiers: [{ baseAmount: 500, quoteFee: 1 }],
};
const ASSETS = { base: { abbr: 'TRX', precision: 6 }, quote: { precision: 18 } };

// An amount takes at most eight decimals even if the asset has 18, so a ninth digit is dropped.
// The first digit replaces a lone 0, and a second point is ignored.
test.each([
  ['0', '5', 8, '5'],
  ['0', '.', 8, '0.'],
  ['0.', '.', 8, '0.'],
  ['1.12345678', '9', 18, '1.12345678'],
  ['1', '2', 0, '12'],
])('after "%s", the key %s at %i decimals gives "%s"', (amount, key, precision, result) => {
  expect(typeKey(amount, key, precision)).toBe(result);
});

test('the delete key removes the last character, and an empty amount becomes 0', () => {
  expect(deleteKey('0.5')).toBe('0.');
  expect(deleteKey('7')).toBe('0');
  expect(deleteKey('0')).toBe('0');
});

test('a share of the balance is never rounded up', () => {
  expect(shareOf('1.123456789', 1, 18)).toBe('1.12345678');
  expect(shareOf('1.5', 0.25, 8)).toBe('0.37500000');
});

test('either amount is calculated from the other one, and is never negative', () => {
  const amounts = (side: 'youPay' | 'youGet', text: string) => amountsOf({ side, text }, PRICES, ASSETS);
  // 50 at a price of 2 makes 100, and the fee of 1 leaves 99. In the other direction, (99 + 1) / 2
  // is 50.
  expect(amounts('youPay', '50')).toEqual({ youPay: '50', youGet: '99' });
  expect(amounts('youGet', '99')).toEqual({ youPay: '50', youGet: '99' });
  // 0.1 * 2 doesn't cover the fee of 1, so the result stops at 0. Receiving 0 also costs 0, not
  // the 0.5 that the fee alone would come to.
  expect(amounts('youPay', '0.1')).toEqual({ youPay: '0.1', youGet: '0' });
  expect(amounts('youGet', '0')).toEqual({ youPay: '0', youGet: '0' });
});

test('an amount above the balance or the maximum is reported, and one below the minimum is recognised', () => {
  expect(findExcess('50', '100', PRICES, ASSETS)).toBe('');
  expect(findExcess('101', '100', PRICES, ASSETS)).toBe('Your balance is not enough to swap this amount');
  expect(findExcess('501', '1000', PRICES, ASSETS)).toBe('Max amount permitted: 500 TRX');
  expect(reachesMinimum({ youPay: '5', youGet: '9' }, 'youPay', PRICES)).toBe(true);
  expect(reachesMinimum({ youPay: '4.9', youGet: '9' }, 'youPay', PRICES)).toBe(false);
  expect(reachesMinimum({ youPay: '5', youGet: '8.9' }, 'youGet', PRICES)).toBe(false);
});

const tier = (name: string, zelMin: number, zelMax: number | null): VipTier => ({
  tier: name,
  zelMin,
  zelMax,
  btcMin: 0,
  btcMax: null,
  cvltHolder: false,
  fee: 0.0045,
  feeWithDiscount: 0.003375,
});

test('the next fee tier is found, and how much ZEL is missing for it', () => {
  const list = [tier('VIP 2', 250_000, 500_000), tier('VIP 3', 500_000, null)];
  const own = { ...(list[0] as VipTier), balance: 300_000 };
  expect(getNextVipTier(own, list).tier).toBe('VIP 3');
  expect(getAmountToNextVipTier(own, list)).toBe(200_000);
  // 300,000 of the 500,000 at which the tier ends is 60 percent.
  expect(getPercentageToNextVipTier(own)).toBe(60);
  const highest = { ...(list[1] as VipTier), balance: 900_000 };
  const forHolders = { ...tier('VIP 4', 0, null), cvltHolder: true };
  // Without the holder flag, the tier for holders is passed over and the user's own tier object
  // comes back.
  expect(getNextVipTier(highest, [...list, forHolders])).toBe(highest);
  expect(getNextVipTier({ ...highest, cvltHolder: true }, [...list, forHolders])).toBe(forHolders);
  // The discounted fee of 0.003375 is 25 percent below 0.0045.
  expect(getVipTierDiscount(own)).toBe('25.00');
  expect(formatRuxHold(100_000, 0)).toBe('100,000');
  expect(formatRuxHold(1_000_000, 0)).toBe('1M');
});
