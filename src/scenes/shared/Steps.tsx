import { ScreenSize } from '@ui/tokens';
import { Children, type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';

const DURATION = 220;

/** Pages that follow one another. The others keep their state, out of sight and out of reach. */
export function Steps({ index, children }: { index: number; children: ReactNode }) {
  const [offset] = useState(() => new Animated.Value(0));
  const before = useRef(index);

  useEffect(() => {
    if (before.current === index) return;
    offset.setValue(before.current < index ? ScreenSize.width : -ScreenSize.width);
    before.current = index;
    const duration = motionTime(DURATION);
    Animated.timing(offset, { toValue: 0, duration, useNativeDriver: deviceOS !== 'web' }).start();
  }, [index]);

  return (
    <View style={styles.frame}>
      <Animated.View style={[styles.page, { transform: [{ translateX: offset }] }]}>
        {Children.map(children, (page, place) => (
          <View style={place === index ? styles.page : styles.hidden}>{page}</View>
        ))}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden' },
  page: { flex: 1 },
  hidden: { display: 'none' },
});
