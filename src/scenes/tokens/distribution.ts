/**
 * Calculates how the portfolio's value is distributed among the coins. Major coins have their own slice, and all other
 * assets share one slice.
 */

import { Colors } from '@ui/tokens/colors';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import others from '@/assets/pictures/others.svg';
import type { LiteralColor } from '@/config/colors';
import { t } from '@/i18n/translator';
import type { PortfolioRow } from '@/store/assetRows';
import { displayCurrency } from '@/utils/amounts';
import type { Snapshot } from '@/wallet/accounts/records';

type Item = Pick<PortfolioRow, 'id' | 'name' | 'totalPrice' | 'displayPrice' | 'displaySign' | 'icon'> &
  Partial<Pick<PortfolioRow, 'badgeLabel'>>;

export interface Slice extends Omit<Item, 'id' | 'totalPrice' | 'icon'> {
  key: string;
  icon?: Item['icon'];
  color: LiteralColor;
  /** Share of the total value in percent. A share below 1 % is set to 0.9, so that its slice stays visible. */
  price: number;
}

/**
 * Colours of the slices. Each coin that is listed here by its name has its own slice. `OTHERS` is the slice of all
 * other assets, and `NO_CRYPTO` the ring of an empty portfolio.
 */
type ChartColors = Readonly<Record<string, LiteralColor>> & Record<'OTHERS' | 'NO_CRYPTO', LiteralColor>;

/** Returns the rows with values in this currency. Values in another currency can't be compared with the total. */
export const countedIn = (list: readonly PortfolioRow[], currency?: string) =>
  list.filter((row) => row.currency === currency);

export function definePercentage(total: number, part: number): number {
  if (!total || !part) return 0;
  const share = (100 * part) / total;
  if (share < 1) return 0.9;
  return share > 99.99 && share < 100 ? 99.99 : Math.min(share, 100);
}

export function parsePieChart(list: readonly Item[], total: number, colors: ChartColors): Slice[] {
  if (!total) {
    return [{ key: 'pie-no-crypto', name: '', price: 1, displayPrice: '0', displaySign: '', color: colors.NO_CRYPTO }];
  }
  const isMajor = ({ name }: Item) => Object.hasOwn(colors, name);
  const rest = list.filter((item) => !isMajor(item));
  const restTotal = BigNumber.sum(0, ...rest.map(({ totalPrice }) => totalPrice));
  return [
    ...list.filter(isMajor).map(({ id, name, totalPrice, displayPrice, displaySign, icon, badgeLabel }) => ({
      key: `pie-${id}`,
      name,
      displayPrice,
      displaySign,
      icon,
      badgeLabel,
      price: definePercentage(total, totalPrice),
      color: colors[name] as LiteralColor,
    })),
    {
      key: 'pie-0',
      name: t('distribution.others'),
      displayPrice: displayCurrency(restTotal),
      displaySign: rest.find(({ displaySign }) => displaySign)?.displaySign ?? '',
      icon: others,
      price: definePercentage(total, restTotal.toNumber()),
      color: colors.OTHERS,
    },
  ];
}

/** Returns the slices for the legend, the largest first. Empty slices are left out. */
export const captionsList = (slices: readonly Slice[]) =>
  slices.filter(({ price }) => price > 0).sort((one, other) => other.price - one.price);

// --- The portfolio's value on each day ---

type Time = Date | number | string;

/** @public */
export const formatDate = (date: Time) => dayjs(date).format('YYYY-MM-DDTHH:mm:ss');

/** @public */
export const roundDate = (date: Time) => formatDate(dayjs(date).startOf('day').toDate());

/** Returns the start, and the same time on each following day until the end. @public */
export function generateArray(start: Time, end: Time): string[] {
  const days = Math.max(dayjs(end).diff(start, 'day'), 0);
  return Array.from({ length: days + 1 }, (_, day) => formatDate(dayjs(start).add(day, 'day').toDate()));
}

/**
 * Returns the total value of all assets on each day. For each asset, the last snapshot of the day counts. A day without
 * snapshots has the same value as the day before. @public
 */
export function generateDataFrame(
  start: Time,
  end: Time,
  snapshots: readonly Pick<Snapshot, 'assetId' | 'totalPrice' | 'updated_at'>[],
): number[] {
  const sums = new Map<string, number>();
  const counted = new Set<string>();
  for (const { assetId, totalPrice, updated_at } of [...snapshots].sort((a, b) => b.updated_at - a.updated_at)) {
    const day = roundDate(updated_at);
    if (counted.has(`${assetId} ${day}`)) continue;
    counted.add(`${assetId} ${day}`);
    sums.set(day, (sums.get(day) ?? 0) + totalPrice);
  }
  let last = 0;
  return generateArray(start, end).map((date) => {
    last = sums.get(roundDate(date)) || last;
    return last;
  });
}

type TwoColors = readonly [LiteralColor, LiteralColor];

/** @public */
export const getSelectorColors = <Value>(value: Value, colors: TwoColors, selected: Value): TwoColors =>
  value === selected ? colors : [Colors.dusk, Colors.dusk];

/** Start of a horizontal gradient. `POS_ONE` is its end. @public */
export const POS_ZERO = { x: 0, y: 0 };
/** @public */
export const POS_ONE = { x: 1, y: 0 };
