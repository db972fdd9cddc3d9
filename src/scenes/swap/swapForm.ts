/**
 * The two amounts of the swap form. The user types either of them, and the other is calculated from the price. Both are
 * checked against the balance and the exchange's limits.
 */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import { cutAmount, getMaxPrecision, getYouGetAmount, getYouPayAmount } from '@/services/swap/arithmetic';
import type { SwapPrices } from '@/store/slices/swap';
import { formatNumber } from '@/utils/amounts';

export type Side = 'youPay' | 'youGet';

export interface Entry {
  /** The side whose amount the user typed. */
  side: Side;
  text: string;
}

export const NOTHING: Entry = { side: 'youPay', text: '0' };

const decimalsOf = (amount: string) => amount.split('.')[1]?.length ?? 0;

/** Returns the amount after the user pressed a key. `amount` is the text before that. */
export function typeKey(amount: string, key: string, precision: number): string {
  const isFull = amount.includes('.') && decimalsOf(amount) >= getMaxPrecision(precision);
  if (isFull || (key === '.' && amount.includes('.'))) return amount;
  return amount === '0' && key !== '.' ? key : amount + key;
}

export const deleteKey = (amount: string) => (amount.length > 1 ? amount.slice(0, -1) : '0');

export const shareOf = (available: string, share: number, precision: number) =>
  new BigNumber(available).times(share).toFixed(getMaxPrecision(precision), BigNumber.ROUND_DOWN);

interface Assets {
  base: { abbr: string; precision: number };
  quote: { precision: number };
}

export function amountsOf(
  { side, text }: Entry,
  { price, providerTiers }: SwapPrices,
  { base, quote }: Assets,
): Record<Side, string> {
  return side === 'youPay'
    ? { youPay: text, youGet: cutAmount(getYouGetAmount(text, price, providerTiers), quote.precision) }
    : {
        youPay: new BigNumber(text).gt(0)
          ? cutAmount(getYouPayAmount(text, price, providerTiers), base.precision)
          : '0',
        youGet: text,
      };
}

/**
 * Returns an error message if the amount paid exceeds the balance or the exchange's maximum. Otherwise, returns an
 * empty text.
 */
export function findExcess(amount: string, available: string, { maxAmountPay }: SwapPrices, { base }: Assets): string {
  if (new BigNumber(amount).gt(available)) return t('swap.alert.notEnoughBalance');
  if (!new BigNumber(maxAmountPay).lt(amount)) return '';
  const shown = formatNumber(maxAmountPay, false, base.precision || 6);
  return t('swap.alert.maxValue', { amount: shown, token: base.abbr });
}

/** Returns whether the typed amounts reach the exchange's minimum. Returns false while the minimum isn't known. */
export function reachesMinimum({ youPay, youGet }: Record<Side, string>, side: Side, prices: SwapPrices) {
  const { minAmountPay, minAmountGet } = prices;
  const isKnown = new BigNumber(minAmountPay).gt(0) && new BigNumber(minAmountGet).gt(0);
  return (
    isKnown && new BigNumber(youPay).gte(minAmountPay) && (side === 'youPay' || new BigNumber(youGet).gte(minAmountGet))
  );
}
