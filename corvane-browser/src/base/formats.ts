/** Helpers for JSON, ids, dates, amounts and colours. */
import BigNumber from 'bignumber.js';
import dayjs from 'dayjs';
import { GWEI_PRECISION, PRECISION } from './constants';

export function isJSON(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  try {
    JSON.parse(value);
    return true;
  } catch {
    return false;
  }
}

export const getUniqID = (lowest = 1, highest = 19999) => String(lowest + Math.random() * (highest - lowest));

export interface DayGroup<Item> {
  /** The formatted date, such as "05 Mar 2026", in the wallet's language. */
  day: string;
  data: Item[];
}

/** Groups records by local day. The days have the order in which they first appear among the records. */
export function groupData<Item extends { update_at?: string | null }>(items: readonly Item[]): DayGroup<Item>[] {
  const days = new Map<string, Item[]>();
  for (const item of items) {
    const day = dayjs(item.update_at).format('DD MMM YYYY');
    const data = days.get(day);
    if (data) data.push(item);
    else days.set(day, [item]);
  }
  return [...days].map(([day, data]) => ({ day, data }));
}

/** Converts an amount of wei to gwei. */
export const gweiFormat = (value: number | string) =>
  new BigNumber(value).shiftedBy(-GWEI_PRECISION).toFormat(PRECISION);

/** Returns only the first item for each value of a field. @public */
export function arrayDistinct<Item extends object>(items: readonly Item[], field: keyof Item): Item[] {
  const seen = new Set<unknown>();
  return items.filter((item) => !seen.has(item[field]) && seen.add(item[field]));
}

/** @public */
export const getRandomColor = () =>
  `#${Array.from({ length: 6 }, () => '0123456789ABCDEF'[Math.floor(Math.random() * 16)]).join('')}`;

/** Returns a shade that contrasts with a hexadecimal colour: darker than a light colour, lighter than a dark one. */
export function getColor(color: string, ratio = 0.8): string {
  const digits = color.trim().slice(1);
  const hex = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((start) => Number.parseInt(hex.slice(start, start + 2), 16));
  if (red + green + blue === 0) return '#fff';
  const isLight = (red * 299 + green * 587 + blue * 114) / 1000 > 127;
  const factor = isLight ? 1 - ratio : 1 + ratio;
  const part = (value: number) =>
    Math.min(255, Math.round(value * factor))
      .toString(16)
      .padStart(2, '0');
  return `#${part(red)}${part(green)}${part(blue)}`;
}
