/**
 * The text component on phones. With `adjustsFontSizeToFit`, a line that is too long gets a smaller font. Texts with
 * the role `alert` are also read aloud by the screen reader.
 */
import { StyleSheet, Text, type TextProps } from 'react-native';
import { Announcement } from './announce';

/**
 * Maximum factor by which the phone's font size setting enlarges a text with `numberOfLines`. Such texts are in rows
 * and cards of fixed height, where larger text would overlap.
 */
const LARGEST = 1.3;

const isBold = (weight: unknown) => weight === 'bold' || Number(weight) >= 600;

/**
 * Returns the style for a font with a `fontWeight`: bold weights are replaced by the bold font file. Android ignores
 * the weights of fonts that the app loads, and would draw bold text in the phone's default font.
 */
function fontOf({ fontFamily, fontWeight }: { fontFamily?: string; fontWeight?: unknown }) {
  if (!fontFamily || !fontWeight) return;
  return { fontFamily: isBold(fontWeight) ? fontFamily.replace(/-.*/, '-Bold') : fontFamily, fontWeight: undefined };
}

export function FittingText({ style, ...props }: TextProps) {
  const own = fontOf(StyleSheet.flatten(style) ?? {});
  return (
    <>
      <Text
        maxFontSizeMultiplier={props.numberOfLines ? LARGEST : undefined}
        {...props}
        style={own ? [style, own] : style}
      />
      {props.role === 'alert' && <Announcement>{props.children}</Announcement>}
    </>
  );
}
