/** A searchable list of tokens. Each row has a switch that shows or hides the token. */

import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { ActivityIndicatorStyled, Container, CVIcon, Divisory, Empty, Row, Text, Touchable } from '@ui/kit';
import { LoadMoreButton, VisibilityFlatList } from '@ui/lists';
import { useTheme } from '@ui/theme';
import { Toggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import { type ReactElement, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, Keyboard, KeyboardAvoidingView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { showActionSheet } from '@/platform/dialogs';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import type { TokenVisibilityRow } from '@/store/assetRows';
import type { BalanceFilter } from '@/wallet/accounts/records';
import { TokenListRow } from './TokenListRow';

/**
 * The parent owns the rows and the settings, and changes them through the callbacks. The component
 * itself keeps just the typed text, the focus and the typing timer.
 */
interface Props {
  goBack: () => void;
  list: readonly TokenVisibilityRow[];
  renderRow: (row: TokenVisibilityRow) => ReactElement;
  /**
   * The current order, which is also the caption of the sort button. With an empty string,
   * choosing either order calls `setFilter`.
   */
  filterOption: BalanceFilter | '';
  loading?: boolean;
  /**
   * Requests the list without a search text. Called after opening, after the search is cleared,
   * and when the user has deleted the text by typing.
   */
  load: () => void;
  search: (text: string) => void;
  setFilter: (option: BalanceFilter) => void;
  /**
   * Called when the screen closes.
   */
  cleanStore: () => void;
  /** Shows more rows. Undefined if the list is complete. */
  loadMore?: () => void;
  /**
   * Shows the switch for low balances. It is on by default and makes the area above the list
   * taller.
   */
  showIgnoreLow?: boolean;
  hideSmallTokens?: boolean;
  toggleSmallAllVisible?: (value: boolean) => void;
  showToggleAll?: boolean;
  hideAllTokens?: boolean;
  toggleAllVisible?: (value: boolean) => void;
}

const TYPING_PAUSE = 800;
/**
 * The position in this array matters: `sort` offers these orders after "cancel", so 'AMOUNT' has
 * index 1 in the action sheet and 'NAME' has index 2.
 */
const ORDERS: readonly BalanceFilter[] = ['AMOUNT', 'NAME'];

export function TokenVisibilityList({ goBack, list, renderRow, loading = false, ...props }: Props) {
  const { showIgnoreLow = true, load, search, cleanStore, loadMore } = props;
  const [text, setText] = useState('');
  const [isFocused, setFocused] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // The parent may pass new functions in each render. As effect events, they can be left out of
  // the dependencies, so the effect below runs once per mount and still calls the latest versions.
  const loadFirst = useEffectEvent(load);
  const clean = useEffectEvent(cleanStore);
  useEffect(() => {
    // Loading starts in the next animation frame, so that it doesn't delay the first render. If
    // the screen closes earlier, the frame is cancelled and nothing is loaded.
    const frame = requestAnimationFrame(() => loadFirst());
    return () => {
      cancelAnimationFrame(frame);
      // A search that is still waiting would otherwise run after `clean` and fill the store again.
      clearTimeout(timer.current);
      clean();
    };
  }, []);

  /**
   * Animated value: 0 normally, 1 while the search field has the focus. At 1, the options above the list are hidden and
   * the list takes their place.
   */
  const focus = useConstant(() => new Animated.Value(0));
  useEffect(() => {
    const toValue = isFocused ? 1 : 0;
    // With reduced motion, the value jumps to its end without a spring.
    if (isMotionReduced()) return focus.setValue(toValue);
    // Without clamping, the spring could swing past its target: at 1.1, a band of 120 would give
    // the list a padding of -12. The native driver can't animate `paddingTop`, so it is off.
    Animated.spring(focus, { toValue, overshootClamping: true, useNativeDriver: false }).start();
  }, [isFocused]);
  // Room for two rows of options, or for one. The list's top padding shrinks from this height to 0
  // as `focus` goes to 1. Halfway, a band of 120 leaves a padding of 60 and an opacity of 0.5.
  const bandHeight = showIgnoreLow ? 120 : 60;

  function type(typed: string) {
    setText(typed);
    clearTimeout(timer.current);
    // An empty text goes to `load`, so `search` never receives an empty string.
    timer.current = setTimeout(() => (typed ? search(typed) : load()), TYPING_PAUSE);
  }
  // Resets the search without the typing pause. The timer is stopped first, because a waiting
  // search would replace the full list again. `setFocused(false)` brings the options back even
  // before the field reports that it lost the focus.
  function clear() {
    clearTimeout(timer.current);
    Keyboard.dismiss();
    setText('');
    setFocused(false);
    load();
  }
  function back() {
    if (text) clear();
    goBack();
  }

  // The list's container lies over the whole area, including the options. They therefore need the
  // higher `zIndex` to be pressed. While the field has the focus they are transparent, and
  // `pointerEvents` keeps them from catching touches meant for the rows.
  return (
    <Container>
      <NavigationHeader title={t('tokensList.title')} onBack={back} />
      <KeyboardAvoidingView behavior={deviceOS === 'ios' ? 'padding' : 'height'} style={styles.fill}>
        <View style={styles.side}>
          <LabeledTextInput
            placeholder={t('tokensList.placeHolder')}
            returnKeyType="search"
            value={text}
            onChangeText={type}
            onFocus={() => setFocused(true)}
            onBlur={() => setFocused(false)}
            rightContent={() =>
              isFocused || text ? (
                <Touchable aria-label={t('settings.cancel')} onPress={clear} style={styles.clear}>
                  <CVIcon name="close" size={20} color="common.quietText" />
                </Touchable>
              ) : (
                <CVIcon name="search" size={21} color="common.quietText" />
              )
            }
          />
        </View>
        <View style={styles.fill}>
          <Animated.View
            style={[
              styles.band,
              { height: bandHeight, zIndex: isFocused ? 0 : 2, pointerEvents: isFocused ? 'none' : 'auto' },
              { opacity: focus.interpolate({ inputRange: [0, 1], outputRange: [1, 0] }) },
            ]}
          >
            <Options {...props} showIgnoreLow={showIgnoreLow} />
          </Animated.View>
          <Animated.View
            style={[
              styles.fill,
              { paddingTop: focus.interpolate({ inputRange: [0, 1], outputRange: [bandHeight, 0] }) },
              loading && styles.faded,
            ]}
          >
            <VisibilityFlatList
              testID="tokenFlatList"
              data={list}
              keyExtractor={({ id }, index) => `${id}-${index}`}
              getItemLayout={(_, index) => ({ index, length: ROW, offset: ROW * index })}
              showsVerticalScrollIndicator={false}
              keyboardDismissMode="on-drag"
              keyboardShouldPersistTaps="always"
              contentContainerStyle={styles.list}
              renderItem={({ item }) => renderRow(item)}
              ListFooterComponent={loadMore ? <LoadMoreButton onPress={loadMore} /> : null}
              ListEmptyComponent={
                loading ? null : (
                  <View style={styles.empty}>
                    <Empty text={t('tokensList.noRecords')} imgWidth={100} imgHeight={100} />
                  </View>
                )
              }
            />
          </Animated.View>
          {loading && <LoadingOverlay loadingSize="large" />}
        </View>
      </KeyboardAvoidingView>
    </Container>
  );
}

function Options({
  filterOption,
  setFilter,
  showIgnoreLow,
  hideSmallTokens = false,
  toggleSmallAllVisible,
  showToggleAll = false,
  hideAllTokens = false,
  toggleAllVisible,
}: Partial<Props> & Pick<Props, 'setFilter' | 'filterOption'>) {
  // "Cancel" has index 0, so an order's position in `ORDERS` is one less than the chosen index: 2
  // gives 'NAME'. Cancelling reads `ORDERS[-1]`, which is undefined, and nothing changes. Choosing
  // the current order again doesn't call `setFilter` either.
  async function sort() {
    const options = [t('settings.cancel'), ...ORDERS];
    const chosen = await showActionSheet({ title: t('tokensList.tokenFilter'), options, cancelIndex: 0 });
    const order = ORDERS[chosen - 1];
    if (order && order !== filterOption) setFilter(order);
  }
  return (
    <>
      {showIgnoreLow && (
        <>
          <Row align="center" justify="space-between">
            <Text size="smaller">{t('tokensList.lowBalance')}</Text>
            <Toggle name={t('tokensList.lowBalance')} value={hideSmallTokens} onSyncPress={toggleSmallAllVisible} />
          </Row>
          <Divisory />
        </>
      )}
      <Row align="center" justify="space-between">
        <Touchable
          testID="tokenFilter-filter-btn"
          aria-label={`${t('tokensList.tokenFilter')}: ${filterOption}`}
          onPress={sort}
          style={[styles.sort, { borderColor: useTheme().common.borderColor }]}
        >
          <Text size="xsmall">{filterOption}</Text>
          <CVIcon name="arrow-down" size={14} color="common.icon" />
        </Touchable>
        {showToggleAll && (
          <Row align="center" style={styles.all}>
            <Text size="smaller">{t('tokensList.visible')}</Text>
            <Toggle name={t('tokensList.visible')} value={hideAllTokens} onSyncPress={toggleAllVisible} />
          </Row>
        )}
      </Row>
    </>
  );
}

/** Covers its parent with a spinner while data is being loaded. */
const LoadingOverlay = ({ loadingSize = 'small' }: { loadingSize?: 'small' | 'large' }) => (
  <View style={[StyleSheet.absoluteFill, styles.overlay, { backgroundColor: useTheme().common.background }]}>
    <ActivityIndicatorStyled size={loadingSize} />
  </View>
);

/**
 * Positions are computed from this height: with 70, row 3 starts at 210. `renderRow` comes from
 * the parent, but its rows must have this height too.
 */
const ROW = TokenListRow.ITEM_HEIGHT;

/**
 * The layers are `overlay` with 3, then the options with 2, then the list. `band` has the same
 * side margins as `side` and `list`, so the columns line up.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  side: { paddingHorizontal: 16 },
  clear: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
  band: { position: 'absolute', top: 0, left: 16, right: 16, paddingVertical: 8, gap: Spacing.xaverage },
  sort: {
    minWidth: 120,
    height: 36,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  all: { gap: 12 },
  list: { paddingHorizontal: 16, paddingBottom: 16 },
  faded: { opacity: 0.8 },
  empty: { height: 200, justifyContent: 'center' },
  overlay: { zIndex: 3, opacity: 0.7, paddingTop: Spacing.medium },
});
