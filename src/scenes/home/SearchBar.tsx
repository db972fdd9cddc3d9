import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, Row, Touchable } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { GroupButton, SortFilterButtonGroup } from './SortFilterButtonGroup';

interface Props {
  isSearching: boolean;
  /** Initial text of the field. */
  text: string;
  /** Called when the user begins a search by tapping the field. */
  onPress: () => void;
  onClose: () => void;
  onChangeText: (text: string) => void;
  onSortPress: () => void;
}

/**
 * In a browser, the Tab key also moves the focus through the field. That must not begin a search, so only a click does.
 */
const begin = (onPress: () => void) => (deviceOS === 'web' ? { onClick: onPress } : { onFocus: onPress });

/**
 * The search field with the buttons for sorting and filtering. Normally part of the scrolling list. During a search,
 * the home screen instead shows a second instance of this component above the list, and that one takes the focus.
 */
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
