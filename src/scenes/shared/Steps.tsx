import { ScreenSize } from '@ui/tokens';
import { Children, type ReactNode, useContext, useEffect, useEffectEvent, useRef } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { announce } from '@/platform/announce';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { InSight } from '@/platform/navigation/windows';
import { useConstant } from '@/platform/useConstant';

const DURATION = 220;

interface Props {
  index: number;
  /** Name of the current page. Screen readers announce the name when the page changes. */
  name: string;
  children: ReactNode;
}

/**
 * Shows one of several pages, and slides the new page in when `index` changes. The hidden pages keep their state, but
 * the keyboard and screen readers can't reach them.
 */
export function Steps({ index, name, children }: Props) {
  const isInSight = useContext(InSight);
  const offset = useConstant(() => new Animated.Value(0));
  const before = useRef(index);
  const announcePage = useEffectEvent(() => announce(name));

  useEffect(() => {
    if (before.current === index) return;
    offset.setValue(before.current < index ? ScreenSize.width : -ScreenSize.width);
    before.current = index;
    announcePage();
    const duration = motionTime(DURATION);
    Animated.timing(offset, { toValue: 0, duration, useNativeDriver: deviceOS !== 'web' }).start();
  }, [index]);

  return (
    <View style={styles.frame}>
      <Animated.View style={[styles.page, { transform: [{ translateX: offset }] }]}>
        {Children.map(children, (page, place) => (
          <View style={place === index ? styles.page : styles.hidden}>
            <InSight value={isInSight && place === index}>{page}</InSight>
          </View>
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
