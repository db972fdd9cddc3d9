import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

/** A browser does not fit text by itself: the line is measured at its own size, then drawn as much smaller as it must. */
export function FittedText({ style, minimumFontScale = 0.1, ...text }: TextProps) {
  const line = useRef<Text>(null);
  const { fontSize = 14 } = StyleSheet.flatten(style) ?? {};

  useLayoutEffect(() => {
    const element = line.current as unknown as HTMLElement;
    const content = document.createRange();
    content.selectNodeContents(element);
    element.style.fontSize = `${fontSize}px`;
    const scale = Math.min(1, (element.clientWidth - 0.5) / content.getBoundingClientRect().width || 1);
    if (scale < 1) element.style.fontSize = `${Math.floor(fontSize * Math.max(scale, minimumFontScale) * 10) / 10}px`;
  });

  return <Text ref={line} numberOfLines={1} {...text} style={[{ flexShrink: 1 }, style]} />;
}
