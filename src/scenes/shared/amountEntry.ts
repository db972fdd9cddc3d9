/** Handles the keypad for amounts. Keeps the amount as typed, and converts it to the amount of the token to send. */
import { BigNumber } from 'bignumber.js';
import { CRYPTO_PRECISION, convertCurrencyToToken, convertTokenToCurrency } from '@/utils/amounts';

export interface EnteredAmount {
  /** The amount on the screen, in the token or in the display currency. Digits with at most one decimal point. */
  amount: string;
  /** The same amount, converted to the token. */
  amountToSend: string;
}

interface Token {
  precision: number;
  price: number;
}

export const NO_AMOUNT: EnteredAmount = { amount: '0', amountToSend: '0' };

const decimalsOf = (amount: string) => amount.split('.')[1]?.length ?? 0;

const enter = (amount: string, isFiat: boolean, { price, precision }: Token): EnteredAmount => ({
  amount,
  amountToSend: isFiat ? convertCurrencyToToken(amount, price, precision) : amount,
});

export function typeKey(entered: EnteredAmount, key: string, isFiat: boolean, token: Token): EnteredAmount {
  const { amount } = entered;
  const isFull = decimalsOf(amount) >= Math.min(token.precision, CRYPTO_PRECISION);
  if (amount.includes('.') && (isFull || key === '.')) return entered;
  return enter(amount === '0' && key !== '.' ? key : amount + key, isFiat, token);
}

/**
 * Deletes the last digit. The user can type at most 8 decimals, but an amount that was set as a share of the balance
 * can have more. In that case, the first press removes all decimals after the seventh.
 */
export function deleteKey({ amount }: EnteredAmount, isFiat: boolean, token: Token): EnteredAmount {
  if (amount.length === 1) return NO_AMOUNT;
  const surplus = decimalsOf(amount) > CRYPTO_PRECISION ? decimalsOf(amount) - CRYPTO_PRECISION + 1 : 1;
  return enter(amount.slice(0, -surplus), isFiat, token);
}

export function shareOfBalance(
  fraction: number,
  isFiat: boolean,
  { value, precision, price }: Token & { value: string },
): EnteredAmount {
  const amountToSend = new BigNumber(value).times(fraction).toFixed(precision, BigNumber.ROUND_HALF_UP);
  if (!isFiat) return { amount: amountToSend, amountToSend };
  const worth = new BigNumber(convertTokenToCurrency(amountToSend, price));
  return { amount: worth.decimalPlaces(precision, BigNumber.ROUND_DOWN).toFixed(), amountToSend };
}
