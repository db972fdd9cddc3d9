import { deviceOS } from '@/platform/device';

/**
 * The font size of an amount that must fit one line. Android shrinks texts too coarsely, so there the size follows
 * from the length; elsewhere the text itself shrinks to its line.
 */
export function adjustsFontSizeToFit(base: number, width: number, factor: number, text?: string | number | null) {
  if (deviceOS !== 'android') return base;
  const length = (typeof text === 'string' && text.length) || 1;
  return Math.min(base, Math.sqrt((width * factor) / length));
}
