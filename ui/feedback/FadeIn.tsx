import { type ReactNode, useEffect, useState } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';
import { deviceOS } from '@/platform/device';

interface Props {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Appears softly when it is first shown. */
export function FadeIn({ style, children }: Props) {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: 300, useNativeDriver: deviceOS !== 'web' }).start();
  }, [opacity]);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}
