import { type ReactNode, useEffect, useState } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';

interface Props {
  duration?: number;
  /** Milliseconds before the animation starts. */
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Fades its children in when it is mounted. */
export function FadeIn({ duration = 300, delay = 0, style, children }: Props) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    Animated.timing(opacity, {
      toValue: 1,
      duration: motionTime(duration),
      delay,
      useNativeDriver: deviceOS !== 'web',
    }).start();
  }, [opacity]);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}
