/*
 * Checks the keypad logic for amounts as a user would meet it: keys are typed one after another, a
 * share of the balance is taken, and digits are deleted. The two tokens differ in their decimals,
 * so both limits on typed decimals come into play, the token's own precision and the general one
 * of 8.
 */
import { expect, test } from 'vitest';
import { deleteKey, NO_AMOUNT, shareOfBalance, typeKey } from './amountEntry';

const TRX = { precision: 6, price: 2, value: '1.5' };
const ETHER = { precision: 18, price: 1000, value: '1.123456789012345678' };

/**
 * Starts at `NO_AMOUNT` and feeds each result into the next key. For ".5" the amount goes "0",
 * "0.", "0.5".
 */
const typed = (keys: string, isFiat: boolean, token: typeof TRX) =>
  [...keys].reduce((entered, key) => typeKey(entered, key, isFiat, token), NO_AMOUNT);

test.each([
  ['5', false, TRX, '5', '5'],
  ['.5', false, TRX, '0.5', '0.5'],
  ['007', false, TRX, '7', '7'],
  ['1.2.3', false, TRX, '1.23', '1.23'],
  ['1.239', false, { ...TRX, precision: 2 }, '1.23', '1.23'],
  ['0.1234567899', false, ETHER, '0.12345678', '0.12345678'],
  ['3', true, TRX, '3', '1.500000'],
])(
  'typing the keys %s (in the display currency: %s) for the token %o gives the amount %s',
  (keys, isFiat, token, amount, amountToSend) => {
    expect(typed(keys, isFiat, token)).toEqual({ amount, amountToSend });
  },
);

test('a share of the balance has all decimals of the token, and the delete key then removes those after the seventh', () => {
  const all = shareOfBalance(1, false, ETHER);
  expect(all.amountToSend).toBe(ETHER.value);
  expect(deleteKey(all, false, ETHER).amount).toBe('1.1234567');
  expect(deleteKey(typed('5', false, TRX), false, TRX)).toEqual(NO_AMOUNT);
});

test('in the display currency, a share of the balance is shown as its value and sent as tokens', () => {
  expect(shareOfBalance(1, true, TRX)).toEqual({ amount: '3', amountToSend: '1.500000' });
  // 750 tokens at a price of 2 give 1500, written without a thousands separator.
  expect(shareOfBalance(1, true, { ...TRX, value: '750' }).amount).toBe('1500');
});
