import { deviceOS } from '@/platform/device';

/**
 * Returns the font size for an amount that must fit on one line. On Android the size is calculated from the length of
 * the text, because Android's own shrinking is too coarse. On other devices the size stays `base`, and the text
 * component shrinks the text.
 */
export function adjustsFontSizeToFit(base: number, width: number, factor: number, text?: string | number | null) {
  if (deviceOS !== 'android') return base;
  const length = (typeof text === 'string' && text.length) || 1;
  return Math.min(base, Math.sqrt((width * factor) / length));
}
