/*
 * Replays key presses on an entry and checks the resulting amount, then checks which message
 * explains a missing quote. The second part covers both sides of a limit as well as currencies for
 * which no range applies.
 */
import { expect, test } from 'vitest';
import { ERROR_TYPES } from '@/services/chains/errors';
import { deleteKey, emptyEntry, quoteProblem, typedAmount, typeKey } from './quoteEntry';

/**
 * Marks a press of the delete key within the strings of keys below.
 */
const BACK = '<';

// The precision of 8 has no effect in USD, since fiat amounts take two decimals. For BTC, 18 is
// capped, so the ninth decimal is ignored.
test.each([
  ['USD', 8, '12.505', '12.50'],
  ['BTC', 18, '0.123456789', '0.12345678'],
  ['BTC', 0, '07', '7'],
  ['USD', 8, '1..5', '1.5'],
  ['USD', 8, '.5', '0.5'],
  ['USD', 8, `12${BACK}`, '1'],
  ['USD', 8, `7${BACK}`, '0'],
])('in %s with %i decimals, typing %s gives %s', (requestedSymbol, precision, keys, amount) => {
  // `emptyEntry` starts with the fiat amount as the typed one; overriding `requestedSymbol` with
  // "BTC" switches to the token amount.
  let entry = { ...emptyEntry('BTC', 'USD'), requestedSymbol };
  for (const key of keys) entry = key === BACK ? deleteKey(entry) : typeKey(entry, key, precision);
  expect(typedAmount(entry)).toBe(amount);
});

test('deleting the last character sets both amounts to zero', () => {
  // The fiat amount is the typed one. Removing "7" leaves nothing, so the token amount that
  // belonged to it must go too.
  const entry = { ...emptyEntry('BTC', 'USD'), fiatAmount: '7', tokenAmount: '0.0001' };
  expect(deleteKey(entry)).toMatchObject({ fiatAmount: '0', tokenAmount: '0' });
});

/**
 * The lower-case "usd" must match "USD". A minimum of 0 turns the range check off for EUR, and GBP
 * has no entry at all.
 */
const LIMITS = [
  { fiatCurrency: 'usd', minAmount: 50, maxAmount: 20_000 },
  { fiatCurrency: 'EUR', minAmount: 0, maxAmount: 100 },
];
const RANGE = 'Minimum value: 50.00 USD and maximum value: 20,000.00 USD';

test.each([
  [ERROR_TYPES.SIMPLEX_UNKOWN, '49.99', 'USD', RANGE],
  [ERROR_TYPES.NOT_SUPPORTED_COUNTRY, '20000.01', 'USD', RANGE],
  [ERROR_TYPES.NOT_SUPPORTED_COUNTRY, '50', 'USD', 'This service is not available in your current location'],
  [ERROR_TYPES.SIMPLEX_UNKOWN, '1', 'EUR', 'Could not generate the quote.'],
  [ERROR_TYPES.SIMPLEX_UNKOWN, '1', 'GBP', 'Could not generate the quote.'],
])('the error %s for an amount of %s %s is shown as: %s', (quoteError, fiatAmount, fiatSymbol, message) => {
  // In these cases, only the message for the unknown error allows a retry.
  const isFinal = message !== 'Could not generate the quote.';
  expect(quoteProblem(quoteError, { fiatAmount, fiatSymbol }, LIMITS)).toEqual({ message, isFinal });
});
