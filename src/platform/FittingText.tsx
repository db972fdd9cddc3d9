/**
 * The phones' text component. If `adjustsFontSizeToFit` is set, a line that is too long gets a smaller font. Alerts are
 * also read out.
 */
import { StyleSheet, Text, type TextProps } from 'react-native';
import { Announcement } from './announce';

/**
 * How much the phone's setting for larger letters may enlarge a text with `numberOfLines`. Such texts are in rows and
 * cards of fixed height, where larger letters would overlap others.
 */
const LARGEST = 1.3;

const isBold = (weight: unknown) => weight === 'bold' || Number(weight) >= 600;

/**
 * Returns the bold file of the font in place of a font weight. Android ignores the weights of a loaded font, and would
 * draw a bold text in its own font.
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
        {...(props.numberOfLines && { maxFontSizeMultiplier: LARGEST })}
        {...props}
        style={own ? [style, own] : style}
      />
      {props.role === 'alert' && <Announcement>{props.children}</Announcement>}
    </>
  );
}
