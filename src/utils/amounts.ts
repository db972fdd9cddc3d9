/**
 * Formats amounts for display, and converts between coins (such as 1.5 BTC) and base units (such as 150,000,000
 * satoshi).
 */
import { BigNumber } from 'bignumber.js';
import { USDT_PRECISION } from '@/config/constants';
import { logError } from '@/config/logging';

export type Amount = string | number | BigNumber;

/** Maximum number of decimals shown for a crypto amount. Amounts below 0.00000001 are shown as zero. */
export const CRYPTO_PRECISION = 8;
/** @public */
export const MINIMUM = 0.00000001;

const group = (digits: string) => digits.replace(/\B(?=(\d{3})+(?!\d))/g, ',');

/**
 * Formats a number with thousands separators and at most `decimals` decimals. Further decimals are cut off, not
 * rounded.
 */
function cutFraction(plain: string, decimals: number) {
  const [whole = '0', fraction = ''] = plain.split('.');
  return decimals > 0 ? `${group(whole)}.${fraction.slice(0, decimals)}` : group(whole);
}

/** Returns how many decimals to show: the larger the amount, the fewer. */
function shownDecimals(magnitude: BigNumber, precision: number) {
  if (magnitude.gte(1_000_000)) return 0;
  if (magnitude.gte(1_000) && precision >= 2) return 2;
  if (magnitude.gte(100) && precision >= 3) return 3;
  return Math.min(precision, CRYPTO_PRECISION);
}

/**
 * Formats a crypto amount. `fixed` adds ".00" to whole numbers and to zero. Other numbers are cut to at most
 * `precision` decimals and never padded with zeros.
 */
export function formatNumber(value: Amount, fixed = false, precision = 0): string {
  try {
    const decimal = new BigNumber(value);
    const magnitude = decimal.abs();
    const sign = decimal.isNegative() ? '-' : '';
    const ending = fixed && precision !== 0 ? '.00' : '';
    if (!magnitude.gte(MINIMUM)) return `0${ending}`;
    if (magnitude.isInteger()) {
      return `${sign}${magnitude.lt('1e21') ? group(magnitude.toFixed()) : magnitude.toString()}${ending}`;
    }
    return sign + cutFraction(magnitude.toFixed(), shownDecimals(magnitude, precision));
  } catch (error) {
    logError('cv_formatNumber', error);
    return value ? new BigNumber(value).toFixed(precision || 2, BigNumber.ROUND_DOWN) : '0.00';
  }
}

export function formatFloat(value: Amount | null | undefined | false, decimals = 6): string {
  if (!value) return '0.00';
  const decimal = new BigNumber(value);
  const plain = decimal.isFinite() ? decimal.toFixed() : String(value);
  return plain.includes('.') ? cutFraction(plain, decimals) : `${group(plain)}.00`;
}

export type CurrencyPattern = '0,0.00' | '0,0';

/** Formats an amount in the display currency. */
export function displayCurrency(value: Amount | null | undefined, pattern: CurrencyPattern = '0,0.00'): string {
  const decimal = new BigNumber(value || 0);
  if (!decimal.isFinite()) return '0.00';
  const cut = decimal.decimalPlaces(2, BigNumber.ROUND_DOWN);
  const text = pattern === '0,0' ? cut.toFormat(0, BigNumber.ROUND_HALF_UP) : cut.toFormat(2);
  return text.replace(/^-(?=[0.]+$)/, '');
}

const shorten = (value: BigNumber, unit: number, decimals: number) => value.div(unit).toFixed(decimals);

/** Formats an amount in short form, such as 12.34K or 2.5B. */
export function shortNumberFormat(value: Amount, decimals: number): string {
  const decimal = new BigNumber(value);
  if (decimal.lt(9999)) return formatNumber(value, true, decimals);
  if (decimal.lt(1e6)) return `${shorten(decimal, 1e3, decimals)}K`;
  if (decimal.lt(1e9)) return `${shorten(decimal, 1e6, decimals)}M`;
  if (decimal.lt(1e12)) return `${shorten(decimal, 1e9, decimals)}B`;
  return '1T+';
}

export const formatAmount = (value: Amount, precision: number, fixed = true) =>
  new BigNumber(value).gte(1000) ? shortNumberFormat(value, 2) : formatNumber(value, fixed, precision);

