import { deviceOS } from '@/platform/device';

/**
 * Returns the font size for a value in a cell of 100 by 24. Android can shrink a long text automatically, but only in
 * large steps. So there the font size of a long value is calculated from its length.
 */
export function earningsFontSize(value: string | number, sizes: { small: number; medium: number }) {
  const fitting = Math.sqrt((100 * 24) / String(value).length);
  return deviceOS === 'android' && fitting < sizes.small ? fitting : sizes.medium;
}
