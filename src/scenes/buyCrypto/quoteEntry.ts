/**
 * Rules for the amount that the user types when buying crypto by card. The amount can be in crypto or in fiat currency.
 */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import { ERROR_TYPES, OperationError } from '@/services/chains/errors';
import type { FiatCurrencyLimit } from '@/store/slices/buyCrypto';
import { CRYPTO_PRECISION, displayCurrency } from '@/utils/amounts';

/**
 * The two amounts of a purchase: the user types one, and the quote gives the other. Both are decimal numbers as text,
 * such as "0.5".
 */
export interface QuoteEntry {
  /** Ticker or currency code of the amount that the user types. The other amount comes from the quote. */
  requestedSymbol: string;
  tokenAmount: string;
  tokenSymbol: string;
  fiatAmount: string;
  fiatSymbol: string;
}

export const emptyEntry = (tokenSymbol: string, fiatSymbol: string): QuoteEntry => ({
  requestedSymbol: fiatSymbol,
  tokenSymbol,
  fiatSymbol,
  tokenAmount: '0',
  fiatAmount: '0',
});

const typedField = ({ requestedSymbol, tokenSymbol }: QuoteEntry) =>
  requestedSymbol === tokenSymbol ? 'tokenAmount' : 'fiatAmount';

export const typedAmount = (entry: QuoteEntry) => entry[typedField(entry)];

export const typedDecimals = (entry: QuoteEntry, precision: number) =>
  typedField(entry) === 'tokenAmount' ? Math.min(precision, CRYPTO_PRECISION) : 2;

/**
 * Returns the entry with the key appended. Returns the same object if the key would add a second dot or too many
 * decimals.
 */
export function typeKey(entry: QuoteEntry, key: string, precision: number): QuoteEntry {
  const field = typedField(entry);
  const amount = entry[field];
  const [, fraction] = amount.split('.');
  if (fraction !== undefined && (key === '.' || fraction.length >= typedDecimals(entry, precision))) return entry;
  return { ...entry, [field]: amount === '0' && key !== '.' ? key : amount + key };
}

/** Removes the last character of the typed amount. If none is left, both amounts become zero. */
export function deleteKey(entry: QuoteEntry): QuoteEntry {
  const field = typedField(entry);
  const rest = entry[field].slice(0, -1);
  return rest ? { ...entry, [field]: rest } : { ...entry, tokenAmount: '0', fiatAmount: '0' };
}

export const isWithoutAmount = ({ tokenAmount, fiatAmount }: QuoteEntry) =>
  !(Number(tokenAmount) > 0 && Number(fiatAmount) > 0);

export const limitOf = (fiatSymbol: string, limits: readonly FiatCurrencyLimit[]) =>
  limits.find(({ fiatCurrency }) => fiatCurrency.toLowerCase() === fiatSymbol.toLowerCase());

/**
 * Returns the reason why there is no quote, such as an amount outside the partner's limits. If `isFinal` is false, a
 * retry may succeed.
 */
export function quoteProblem(
  quoteError: string,
  { fiatAmount, fiatSymbol }: Pick<QuoteEntry, 'fiatAmount' | 'fiatSymbol'>,
  limits: readonly FiatCurrencyLimit[],
): { message: string; isFinal: boolean } {
  const limit = limitOf(fiatSymbol, limits);
  const minAmount = Number(limit?.minAmount);
  const maxAmount = Number(limit?.maxAmount);
  const amount = new BigNumber(fiatAmount);
  if (minAmount && maxAmount && (amount.lt(minAmount) || amount.gt(maxAmount))) {
    const range = { minAmount: displayCurrency(minAmount), maxAmount: displayCurrency(maxAmount), fiatSymbol };
    return { message: t('buyCrypto.quoteOrder.rangeAlert', range), isFinal: true };
  }
  return { message: new OperationError(quoteError).message, isFinal: quoteError !== ERROR_TYPES.SIMPLEX_UNKOWN };
}
