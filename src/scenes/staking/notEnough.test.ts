import { expect, test } from 'vitest';
import { notEnoughTRX } from './notEnough';

test('three operations with TRX need exactly three times the balance of one', () => {
  expect(notEnoughTRX(3)).toBe('You need at least 0.9 TRX for this transaction.');
});
