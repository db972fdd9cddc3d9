import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Row } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Pressable, StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { selectTab, type Tabs } from '@/platform/navigation/navigation';

const HEIGHT = 56;

/** Icons alone; their names are for those who can't see them. */
export function TabBar({ tabs, selected }: Tabs) {
  const { components, common } = useTheme();
  const { background, selectedIconColor } = components.navigation.buttomTabs;
  const { bottom } = useSafeAreaInsets();
  return (
    <Row
      role="tablist"
      style={[styles.bar, { backgroundColor: background, borderColor: common.divisoryTwo, paddingBottom: bottom }]}
    >
      {tabs.map(({ icon, iconSize, testID, title }, index) => {
        const isSelected = index === selected;
        return (
          <Pressable
            key={testID}
            testID={testID}
            role="tab"
            aria-selected={isSelected}
            aria-label={title}
            onPress={() => selectTab(index)}
            style={styles.tab}
          >
            <CVIcon name={icon as IconName} size={iconSize} color={isSelected ? selectedIconColor : common.quietIcon} />
          </Pressable>
        );
      })}
    </Row>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: StyleSheet.hairlineWidth },
  tab: { flex: 1, height: HEIGHT, alignItems: 'center', justifyContent: 'center' },
});
