/** Text elements and their fonts. */
import type { TextStyle } from 'react-native';
import { deviceOS } from '@/platform/device';
import { FittingText } from '@/platform/FittingText';
import type { Theme } from '../theme';
import { Colors, FontSize, type FontSizeStep, type SpacingStep } from '../tokens';
import { background, textColor } from './colors';
import { type Length, step, toLength } from './lengths';
import { type Layer, styled } from './styled';

export const RUBIK = {
  light: 'Rubik-Light',
  regular: 'Rubik-Regular',
  medium: 'Rubik-Medium',
  bold: 'Rubik-Bold',
  black: 'Rubik-Black',
};

/**
 * Gives centred lines about the same length, so that no single word is left on the last line. Has an effect only when
 * the wallet runs in a web browser.
 */
const balanced = { textWrapStyle: 'balance' } as TextStyle;

/**
 * The order of these rules matters: `styled` runs them as written here, not in the order of the
 * caller's properties, and a later one overwrites what an earlier one set. Defaults go through the
 * same rules, so a text without properties gets Rubik-Medium in the size `small`.
 */
export const text = {
  defaults: { font: 'medium', size: 'small' },
  fixed: textColor.fixed,
  rules: {
    ...textColor.rules,
    font: (name: keyof typeof RUBIK) => ({ fontFamily: RUBIK[name] }),
    flex: (flex: number) => ({ flex }),
    size: (name: FontSizeStep) => ({ fontSize: FontSize[name] }),
    // Has to come after `font`, because the default of `font` still applies: `<Text light>` first
    // gets Rubik-Medium, then Rubik-Light from here. The same holds for the other font flags
    // below.
    light: (_: true) => ({ fontFamily: RUBIK.light }),
    medium: (_: true) => ({ fontFamily: RUBIK.medium }),
    montserratMedium: (_: true) => ({ fontFamily: 'Montserrat-Medium' }),
    montserratBold: (_: true) => ({ fontFamily: 'Montserrat-Bold' }),
    montserratRegular: (_: true) => ({ fontFamily: 'Montserrat-Regular' }),
    padding: (padding: number) => ({ padding }),
    // Runs after `padding` and so refines it: `padding={4} paddingLeft={10}` gives 10 on the left
    // and 4 on the other sides.
    paddingLeft: (paddingLeft: number) => ({ paddingLeft }),
    paddingVertical: (paddingVertical: number) => ({ paddingVertical }),
    paddingRight: (paddingRight: number) => ({ paddingRight }),
    weight: (fontWeight: NonNullable<TextStyle['fontWeight']>) => ({ fontWeight }),
    marginY: (marginVertical: number) => ({ marginVertical }),
    marginX: (marginHorizontal: number) => ({ marginHorizontal }),
    align: (textAlign: NonNullable<TextStyle['textAlign']>) => ({
      textAlign,
      ...(textAlign === 'center' && balanced),
    }),
    // If several of these colour flags are set, the last one listed wins: `success` over
    // `greyBlue` over `secondary`.
    secondary: (_: true) => ({ color: Colors.secondaryText }),
    greyBlue: (_: true) => ({ color: Colors.greyBlue }),
    success: (_: true) => ({ color: Colors.green }),
    lineHeight: (lineHeight: number) => ({ lineHeight }),
    letterSpacing: (letterSpacing: number) => ({ letterSpacing }),
    marginBottom: (marginBottom: number) => ({ marginBottom }),
    marginTop: (name: SpacingStep) => ({ marginTop: step(name) }),
    marginRight: (name: SpacingStep) => ({ marginRight: step(name) }),
    // Runs after the rules for single margins and so replaces them: `margin={4} marginBottom={10}`
    // gives 4 on all four sides.
    margin: (margin: number) => ({ margin }),
    position: (position: 'absolute' | 'relative') => ({ position }),
    top: (value: Length) => ({ top: toLength(value) }),
    ...background.rules,
    opacity: (opacity: number) => ({ opacity }),
    textTransform: (textTransform: NonNullable<TextStyle['textTransform']>) => ({ textTransform }),
  },
} satisfies Layer;

export const Text = styled(FittingText, text);

export const Title = styled(FittingText, {
  fixed: { fontFamily: RUBIK.medium, color: 'white', fontWeight: '700', fontSize: FontSize.medium },
});
export const BoldText = styled(FittingText, {
  fixed: { fontFamily: RUBIK.medium, fontSize: 18, lineHeight: 36, color: Colors.primaryText },
});
/**
 * `small` has to lower the line height along with the font size, because the fixed line height of
 * 11 would otherwise stay.
 */
export const SectionTitle = styled(FittingText, {
  fixed: ({ common }: Theme) => ({
    fontFamily: RUBIK.medium,
    fontSize: 11,
    lineHeight: 11,
    letterSpacing: 0.6,
    color: common.quietText,
  }),
  rules: { small: (_: true) => ({ fontSize: 8, lineHeight: 8 }) },
});

const regular = {
  fixed: {
    paddingTop: 10,
    fontFamily: RUBIK.regular,
    fontWeight: '100',
    fontSize: 13,
    lineHeight: 20,
    color: Colors.primaryText,
  },
} satisfies Layer;
export const RegularText = styled(FittingText, regular);
/**
 * The second layer replaces only the font size, 12 instead of 13. The line height of 20 and
 * everything else still come from `regular`, so changes there reach both texts.
 */
export const SmallRegText = styled(FittingText, regular, { fixed: { fontSize: 12 } });
export const VersionText = styled(FittingText, {
  fixed: ({ common }: Theme) => ({
    fontFamily: RUBIK.regular,
    fontSize: 14,
    letterSpacing: 0.6,
    color: common.quietText,
    padding: 20,
    alignSelf: 'center',
  }),
});
export const SummaryInfo = styled(FittingText, {
  fixed: ({ common }: Theme) => ({ fontFamily: RUBIK.regular, color: common.quietText, fontWeight: '500' }),
});

/**
 * Returns the font size with which a text fills a box of this size. Only Android needs the calculation: elsewhere
 * `adjustsFontSizeToFit` shrinks the text.
 */
export function _adjustsFontSizeToFit(width: number, height: number, text: string, sizes: { xhuge?: number }) {
  // Treats each character as a square and takes the side of that square: 30 characters in a box of
  // 300 by 100 give the root of 1000, about 31.6. For an empty text the division yields Infinity,
  // which ends up as `xhuge` below.
  const size = deviceOS === 'android' ? Math.sqrt((width * height) / text.length) : sizes.xhuge;
  // A size that reaches `FontSize.large` isn't used as it is but jumps to `FontSize.xhuge`, as
  // does a missing `sizes.xhuge`.
  return size !== undefined && size < FontSize.large ? size : FontSize.xhuge;
}
