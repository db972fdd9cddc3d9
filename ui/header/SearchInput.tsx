/*
 * Draws the search field of the header and delays its searches. The text goes from the input into
 * `typed`, and an effect passes it to `onSearch` once it has rested for `delay`. Submitting and
 * closing don't wait for the timer; they call their own callbacks at once.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '@/i18n/translator';
import { CVIcon, HorizontalSpacer, View } from '../kit';
import { useHeaderStyle } from './headerStyle';
import { IconButton } from './IconButton';
import { SearchBar, SearchBarWrapper } from './styles';

export interface SearchInputProps {
  /** Called with the text when the user has stopped typing for `delay` milliseconds. */
  onSearch: (text: string) => void;
  onClose?: () => void;
  onSearchSubmitEditing?: () => void;
  /** Debounce time of `onSearch`, in milliseconds. */
  delay?: number;
  testID?: string;
}

export function SearchInput({ onSearch, onClose, onSearchSubmitEditing, delay = 800, testID }: SearchInputProps) {
  const { searchIcon, closeSearch } = useHeaderStyle();
  // Undefined until the first change, so mounting starts no search. An emptied field holds `''`,
  // which is reported like other text.
  const [typed, setTyped] = useState<string>();
  // Lets the timer call the `onSearch` of the latest render, while a new function from the parent
  // doesn't restart the wait.
  const search = useEffectEvent(onSearch);

  useEffect(() => {
    if (typed === undefined) return;
    const timer = setTimeout(() => search(typed), delay);
    // With 800 ms, changes at 0 and 500 ms give one search, at 1300 ms. Unmounting drops a pending
    // search.
    return () => clearTimeout(timer);
  }, [typed, delay]);

  return (
    <SearchBarWrapper>
      <View paddingBottom="xsmall">
        <CVIcon name="search" size={20} color={searchIcon} />
      </View>
      <HorizontalSpacer />
      <SearchBar
        autoFocus
        autoCapitalize="none"
        autoCorrect={false}
        underlineColorAndroid="transparent"
        returnKeyType="search"
        onChangeText={setTyped}
        onSubmitEditing={onSearchSubmitEditing}
        testID={testID}
        aria-label={t('buttons.search')}
      />
      <IconButton
        name="close"
        size={20}
        color={closeSearch}
        aria-label={t('review.submitReview.closeButton')}
        onPress={onClose}
      />
    </SearchBarWrapper>
  );
}
