/** Rules for the labels of price charts, for token ratings and for the order of balances. */
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { WALLET_TOKENS_IDS } from '@/config/tokens';
import type { MarketChartPoint } from '@/store/slices/coins';
import type { AddressRating } from '@/store/slices/tokenInfo';

/** Returns about six time labels, evenly spread over the chart, each with the index of its point. */
export function getLabels(points: readonly MarketChartPoint[]) {
  const step = Math.trunc(points.length / 6) || 1;
  return points.flatMap(({ hour }, index) => (index % step === 0 ? { index, hour } : []));
}

/**
 * Returns how many decimals the price labels need. If all prices are below 1, they need more decimals, because with two
 * they would look the same.
 */
export const getDecimalPlaces = (values: readonly number[]) => (Math.max(...values) < 1 ? 6 : 2);

/**
 * Returns how much a token's price has risen since its launch, in percent. Returns "NaN" if the initial price is
 * unknown.
 */
export const getROI = (initialPrice: number | undefined, price: number) =>
  new BigNumber(price)
    .div(initialPrice ?? Number.NaN)
    .minus(1)
    .times(100)
    .toFixed(2);

export const snakeToCamelCase = (text: string) =>
  text
    .split('_')
    .map((word, index) => (index === 0 ? word : word.charAt(0).toUpperCase() + word.slice(1).toLowerCase()))
    .join('');

const DAYS_BETWEEN_RATINGS = 10;

/** Returns when the user can rate the token again, or null if that is possible now. */
export function nextRatingTime(updatedAt: AddressRating['updatedAt']) {
  const next = dayjs(Number(updatedAt)).add(DAYS_BETWEEN_RATINGS, 'day');
  return Number(updatedAt) && !next.isBefore(dayjs()) ? next : null;
}

/**
 * Returns the assets to list: those with a balance, the wallet's own tokens, and those whose id is in `extraIds`. They
 * are listed in this order:
 * - the wallet's own tokens, in a fixed order
 * - assets that are missing from `order`
 * - all other assets, in the same order as in `order`
 * @public
 */
export function orderBalancesV2<Row extends { id: string; balance: string | number }>(
  balances: readonly (Row | null | undefined)[],
  extraIds: readonly string[],
  order: readonly string[],
): Row[] {
  const isOwn = ({ id }: Row) => WALLET_TOKENS_IDS.includes(id);
  const kept = balances.filter((row): row is Row =>
    Boolean(row && (Number(row.balance) > 0 || isOwn(row) || extraIds.includes(row.id))),
  );
  const sortBy = (ids: readonly string[], rows: Row[]) =>
    rows.sort((one, other) => ids.indexOf(one.id) - ids.indexOf(other.id));
  return [
    ...sortBy(WALLET_TOKENS_IDS, kept.filter(isOwn)),
    ...sortBy(
      order,
      kept.filter((row) => !isOwn(row)),
    ),
  ];
}

/** @public */
export const parseFixedTokens = (tokens: readonly { id: string; name: string }[]) =>
  tokens.map(({ id, name }) => ({ name, balance: 0, id }));
