/** Searches for tokens and lets the user choose which of them the home screen shows. */

import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, Divisory, Empty } from '@ui/kit';
import { LoadMoreButton, TokenItem, VisibilityFlatList } from '@ui/lists';
import { Toggle } from '@ui/toggles';
import { useEffect, useRef, useState } from 'react';
import { Keyboard, KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { ALL_FAMILIES, type FamilyFilter } from '@/config/coins';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { cleanStore, loadMoreAction, searchTokens, toggleVisible } from '@/store/slices/portfolioFilter';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AssetSearchInput } from '../shared/AssetSearchInput';
import { RetryError } from '../shared/RetryError';
import { SelectFamilyList } from '../shared/SelectFamilyList';

/**
 * Milliseconds without a keystroke before a search starts. If three letters are typed 200 ms
 * apart, there is one search, 800 ms after the third.
 */
const TYPING_PAUSE = 800;

/**
 * The typed text and the selected family are kept here, while the results come from the
 * `portfolioFilter` slice. Each new search sends both the text and the family.
 */
export default function TokenFilterScreen({ goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { filter, loading, loadMore, fetchError } = useAppSelector((state) => state.portfolioFilter);
  const familyAssets = useAppSelector((state) => state.assetControl.familyAssets);
  const [inputSearch, setInputSearch] = useState('');
  const [selectedFamily, setSelectedFamily] = useState<FamilyFilter>(ALL_FAMILIES);
  // The search that is waiting for the typing pause. As a ref, it survives renders without causing
  // any.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const list = useRef<{ scrollTo: (index: number) => void }>(null);

  // Loads the first results when the screen opens. On leaving, the waiting search has to be
  // cancelled as well, or it would fill the store again after it has been cleaned.
  useEffect(() => {
    void dispatch(searchTokens());
    return () => {
      clearTimeout(timer.current);
      dispatch(cleanStore());
    };
  }, [dispatch]);

  // The field shows the text at once, and only the search waits. The waiting search uses the
  // family that was selected at the last keystroke, which is why `showAll` has to cancel it when
  // the family changes.
  function type(text: string) {
    setInputSearch(text);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => dispatch(searchTokens(text, selectedFamily)), TYPING_PAUSE);
  }
  // Starts over with an empty search text. It serves two cases: choosing a family, and clearing
  // the field, which passes the family that is already selected.
  function showAll(family: FamilyFilter) {
    clearTimeout(timer.current);
    Keyboard.dismiss();
    setInputSearch('');
    setSelectedFamily(family);
    // The list may have been scrolled far down, so the new results are shown from the first row.
    list.current?.scrollTo(0);
    // Uses the parameter, because `selectedFamily` still has its old value until the next render.
    void dispatch(searchTokens('', family));
  }

  return (
    <Container>
      <NavigationHeader
        title={t('tokenFilter.title')}
        onBack={goBack}
        rightComponent={loading && !fetchError && <SyncButton loading />}
      />
      <KeyboardAvoidingView behavior={deviceOS === 'ios' ? 'padding' : 'height'} style={styles.page}>
        <View style={styles.side}>
          <AssetSearchInput
            placeholder={t('tokenFilter.placeHolder')}
            value={inputSearch}
            onChangeText={type}
            onClear={() => showAll(selectedFamily)}
          />
        </View>
        <SelectFamilyList
          family={selectedFamily}
          familyAssets={[
            { abbr: t('tokenFilter.allBlockchain'), family: ALL_FAMILIES },
            ...familyAssets.filter(({ hasTokens }) => hasTokens),
          ]}
          onSelect={showAll}
        />
        <View style={styles.line}>
          <Divisory />
        </View>
        {fetchError && (
          <View style={styles.side}>
            <RetryError loading={loading} onPress={() => dispatch(searchTokens(inputSearch, selectedFamily))} />
          </View>
        )}
        <VisibilityFlatList
          ref={list}
          testID="tokenFlatList"
          data={filter}
          keyExtractor={({ id }, index) => `${id}-${index}`}
          getItemLayout={(_, index) => ({ index, length: ROW, offset: ROW * index })}
          keyboardDismissMode="on-drag"
          keyboardShouldPersistTaps="always"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.side}
          renderItem={({ item, index }) => (
            <TokenItem
              icon={item.icon}
              familyIcon={item.familyIcon ?? undefined}
              name={item.abbr}
              displayName={item.displayName}
              badgeLabel={item.badgeLabel}
              testID={`token-filter-item-${index}`}
              rightComponent={() => (
                <Toggle
                  name={item.abbr}
                  value={!item.hidePortfolio}
                  onSyncPress={(isShown) => dispatch(toggleVisible(item.id, isShown))}
                />
              )}
            />
          )}
          ListFooterComponent={
            loadMore ? (
              <View style={styles.footer}>
                <LoadMoreButton onPress={() => dispatch(loadMoreAction())} />
              </View>
            ) : null
          }
          ListEmptyComponent={
            loading ? null : (
              <View style={styles.empty}>
                <Empty text={t('tokenFilter.noRecords')} imgWidth={100} imgHeight={100} />
              </View>
            )
          }
        />
      </KeyboardAvoidingView>
    </Container>
  );
}

/**
 * The list computes positions from this height without measuring: row 3 starts at three times
 * `ROW`. A row of a different height would make scrolling land in the wrong place. The constant is
 * declared below the component, but is first read when a list is rendered.
 */
const ROW = TokenItem.ITEM_HEIGHT;

/**
 * `side` is used for the search field, the error and the content of the list, so their edges line
 * up.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  side: { paddingHorizontal: 16 },
  line: { paddingVertical: 16, paddingHorizontal: 16 },
  footer: { height: 40, marginBottom: 16 },
  empty: { height: 200, justifyContent: 'center' },
});
