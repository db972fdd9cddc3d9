/*
 * Wraps children in an animated view whose opacity runs once from 0 to 1, started by an effect
 * after mounting.
 */
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';

interface Props {
  duration?: number;
  /** Milliseconds before the animation starts. */
  delay?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Fades its children in when it is mounted. */
export function FadeIn({ duration = 300, delay = 0, style, children }: Props) {
  const opacity = useConstant(() => new Animated.Value(0));
  const fadeIn = useEffectEvent(() => {
    Animated.timing(opacity, {
      toValue: 1,
      duration: motionTime(duration),
      delay,
      useNativeDriver: deviceOS !== 'web',
    }).start();
  });
  // The empty list runs this only on mounting, so a later change of `duration` or `delay` doesn't
  // restart the fade.
  useEffect(() => fadeIn(), []);
  // `opacity` comes last and so overrides one in `style`.
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}
