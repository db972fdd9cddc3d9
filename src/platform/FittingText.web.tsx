/**
 * The text component in a browser. Adds two features of phones that browsers lack: text that shrinks to fit its line,
 * and text that is shortened in the middle.
 */
import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

export function FittingText({ adjustsFontSizeToFit, minimumFontScale, ellipsizeMode, ...props }: TextProps) {
  if (adjustsFontSizeToFit) return <ShrinkingText minimumFontScale={minimumFontScale} {...props} />;
  if (ellipsizeMode === 'middle' && typeof props.children === 'string') return <MiddleCutText {...props} />;
  return <Text {...props} />;
}

function ShrinkingText({ minimumFontScale = 0, ...props }: TextProps) {
  const text = useRef<Text>(null);
  const { fontSize = 14 } = StyleSheet.flatten(props.style) ?? {};

  useLayoutEffect(() => {
    const element = text.current as unknown as HTMLElement;
    const ownSize = `${fontSize}px`;
    let fittedWidth: number | undefined;
    // Changes no style if the text fits. Long lists contain hundreds of these texts, and every change makes the browser
    // compute the layout of the page again.
    const shrink = () => {
      if (element.clientWidth === fittedWidth) return;
      if (element.style.fontSize && element.style.fontSize !== ownSize) element.style.fontSize = ownSize;
      const { clientWidth, scrollWidth } = element;
      if (scrollWidth > clientWidth) {
        element.style.fontSize = `${fontSize * Math.max((clientWidth - 1) / scrollWidth, minimumFontScale)}px`;
      }
      fittedWidth = element.clientWidth;
    };
    const observer = new ResizeObserver(shrink);
    // The observer also calls `shrink` for the initial size, before the text is first painted.
    observer.observe(element);
    return () => observer.disconnect();
  });

  return <Text ref={text} {...props} style={[props.style, styles.unclipped]} />;
}

const TAIL = 6;
/** A non-breaking space. Browsers remove ordinary spaces at the end of a line. */
const BLANK = '\u00a0';
const keepBlanks = (text: string) => text.replaceAll(' ', BLANK);

function MiddleCutText({ children, style, ...props }: TextProps) {
  const text = keepBlanks(String(children));
  // A space directly after the cut would look like a gap. So it is moved to the first part, whose end is hidden.
  const cut = text.slice(0, -TAIL).length + (text.at(-TAIL) === BLANK ? 1 : 0);
  return (
    <Text {...props} style={[style, styles.parts]}>
      <Text numberOfLines={1} style={styles.head}>
        {text.slice(0, cut)}
      </Text>
      {text.slice(cut)}
    </Text>
  );
}

const styles = StyleSheet.create({
  /**
   * For a text that fits its line. Clipping isn't necessary then, and every clipped element slows down the browser in
   * long lists.
   */
  unclipped: { overflow: 'visible', minWidth: 0 },
  parts: { display: 'flex' },
  head: { flexShrink: 1 },
});
