/*
 * Draws a row of equally wide tabs and a mark that slides along its top edge. The selected index
 * comes in as a prop and decides both the icon colours and the position of the mark. A press only
 * calls `selectTab`; the bar keeps no selection of its own, so it changes when it is rendered with
 * a new index.
 */
import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Gradient, Row, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { selectTab, type Tabs } from '@/platform/navigation/navigation';
import { useConstant } from '@/platform/useConstant';

/**
 * Height of a tab without the safe area, which is added below it as padding.
 */
const HEIGHT = 56;
const MARK = 24;

/** The bar with the five tabs. Shows only icons; the titles are for screen readers. */
export function TabBar({ tabs, selected }: Tabs) {
  const { components, common } = useTheme();
  const { background, selectedIconColor } = components.navigation.buttomTabs;
  const { bottom } = useSafeAreaInsets();
  return (
    <Row
      role="tablist"
      style={[styles.bar, { backgroundColor: background, borderColor: common.divisoryTwo, paddingBottom: bottom }]}
    >
      <Mark count={tabs.length} selected={selected} />
      {tabs.map(({ icon, iconSize, testID, title }, index) => {
        const isSelected = index === selected;
        return (
          <Touchable
            key={testID}
            testID={testID}
            role="tab"
            aria-selected={isSelected}
            aria-label={title}
            onPress={() => selectTab(index)}
            style={styles.tab}
          >
            <CVIcon name={icon as IconName} size={iconSize} color={isSelected ? selectedIconColor : common.quietIcon} />
          </Touchable>
        );
      })}
    </Row>
  );
}

/** The coloured line above the icon of the selected tab. Slides to another tab when that is selected. */
function Mark({ count, selected }: { count: number; selected: number }) {
  // Position of the mark, counted in tabs instead of pixels, so a new bar width needs no new
  // animation. It starts at the selected tab, so nothing slides at first.
  const place = useConstant(() => new Animated.Value(selected));
  const [width, setWidth] = useState(0);
  useEffect(() => {
    const duration = motionTime(150);
    Animated.timing(place, { toValue: selected, duration, useNativeDriver: deviceOS !== 'web' }).start();
  }, [selected]);
  // Values above 1 continue the same line, because `interpolate` extrapolates by default. With a
  // width of 400 and five tabs, index 3 gives 3 × 80 = 240. Until the first layout the width is 0.
  const translateX = place.interpolate({ inputRange: [0, 1], outputRange: [0, width / count] });
  return (
    <View style={styles.marks} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
      <Animated.View style={{ width: width / count, alignItems: 'center', transform: [{ translateX }] }}>
        <Gradient colors="common.gradient.primary" start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.mark} />
      </Animated.View>
    </View>
  );
}

/**
 * `marks` lies over the tabs, so it must let touches through.
 */
const styles = StyleSheet.create({
  bar: { borderTopWidth: StyleSheet.hairlineWidth },
  marks: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
  mark: { width: MARK, height: 3, borderBottomLeftRadius: 3, borderBottomRightRadius: 3 },
  tab: { flex: 1, height: HEIGHT, alignItems: 'center', justifyContent: 'center' },
});
