/** The phones' text. With `adjustsFontSizeToFit` a line that is too long takes a smaller font. */
import { StyleSheet, Text, type TextProps } from 'react-native';
import { Announcement } from './announce';

/** What has so many lines stands in a row or a card of so much height: larger letters than these would lie over others. */
const LARGEST = 1.3;

const isBold = (weight: unknown) => weight === 'bold' || Number(weight) >= 600;

/** Android knows no weights of a loaded font: it would draw a bold text in its own. */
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
