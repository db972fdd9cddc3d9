/*
 * A spring animation writes each of its steps into React state, and the text is rendered from that
 * state.
 */
import { Text } from '@ui/kit';
import { type ComponentProps, useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { isMotionReduced } from '@/platform/motion';

/** Shows a number that counts up from 0 to its value. */
export function MotionValue({ value = 0, ...text }: ComponentProps<typeof Text> & { value?: number }) {
  const [shown, setShown] = useState(0);
  useEffect(() => {
    if (isMotionReduced()) return setShown(value);
    const moving = new Animated.Value(0);
    moving.addListener((now) => setShown(now.value));
    const run = Animated.spring(moving, { toValue: value, overshootClamping: true, useNativeDriver: false });
    run.start(({ finished }) => finished && setShown(value));
    // Without this, an older animation would keep writing its steps over those of the new value.
    return () => {
      moving.removeAllListeners();
      run.stop();
    };
  }, [value]);
  // Numbers from 1 on get two decimals, smaller ones six: '12.50', but '0.500000'.
  return <Text {...text}>{value ? shown.toFixed(shown >= 1 ? 2 : 6) : '0'}</Text>;
}
