import { deviceOS } from '@/platform/device';

/** A cell of 100 by 24. Android shrinks texts too coarsely, so there the size of a long value follows from its length. */
export function earningsFontSize(value: string | number, sizes: { small: number; medium: number }) {
  const fitting = Math.sqrt((100 * 24) / String(value).length);
  return deviceOS === 'android' && fitting < sizes.small ? fitting : sizes.medium;
}
