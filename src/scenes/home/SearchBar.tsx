import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, Row, Touchable } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { GroupButton, SortFilterButtonGroup } from './SortFilterButtonGroup';

interface Props {
  isSearching: boolean;
  /** Stands in the field at first. */
  text: string;
  /** It was touched. */
  onPress: () => void;
  onClose: () => void;
  onChangeText: (text: string) => void;
  onSortPress: () => void;
}

/** In a browser the Tab key passes the field, too: that is no search yet. */
const begin = (onPress: () => void) => (deviceOS === 'web' ? { onClick: onPress } : { onFocus: onPress });

/** Stands in the list, and above it while the user searches: there it is a new field, which takes over the focus. */
export const SearchBar = ({ isSearching, text, onPress, onClose, onChangeText, onSortPress }: Props) => (
  <Row align="center" style={styles.bar}>
    <View style={styles.input}>
      <LabeledTextInput
        align="left"
        placeholder={t('portfolio.searchCoin')}
        autoFocus={isSearching}
        defaultValue={text}
        {...begin(onPress)}
        onChangeText={onChangeText}
        returnKeyType="search"
        rightContent={() =>
          isSearching ? (
            <Touchable aria-label={t('settings.cancel')} hitSlop={12} onPress={onClose}>
              <CVIcon name="close" size={22} color="home.body.inputIcon" />
            </Touchable>
          ) : (
            <CVIcon name="search" size={22} color="home.body.inputIcon" />
          )
        }
      />
    </View>
    <SortFilterButtonGroup>
      <GroupButton icon="sorting" label={t('portfolio.sortedBy')} testID="home-sort-button" onPress={onSortPress} />
      <GroupButton
        icon="filter-range"
        label={t('tokenFilter.title')}
        testID="home-filter-button"
        onPress={() => open('tokensearch')}
      />
    </SortFilterButtonGroup>
  </Row>
);

const styles = StyleSheet.create({
  bar: { gap: 8, marginBottom: 12 },
  input: { flex: 1 },
});
