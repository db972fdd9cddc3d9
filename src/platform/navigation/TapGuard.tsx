import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

const DOUBLE_TAP = 250;

const listeners = new Set<() => void>();
/**
 * Calls the listener each time new content begins to accept taps. From then on, taps can't reach the content that was
 * shown before.
 */
export const onTappable = (listener: () => void) => void listeners.add(listener);
const notify = () => {
  for (const listener of listeners) listener();
};

interface Props {
  /**
   * Whether this is the first content after the start of the app. Then taps are accepted immediately, because no
   * earlier tap can be meant for other content.
   */
  isFirst?: boolean;
  children: ReactNode;
}

/**
 * Ignores taps for a moment after its content appears, so that the second tap of a double tap doesn't land on the new
 * content.
 */
export function TapGuard({ isFirst = false, children }: Props) {
  const [isOpen, setOpen] = useState(isFirst);
  useEffect(() => {
    const timer = setTimeout(() => {
      setOpen(true);
      notify();
    }, DOUBLE_TAP);
    return () => clearTimeout(timer);
  }, []);
  return <View style={[styles.fill, { pointerEvents: isOpen ? 'auto' : 'none' }]}>{children}</View>;
}

/**
 * Whether a screen was closed a moment ago. `count` is the number of open screens. Meanwhile the caller ignores taps,
 * so that the second tap of a double tap doesn't land on the screen below.
 */
export function useHasJustLeft(count: number): boolean {
  const [seen, setSeen] = useState({ count, hasLeft: false });
  if (seen.count !== count) setSeen({ count, hasLeft: count < seen.count });
  useEffect(() => {
    if (!seen.hasLeft) return;
    const timer = setTimeout(() => {
      setSeen({ count, hasLeft: false });
      notify();
    }, DOUBLE_TAP);
    return () => clearTimeout(timer);
  }, [seen.hasLeft, count]);
  return seen.hasLeft;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
