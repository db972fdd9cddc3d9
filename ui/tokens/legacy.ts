/** The design tokens of the legacy kit, defined by how they differ from the current ones. */
import { screenSize } from '@/platform/screen';
import { byMode, theme as currentTheme } from './byMode';
import { Colors as currentColors } from './colors';
import { adjustFontSize, ButtonSize as buttonSizes, fontSizesFor, Spacing as spacing } from './scales';

export { Units } from './index';

/**
 * Returns a shallow copy of the table without the given keys. `Object.fromEntries` loses the key
 * names, hence the cast. As `keys` must exist in the table, removing a token from the current ones
 * is a type error here until its name is taken off the list.
 */
const without = <Table extends object, Key extends keyof Table>(table: Table, ...keys: Key[]) =>
  Object.fromEntries(Object.entries(table).filter(([key]) => !keys.includes(key as Key))) as Omit<Table, Key>;

/**
 * The same in portrait and landscape: 360 for a screen of 800 by 360.
 */
const shorterSide = () => {
  const { width, height } = screenSize();
  return Math.min(width, height);
};

/**
 * Keeps the orientation that the screen had on loading, with no swap to portrait.
 */
export const ScreenSize = screenSize();
export const Spacing = without(spacing, 'xmedium');
export const ButtonSize = without(buttonSizes, 'xlarge');
/**
 * Computed once on loading, whereas `getAdjustedFontSize` reads the screen on each call.
 */
export const FontSize = without(fontSizesFor(shorterSide()), 'mediumTiny', 'xmedium');
export const getAdjustedFontSize = (size: number | string) => adjustFontSize(size, shorterSide());

/**
 * Uses the width of the moment, so the result can change on rotation: 320 at a width of 400, but
 * 640 at 800.
 */
export function accountCardWidth() {
  const { width } = screenSize();
  return width > 640 ? 640 : 0.8 * width;
}

// biome-ignore format: one list
export const Colors = {
  ...without(
    currentColors,
    'black', 'blueComplementary', 'selectedCoin', 'solidYellow', 'orangeGradient', 'redGradient', 'blueGradient',
    'darkBlueGradient', 'violetGradient', 'rejectGradient', 'darkBlueGray', 'darkButtonBray', 'gradientPink',
    'gradientPurple', 'pinDigit', 'cardLabels', 'grayLiteBorder', 'transactionDetailInfo', 'transferBadgeColor',
    'swapBadgeColor', 'freezeBadgeColor', 'unfreezeBadgeColor', 'voteBadgeColor', 'cardBackground', 'cardText',
    'statsText',
  ),
  greyBlue: '#9c9eb9',
  secondaryText: '#66688F',
  weirdGreen: '#3fe77b',
  watermelon: '#ff4465',
} as const;

/**
 * The entries after the spread replace the current ones, so their order matters.
 */
export const theme = {
  ...without(currentTheme, 'biometry', 'fingerprint', 'faceId'),
  secondaryText: byMode('#000', '#66688F'),
  buttonGradient: currentTheme.primaryGradient,
};
