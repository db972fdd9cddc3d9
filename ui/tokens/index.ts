/** The design tokens: named sizes, colours, and the size that the screen had when the app was loaded. */
import { screenSize } from '@/platform/screen';
import { adjustFontSize, fontSizesFor } from './scales';

export { theme } from './byMode';
export { Colors } from './colors';
export { ButtonSize, type ButtonSizeStep, type FontSizeStep, Spacing, type SpacingStep } from './scales';

export function portraitDimensions() {
  const { width, height } = screenSize();
  return height > width ? { width, height } : { width: height, height: width };
}

/** Size of the screen in portrait orientation. Rotating the phone doesn't change it. */
export const ScreenSize = portraitDimensions();

export const FontSize = fontSizesFor(ScreenSize.width);
export const getAdjustedFontSize = (size: number | string) => adjustFontSize(size, ScreenSize.width);

/** Screens up to this width show prices and amounts in a smaller font. */
export const MEDIUM_WIDTH = 420;

export const accountCardWidth = () => (ScreenSize.width > 640 ? 640 : 0.85 * ScreenSize.width);

/** Converts design pixels to layout units. One design pixel is one layout unit, so the number stays the same. */
export const Units = { px: (pixels: number) => pixels };
