/** The amount of a purchase as it is typed, in the asset or in the currency that it is paid in. */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import { ERROR_TYPES, OperationError } from '@/services/chains/errors';
import type { FiatCurrencyLimit } from '@/store/slices/buyCrypto';
import { CRYPTO_PRECISION, displayCurrency } from '@/utils/amounts';

/** Amounts are decimal texts. */
export interface QuoteEntry {
  /** Of the side that is typed: the asset's ticker or the currency's code. */
  requestedSymbol: string;
  tokenAmount: string;
  tokenSymbol: string;
  fiatAmount: string;
  fiatSymbol: string;
}

export const emptyEntry = (tokenSymbol: string, fiatSymbol: string): QuoteEntry => ({
  ...{ requestedSymbol: fiatSymbol, tokenSymbol, fiatSymbol },
  ...{ tokenAmount: '0', fiatAmount: '0' },
});

const typedField = ({ requestedSymbol, tokenSymbol }: QuoteEntry) =>
  requestedSymbol === tokenSymbol ? 'tokenAmount' : 'fiatAmount';

export const typedAmount = (entry: QuoteEntry) => entry[typedField(entry)];

export const typedDecimals = (entry: QuoteEntry, precision: number) =>
  typedField(entry) === 'tokenAmount' ? Math.min(precision, CRYPTO_PRECISION) : 2;

/** The same entry when there is no room for the key. */
export function typeKey(entry: QuoteEntry, key: string, precision: number): QuoteEntry {
  const field = typedField(entry);
  const amount = entry[field];
  const [, fraction] = amount.split('.');
  if (fraction !== undefined && (key === '.' || fraction.length >= typedDecimals(entry, precision))) return entry;
  return { ...entry, [field]: amount === '0' && key !== '.' ? key : amount + key };
}

/** Without its last character; nothing is left of the other side either when that was the only one. */
export function deleteKey(entry: QuoteEntry): QuoteEntry {
  const field = typedField(entry);
  const rest = entry[field].slice(0, -1);
  return rest ? { ...entry, [field]: rest } : { ...entry, tokenAmount: '0', fiatAmount: '0' };
}

export const isWithoutAmount = ({ tokenAmount, fiatAmount }: QuoteEntry) =>
  !(Number(tokenAmount) > 0 && Number(fiatAmount) > 0);

export const limitOf = (fiatSymbol: string, limits: readonly FiatCurrencyLimit[]) =>
  limits.find(({ fiatCurrency }) => fiatCurrency.toLowerCase() === fiatSymbol.toLowerCase());

/** Why there is no quote: the amount may be more or less than the partner takes. What isn't final may be asked again. */
export function quoteProblem(
  quoteError: string,
  { fiatAmount, fiatSymbol }: Pick<QuoteEntry, 'fiatAmount' | 'fiatSymbol'>,
  limits: readonly FiatCurrencyLimit[],
): { message: string; isFinal: boolean } {
  const limit = limitOf(fiatSymbol, limits);
  const [minAmount, maxAmount] = [Number(limit?.minAmount), Number(limit?.maxAmount)];
  const amount = new BigNumber(fiatAmount);
  if (minAmount && maxAmount && (amount.lt(minAmount) || amount.gt(maxAmount))) {
    const range = { minAmount: displayCurrency(minAmount), maxAmount: displayCurrency(maxAmount), fiatSymbol };
    return { message: t('buyCrypto.quoteOrder.rangeAlert', range), isFinal: true };
  }
  return { message: new OperationError(quoteError).message, isFinal: quoteError !== ERROR_TYPES.SIMPLEX_UNKOWN };
}
