/*
 * Feeds JSON blocks and payment orders to the parsers and checks the rows that lists would show.
 * Nothing is mocked here, so the expected words and icon paths depend on the translator's language
 * and the icon helpers.
 */
import { expect, test } from 'vitest';
import { getTranslatedType, parsePaymentOrderToUI, parseSimplexCryptoList } from './buyCrypto';

const entry = (more: object) => ({
  text: JSON.stringify({ id: '2', name: 'Bitcoin', family: 2, precision: 8, ...more }),
});

test('buyable assets: the first of an id counts, tokens carry the marks of their chain', () => {
  const token = { id: 'TAbc', family: 1, isTRC20: true };
  // The second entry repeats the id "2" and is dropped, so the token, third in the input, comes
  // out second.
  const [bitcoin, tron, ...others] = parseSimplexCryptoList([entry({}), entry({ name: 'Other' }), entry(token)]);
  expect(others).toEqual([]);
  expect(bitcoin).toMatchObject({ name: 'Bitcoin', abbr: '', familyIcon: null, badgeLabel: null, fixed: false });
  expect(tron).toMatchObject({ badgeLabel: 'TRC20', icon: expect.stringContaining('/TRX/tabc.png') });
  expect(tron?.familyIcon?.uri).toContain('/TRX/1.png');
  expect(() => parseSimplexCryptoList([{ text: 'no JSON' }])).toThrow();
});

test.each([
  ['payment_simplexcc_declined', 'Declined', 'close'],
  ['payment_simplexcc_approved', 'Approved', 'check'],
  ['payment_request_submitted', 'Awaiting/Process', 'history'],
  ['another', 'Unconfirmed', 'history'],
])('an order after %s is %s', (eventName, status, badgeIconName) => {
  expect(getTranslatedType(eventName)).toBe(status);
  const order = { eventName, cryptoTotalAmount: { amount: 0.123456789, currency: 'BTC' } };
  // The ninth decimal is cut off; rounding would give 0.12345679.
  expect(parsePaymentOrderToUI(order)).toMatchObject({
    badgeIconName,
    amount: '0.12345678',
    tokenName: 'BTC',
    type: 'BUY',
  });
  expect(parsePaymentOrderToUI({ eventName, cryptoTotalAmount: null })).toMatchObject({ amount: '0', tokenName: '' });
  // Destructuring undefined throws in `viewOf`, and the parser turns that into an empty object.
  expect(parsePaymentOrderToUI(undefined as never)).toEqual({});
});
