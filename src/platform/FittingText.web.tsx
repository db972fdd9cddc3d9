/** A browser cannot shrink a text to its line by itself. */
import { useLayoutEffect, useRef } from 'react';
import { Text, type TextProps } from 'react-native';

export function FittingText({ adjustsFontSizeToFit, minimumFontScale = 0, ...props }: TextProps) {
  return adjustsFontSizeToFit ? <ShrinkingText minimumFontScale={minimumFontScale} {...props} /> : <Text {...props} />;
}

function ShrinkingText({ minimumFontScale, ...props }: TextProps & { minimumFontScale: number }) {
  const text = useRef<Text>(null);

  useLayoutEffect(() => {
    const element = text.current as unknown as HTMLElement;
    const shrink = () => {
      element.style.fontSize = '';
      const scale = Math.max(element.clientWidth / element.scrollWidth, minimumFontScale);
      if (scale < 1) element.style.fontSize = `${Number.parseFloat(getComputedStyle(element).fontSize) * scale}px`;
    };
    const observer = new ResizeObserver(shrink);
    observer.observe(element);
    shrink();
    return () => observer.disconnect();
  });

  return <Text ref={text} {...props} />;
}
