/*
 * Checks which label, icon and texts an order gets for its latest event, also when the event is
 * unknown, the amount is null or the order is missing.
 */
import { expect, test } from 'vitest';
import { getTranslatedType, parsePaymentOrderToUI } from './paymentOrders';

test.each([
  ['payment_simplexcc_declined', 'Declined', 'close'],
  ['payment_simplexcc_approved', 'Approved', 'check'],
  ['payment_request_submitted', 'Awaiting/Process', 'history'],
  ['another', 'Unconfirmed', 'history'],
])('an order whose latest event is %s has the status %s', (eventName, status, badgeIconName) => {
  expect(getTranslatedType(eventName)).toBe(status);
  // The ninth decimal shows that the amount is cut off: rounding would give 0.12345679.
  const order = { eventName, cryptoTotalAmount: { amount: 0.123456789, currency: 'BTC' } };
  expect(parsePaymentOrderToUI(order)).toMatchObject({
    badgeIconName,
    amount: '0.12345678',
    tokenName: 'BTC',
    type: 'BUY',
  });
  expect(parsePaymentOrderToUI({ eventName, cryptoTotalAmount: null })).toMatchObject({ amount: '0', tokenName: '' });
  // Destructuring `undefined` throws, and the error is caught.
  expect(parsePaymentOrderToUI(undefined as never)).toEqual({});
});
