/*
 * Wraps content in a box whose height follows a number with a spring, or jumps to it if the user
 * prefers reduced motion.
 */
import { type ReactNode, useEffect } from 'react';
import { Animated } from 'react-native';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';

/** Expands its children from zero to `height`, and animates later changes of `height`. */
export function AnimatedHeight({ height, children }: { height: number; children: ReactNode }) {
  const animatedHeight = useConstant(() => new Animated.Value(0));
  useEffect(() => {
    if (isMotionReduced()) return animatedHeight.setValue(height);
    // The native driver can't animate layout properties such as the height, so this runs in
    // JavaScript.
    Animated.spring(animatedHeight, { toValue: height, useNativeDriver: false }).start();
  }, [height]);
  return <Animated.View style={{ height: animatedHeight, overflow: 'hidden' }}>{children}</Animated.View>;
}
