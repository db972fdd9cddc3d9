/** Named sizes of spaces, buttons and fonts, in layout units. */
export const Spacing = {
  none: 0,
  tiny: 2,
  xsmall: 4,
  small: 8,
  xaverage: 12,
  average: 14,
  medium: 16,
  xmedium: 18,
  big: 24,
  large: 32,
  xlarge: 40,
  huge: 48,
} as const;

export const ButtonSize = { xsmall: 20, small: 28, average: 39, medium: 42, big: 45, large: 50, xlarge: 64 } as const;

/** Font sizes before `adjustFontSize` adapts them to the screen. */
const fontSizes = {
  micro: 8,
  xtiny: 9,
  mediumTiny: 10,
  tiny: 11,
  button: 12,
  xsmall: 12,
  smaller: 14,
  small: 16,
  average: 18,
  medium: 24,
  xlarge: 29,
  xmedium: 32,
  large: 36,
  xhuge: 44,
  huge: 54,
} as const;

/**
 * Maximum screen width that `adjustFontSize` uses. The function's formula enlarges fonts up to a width of 450 and
 * shrinks them beyond that, down to 0 at 900. Without this limit, tablets would show tiny texts.
 */
const MAX_WIDTH = 600;

/** Adapts a font size to the screen, whose shorter side is `side`. Fractions of `size` are dropped. */
export function adjustFontSize(size: number | string, side: number): number {
  const width = Math.min(side, MAX_WIDTH);
  return (Math.trunc(Number(size)) * width * (1.8 - 0.002 * width)) / 400;
}

export const fontSizesFor = (side: number) =>
  Object.fromEntries(Object.entries(fontSizes).map(([name, size]) => [name, adjustFontSize(size, side)])) as Record<
    keyof typeof fontSizes,
    number
  >;

export type SpacingStep = keyof typeof Spacing;
export type ButtonSizeStep = keyof typeof ButtonSize;
export type FontSizeStep = keyof typeof fontSizes;
