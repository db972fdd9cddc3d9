/*
 * Checks the built-in fee tiers at their limits.
 */
import { expect, test } from 'vitest';
import { getDefaultVipTier, getVipTierByBalance } from './vipTiers';

// `zelMin` is inclusive and `zelMax` exclusive, so 100,000 ZEL already reach VIP 1. A negative or
// null balance counts as 0.
test.each([
  [false, 99_999, 'VIP 0', 0.004125],
  [false, 100_000, 'VIP 1', 0.00375],
  [false, 9_000_000, 'VIP 9', 0.0018],
  [false, -1, 'VIP 0', 0.004125],
  [true, null, 'VIP 10', 0.00165],
  [true, 10_000_000, 'VIP 11', 0.0015],
])('an account that holds CVLT (%s) and %s ZEL is in the fee tier %s', (holdsCvlt, balance, tier, feeWithDiscount) => {
  expect(getVipTierByBalance(holdsCvlt, balance)).toMatchObject({ tier, feeWithDiscount });
  expect(getDefaultVipTier()?.tier).toBe('VIP 0');
});