/** Shown in place of an amount that isn't known. */
export const UNKNOWN_AMOUNT = '-.--';

export const formattedPriceToPortfolio = (price: Amount) =>
  new BigNumber(price).gt(0) ? formatNumber(price, true, USDT_PRECISION) : UNKNOWN_AMOUNT;

/** Rounds a price change in percent to two decimals. Returns null if the price or the change is missing. */
export function parsePriceChange(change: unknown, price: Amount | null | undefined): number | null {
  if (!price || new BigNumber(price).isZero()) return null;
  if (typeof change !== 'number' && typeof change !== 'string') return null;
  return new BigNumber(change).decimalPlaces(2).toNumber() || 0;
}

/** Removes the thousands separators from a formatted number. */
export const fixNumber = (value: Amount) => String(value).replaceAll(',', '');

/** Converts base units to coins. A value with decimals is returned unchanged, because it must be in coins already. */
function unitsToCoins(value: Amount | null | undefined, decimals: number) {
  const decimal = new BigNumber(value || Number.NaN);
  if (decimal.isNaN()) return '0';
  return (decimal.isInteger() && decimals > 0 ? decimal.shiftedBy(-decimals) : decimal).toFixed();
}

/**
 * Converts coins to base units. If the amount has more decimals than the coin, the result isn't an integer: callers
 * that need one must cut off the fraction.
 */
function coinsToUnits(value: Amount | null | undefined, decimals: number) {
  const decimal = new BigNumber(value ?? Number.NaN);
  if (decimal.isNaN()) return '0';
  return (decimals > 0 ? decimal.shiftedBy(decimals) : decimal).toFixed();
}

type Decimals = number | string | null | undefined;

export const satoshiToNumber = (value?: Amount | null) => unitsToCoins(value, 8);
export const numberToSatoshi = (value?: Amount | null) => coinsToUnits(value, 8);
export const weiToNumber = (value: Amount | null | undefined, decimals?: Decimals) =>
  unitsToCoins(value, Number(decimals));
/** @public */
export const numberToWei = (value: Amount | null | undefined, decimals?: Decimals) =>
  coinsToUnits(value, Number(decimals));
export const sunToNumber = weiToNumber;
export const numberToSun = numberToWei;

export const convertTokenToCurrency = (amount: Amount, price: Amount) => new BigNumber(amount).times(price).toFixed();

export function convertCurrencyToToken(fiat: Amount, price: Amount, decimals?: number): string {
  const amount = new BigNumber(fiat);
  const unitPrice = new BigNumber(price);
  if (amount.isZero() || unitPrice.isZero()) return '0';
  const tokens = amount.div(unitPrice);
  return decimals === undefined ? tokens.toFixed() : tokens.toFixed(decimals, BigNumber.ROUND_DOWN);
}

/** Returns what an amount earns in the given number of days, at a yearly rate in percent. */
export const stakingEarning = (amount: Amount, aprPercent: Amount, days = 1) =>
  new BigNumber(amount).times(new BigNumber(aprPercent).div(100)).div(365).times(days).toString();

/** @public */
export function format(value: Amount, coin: string): Amount {
  if (coin === 'TRX') return formatNumber(value, true, 6);
  if (coin === 'BTC') return formatNumber(value, true, 8);
  return value;
}

export const formatWithPrecision = (value: Amount, shift = 0, digits = 2) =>
  new BigNumber(value)
    .shiftedBy(shift)
    .precision(digits || 2, BigNumber.ROUND_HALF_UP)
    .toFormat();

/** Returns the smallest step of a price with this number of decimals. @public */
export const increaseDecimalPrice = (decimals: number) =>
  decimals >= 1 && decimals <= 6 ? new BigNumber(1).shiftedBy(-decimals).toFixed() : '1';

/** @public */
export function convertoCoinFormatToNumber(value: Amount, decimals: Decimals, coin: string): string {
  if (coin === 'BTC') return satoshiToNumber(value);
  if (coin === 'ETH' || coin === 'BSC' || coin === 'TRX') return weiToNumber(value, decimals);
  return String(value);
}

/** @public */
export function convertoNumberToCoinFormat(value: Amount, decimals: Decimals, coin: string): string {
  if (coin === 'BTC') return numberToSatoshi(value);
  if (coin === 'ETH' || coin === 'BSC' || coin === 'TRX') return numberToWei(value, decimals);
  return String(value);
}
