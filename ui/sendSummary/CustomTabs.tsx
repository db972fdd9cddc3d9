/*
 * Combines `CenteredTitleHeader` with a tab row that the caller controls. Pressing a tab only
 * reports its position through `onIndexChange`; the mark moves when the caller passes a new
 * `navigationState`.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { IconButton } from '../header';
import { Row, Text, Touchable } from '../kit';
import { Colors } from '../tokens';
import { CenteredTitleHeader } from './CenteredTitleHeader';

interface Props {
  title: string;
  onBackPress?: () => void;
  onSearchPressed?: () => void;
  onSearch?: (text: string) => void;
  /**
   * Called by the search button defined here, which appears only without `onSearch`. With
   * `onSearch`, the header shows its own search button instead, and that one calls
   * `onSearchPressed`.
   */
  onBtnSearchPress?: () => void;
  isSearching?: boolean;
  /**
   * `index` is a position in `routes`, not a key. If it lies outside the list, no tab is marked.
   * The keys must be unique, because React tells the tabs apart by them.
   */
  navigationState: { index: number; routes: readonly { key: string; title: string }[] };
  onIndexChange: (index: number) => void;
}

/** A header with a title and a search button, above a row of tabs. */
export const CustomTabs = ({
  title,
  onBackPress,
  onSearchPressed,
  onSearch,
  onBtnSearchPress,
  isSearching,
  navigationState: { index: current, routes },
  onIndexChange,
}: Props) => (
  <>
    <CenteredTitleHeader
      title={title}
      onBack={onBackPress}
      isSearching={isSearching}
      onSearch={onSearch}
      onSearchPressed={onSearchPressed}
      background="transparent"
      rightButton={
        <IconButton
          aria-label={t('buttons.search')}
          name="search"
          size={16}
          color={Colors.greyBlue}
          style={{ width: 30 }}
          onPress={onBtnSearchPress}
        />
      }
    />
    <Row role="tablist" background={Colors.modalBackground}>
      {routes.map((route, index) => (
        <Touchable
          key={route.key}
          role="tab"
          aria-selected={index === current}
          onPress={() => onIndexChange(index)}
          style={styles.tab}
        >
          <Text letterSpacing={0.65} lineHeight={12} color={Colors.primaryText} style={{ fontSize: 12 }}>
            {route.title}
          </Text>
          {index === current && <View style={styles.indicator} />}
        </Touchable>
      ))}
    </Row>
    <View style={styles.divider} />
  </>
);

/**
 * Tabs share the width equally, whatever the length of their titles. The indicator is positioned
 * absolutely, so a title does not shift when its tab is selected.
 */
const styles = StyleSheet.create({
  tab: { flex: 1, alignItems: 'center', padding: 8 },
  indicator: { position: 'absolute', bottom: 0, width: 13, height: 1, backgroundColor: Colors.gradientPink },
  divider: { height: 0.3, backgroundColor: Colors.darkerBackground },
});
