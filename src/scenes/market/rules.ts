/** How market data and ratings are read and labelled. */
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { WALLET_TOKENS_IDS } from '@/config/tokens';
import type { MarketChartPoint } from '@/store/slices/coins';
import type { AddressRating } from '@/store/slices/tokenInfo';

/** About six of the points' times, evenly spread, each with the place of its point. */
export function getLabels(points: readonly MarketChartPoint[]) {
  const step = Math.trunc(points.length / 6) || 1;
  return points.flatMap(({ hour }, index) => (index % step === 0 ? { index, hour } : []));
}

/** Prices of cents need more decimals to differ. */
export const getDecimalPlaces = (values: readonly number[]) => (Math.max(...values) < 1 ? 6 : 2);

/** What a token has gained since its launch, in percent; no finite number when nobody knows. */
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

/** Null when the user may rate now. */
export function nextRatingTime(updatedAt: AddressRating['updatedAt']) {
  const next = dayjs(Number(updatedAt)).add(DAYS_BETWEEN_RATINGS, 'day');
  return Number(updatedAt) && !next.isBefore(dayjs()) ? next : null;
}

/**
 * What is held, the wallet's own tokens and those of `extraIds`: first the wallet's own in its order, then the others in
 * that of `order`, after those that it doesn't name.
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
