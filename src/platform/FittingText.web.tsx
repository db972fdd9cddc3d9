/** What a browser's texts cannot do by themselves: shrink to their line, and be cut in the middle. */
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
    // Long lists hold hundreds of these. A text that fits changes nothing, so that the page is laid out once for all.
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
    // It reports the first size, too, before anything is painted.
    observer.observe(element);
    return () => observer.disconnect();
  });

  return <Text ref={text} {...props} style={[props.style, styles.unclipped]} />;
}

const TAIL = 6;
/** A line drops blanks at its end. */
const BLANK = '\u00a0';
const keepBlanks = (text: string) => text.replaceAll(' ', BLANK);

function MiddleCutText({ children, style, ...props }: TextProps) {
  const text = keepBlanks(String(children));
  // A blank after the cut would look like a gap.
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
  /** It needs no clipping once it fits, and each clipped area costs the browser dearly in long lists. */
  unclipped: { overflow: 'visible', minWidth: 0 },
  parts: { display: 'flex' },
  head: { flexShrink: 1 },
});
