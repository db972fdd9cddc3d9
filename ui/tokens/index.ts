/** The design tokens: named scales, the screen's size when the wallet was loaded, and colours by role. */
import { screenSize } from '@/platform/screen';
import { adjustFontSize, fontSizesFor } from './scales';

export { theme } from './byMode';
export { Colors } from './colors';
export { ButtonSize, type ButtonSizeStep, type FontSizeStep, Spacing, type SpacingStep } from './scales';

export function portraitDimensions() {
  const { width, height } = screenSize();
  return height > width ? { width, height } : { width: height, height: width };
}

/** Turning the phone later changes nothing. */
export const ScreenSize = portraitDimensions();

export const FontSize = fontSizesFor(ScreenSize.width);
export const getAdjustedFontSize = (size: number | string) => adjustFontSize(size, ScreenSize.width);

/** Up to this width prices and amounts take a smaller font step. */
export const MEDIUM_WIDTH = 420;

export const accountCardWidth = () => (ScreenSize.width > 640 ? 640 : 0.85 * ScreenSize.width);

/** Design pixels to layout units. Designs are made at the size of the screen itself, so nothing is scaled. */
export const Units = { px: (pixels: number) => pixels };
