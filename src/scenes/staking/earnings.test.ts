/*
 * Checks how earnings are shown for staked TRX and staked ZEL, with and without a known price.
 */
import { expect, test } from 'vitest';
import { ZEL_ADDRESS } from '@/config/tokens';
import { showEarning } from './earnings';

// Only TRX depends on the price: 2,000 × 3 gives 6,000, while ZEL earnings are shown unconverted
// even at a price of 0.
test.each([
  ['1', '2,000.00', 3, '+ 6,000.00 ZEL'],
  ['1', '2,000.00', 0, '-'],
  [ZEL_ADDRESS, '999.999', 0, '+ 999.999 ZEL'],
  [ZEL_ADDRESS, undefined, 3, '-'],
])('for the token %s, earnings of %s at a ZEL price of %d are shown as: %s', (id, earning, price, text) => {
  expect(showEarning(earning, { id, family: 1, precision: 6 }, price)).toBe(text);
});
