/*
 * Checks that the TRX needed for several operations is multiplied without rounding errors.
 */
import { expect, test } from 'vitest';
import { notEnoughTRX } from './notEnough';

test('the error for three operations asks for exactly three times the TRX of a single one', () => {
  // With ordinary numbers, 0.3 * 3 is 0.8999999999999999, which would end up in the message.
  expect(notEnoughTRX(3)).toBe('You need at least 0.9 TRX for this transaction.');
});
