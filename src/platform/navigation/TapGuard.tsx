import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

const DOUBLE_TAP = 250;

const listeners = new Set<() => void>();
/** Hears of everything that takes taps from now on: what stood there before is out of reach by then. */
export const onTappable = (listener: () => void) => void listeners.add(listener);
const tell = () => {
  for (const listener of listeners) listener();
};

interface Props {
  /** Nothing stood there before. */
  isFirst?: boolean;
  children: ReactNode;
}

/** What has just appeared takes no taps: the second of two quick ones was meant for what stood there before. */
export function TapGuard({ isFirst = false, children }: Props) {
  const [isOpen, setOpen] = useState(isFirst);
  useEffect(() => {
    const timer = setTimeout(() => {
      setOpen(true);
      tell();
    }, DOUBLE_TAP);
    return () => clearTimeout(timer);
  }, []);
  return <View style={[styles.fill, { pointerEvents: isOpen ? 'auto' : 'none' }]}>{children}</View>;
}

/** Nor does what stood below: whether one of so many screens has left a moment ago. */
export function useHasJustLeft(count: number): boolean {
  const [seen, setSeen] = useState({ count, hasLeft: false });
  if (seen.count !== count) setSeen({ count, hasLeft: count < seen.count });
  useEffect(() => {
    if (!seen.hasLeft) return;
    const timer = setTimeout(() => {
      setSeen({ count, hasLeft: false });
      tell();
    }, DOUBLE_TAP);
    return () => clearTimeout(timer);
  }, [seen.hasLeft, count]);
  return seen.hasLeft;
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
