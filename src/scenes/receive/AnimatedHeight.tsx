import { type ReactNode, useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { isMotionReduced } from '@/platform/motion';

/** Expands its children from zero to `height`, and animates later changes of `height`. */
export function AnimatedHeight({ height, children }: { height: number; children: ReactNode }) {
  const [shown] = useState(() => new Animated.Value(0));
  useEffect(() => {
    if (isMotionReduced()) return shown.setValue(height);
    Animated.spring(shown, { toValue: height, useNativeDriver: false }).start();
  }, [height]);
  return <Animated.View style={{ height: shown, overflow: 'hidden' }}>{children}</Animated.View>;
}
