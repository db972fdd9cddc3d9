/** Lets the user choose one of an account's tokens. */

import { NavigationHeader } from '@ui/header';
import { LeanInput } from '@ui/inputs';
import { Container, CVIcon, Touchable } from '@ui/kit';
import { LoadMoreButton, VisibilityFlatList } from '@ui/lists';
import { useTheme } from '@ui/theme';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import type { TokenPickerRow } from '@/store/assetRows';
import { load, search } from '@/store/slices/selectTokenList';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { TokenListRow } from './TokenListRow';

interface Props extends ScreenProps {
  /** Chain and address of the account whose tokens are listed. */
  family: CoinId;
  address: string;
  /**
   * Marks the row of the token chosen so far. Without it no row is marked.
   */
  selectedTokenId?: string;
  /**
   * Receives the whole row, not just its id, and is called before the modal closes.
   */
  selectToken: (token: TokenPickerRow) => void;
  title?: string;
}

/**
 * Milliseconds without typing before a search goes out.
 */
const TYPING_PAUSE = 800;

export default function SelectTokenModal({ family, address, selectedTokenId, selectToken, title, goBack }: Props) {
  const dispatch = useAppDispatch();
  // The list lives in the store, together with the last page and the total. While fewer tokens are
  // listed than the total, the footer offers the page after `page`: with 20 of 45 tokens at page
  // 1, it asks for page 2.
  const { list, total, page } = useAppSelector((state) => state.selectTokenList);
  // The search field sticks to the top while the list scrolls. It needs a background of its own,
  // or the rows would show through beneath it.
  const { background } = useTheme().common;
  const [text, setText] = useState('');
  // A ref, because the timer has to survive the renders that typing causes and must not cause any
  // itself.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => {
    dispatch(load(family, address));
    // Drops a search that is still waiting when the modal closes or the account changes. It would
    // otherwise run for the previous account.
    return () => clearTimeout(timer.current);
  }, [dispatch, family, address]);

  // The field shows the text at once, but each key restarts the pause. Three letters typed 300 ms
  // apart lead to a single search, 800 ms after the last one.
  function type(typed: string) {
    setText(typed);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => dispatch(search(typed, family, address)), TYPING_PAUSE);
  }
  // Loads the account's list right away instead of searching for an empty text after the pause.
  // The timer has to be stopped first, or a search for the text just removed would still go out
  // and could replace the list.
  function clear() {
    clearTimeout(timer.current);
    setText('');
    dispatch(load(family, address));
  }
  // The list lets taps through while the keyboard is open and doesn't close it, so that is done
  // here. The caller gets the token before the modal goes back, and the end of that navigation
  // isn't awaited.
  function choose(token: TokenPickerRow) {
    Keyboard.dismiss();
    selectToken(token);
    void goBack();
  }

  return (
    <Container>
      <NavigationHeader title={title ?? t('selectToken.title')} onBack={goBack} />
      <VisibilityFlatList
        data={list}
        initialNumToRender={10}
        stickyHeaderIndices={[0]}
        keyboardShouldPersistTaps="always"
        keyboardDismissMode="on-drag"
        keyExtractor={(_, index) => String(index)}
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <View style={[styles.search, { backgroundColor: background }]}>
            <LeanInput
              placeholder={t('selectToken.search.placeholder')}
              value={text}
              onChangeText={type}
              testID="select-token-search"
              rightContent={() => (
                <View style={styles.icon}>
                  {text ? (
                    <Touchable aria-label={t('settings.cancel')} onPress={clear} style={styles.clear}>
                      <CVIcon name="close" size={22} color="common.quietText" />
                    </Touchable>
                  ) : (
                    <CVIcon name="search" size={21} color="common.quietText" />
                  )}
                </View>
              )}
            />
          </View>
        }
        renderItem={({ item: token, index }) => (
          <TokenListRow
            id={token.id}
            name={token.abbr || token.name}
            icon={token.icon}
            family={token.family}
            displayValue={token.displayValue}
            displayPrice={token.displayPrice}
            sign={token.sign}
            currency={token.currency}
            selected={token.id === selectedTokenId}
            onPress={() => choose(token)}
            testID={`send-token-list-item-${index}`}
            style={styles.row}
          />
        )}
        ListFooterComponent={
          list.length < total ? (
            <View style={styles.footer}>
              <LoadMoreButton onPress={() => dispatch(load(family, address, page + 1))} />
            </View>
          ) : null
        }
      />
    </Container>
  );
}

/**
 * The search icon's box and the clear button are both 32 wide, so the text field keeps its width
 * when one replaces the other.
 */
const styles = StyleSheet.create({
  list: { paddingBottom: 20 },
  search: { paddingHorizontal: 16 },
  icon: { width: 32, alignItems: 'center' },
  clear: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  row: { paddingHorizontal: 16 },
  footer: { height: 40 },
});
