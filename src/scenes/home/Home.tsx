/** The first tab of the wallet: the total value, and every coin and token that the user has chosen to show. */
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, Empty } from '@ui/kit';
import { TokenItem, VisibilityFlatList } from '@ui/lists';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { showActionSheet } from '@/platform/dialogs';
import { addBackListener } from '@/platform/navigation/navigation';
import { useIsSeen } from '@/platform/navigation/useIsSeen';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { mainAssets } from '@/store/assetOrder';
import type { PortfolioRow } from '@/store/assetRows';
import { fetchMissingOffers } from '@/store/offers';
import { openBalance } from '@/store/openers';
import { initApplicationData } from '@/store/slices/assetControl';
import { fetchBannerList, fetchCryptoCurrencies } from '@/store/slices/buyCrypto';
import { fetchPortfolio, loadPorfolioBanners, loadPortfolio, setOrderByValue } from '@/store/slices/portfolio';
import { loadBanners, loadTokenList } from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { statusStore } from '@/wallet/status/statusStore';
import { AssetRow } from '../shared/AssetRow';
import { matchesSearch, searchTermsOf } from '../shared/assetSearch';
import { useRefreshWhileVisible } from '../shared/useRefreshWhileVisible';
import { useRetry } from '../shared/useRetry';
import { AddAccountsTooltip } from './AddAccountsTooltip';
import { BannerSwiper } from './BannerSwiper';
import { listenForLinks } from './incoming';
import { ReferralAlert } from './ReferralAlert';
import { RightHeaderComponent } from './RightHeaderComponent';
import { ReviewModal } from './review/ReviewModal';
import { SearchBar } from './SearchBar';
import { TokenSectionsByFamily } from './TokenSectionsByFamily';
import { TotalAmountHeader } from './TotalAmountHeader';

interface Props extends ScreenProps {
  /** True if the wallet was created or restored just now. */
  isFirstTime: boolean;
}

const SEARCH_DELAY = 300;
const TOOLTIP_DELAY = 1_500;

/**
 * The position matters: the action sheet answers with an index into this list, and `chooseOrder`
 * treats index 0 as cancelling.
 */
const ORDERS: readonly (readonly [value: string, label: TextKey])[] = [
  ['CANCEL', 'settings.cancel'],
  ['RELEVANCE', 'portfolio.sortRelevance'],
  ['NAME', 'portfolio.sortName'],
  ['AMOUNT', 'portfolio.sortAmount'],
];

/**
 * Resolves to the chosen order, or to undefined if the user cancels. Index 2 gives "NAME", while 0
 * or a negative index gives undefined. If `orderBy` isn't in the list, the title shows its raw
 * value and no option is marked.
 */
async function chooseOrder(orderBy: string) {
  const current = ORDERS.find(([value]) => value === orderBy);
  const chosen = await showActionSheet({
    title: `${t('portfolio.sortedBy')}: ${current ? t(current[1]) : orderBy}`,
    options: ORDERS.map(([, label]) => t(label)),
    cancelIndex: 0,
    selectedIndex: current && ORDERS.indexOf(current),
  });
  return chosen > 0 ? ORDERS[chosen]?.[0] : undefined;
}

export default function Home({ componentId, isFirstTime }: Props) {
  const dispatch = useAppDispatch();
  const { list, orderBy, refreshing, refreshControlLoading, banners, ...totals } = useAppSelector(
    (state) => state.portfolio,
  );
  const isRestoring = useAppSelector((state) => state.restore.fetchingRestoreData);
  // A running restore counts as loading, so the automatic retry waits for its end.
  const isLoading = refreshing || isRestoring;
  // Copy of the stored setting, kept as state so that a change renders the screen again.
  // `toggleAmounts` must write both.
  const [amountVisible, setAmountVisible] = useState(statusStore.amountVisible);
  const [isSearching, setSearching] = useState(false);
  /**
   * Text that the user typed into the search field of the scrolling list. Typing there starts a search, which replaces
   * that field by a new one above the list. The new field starts with this text, so that no typed character is lost.
   */
  const [initialText, setInitialText] = useState('');
  // The text that filters the list. It follows the typed text after a delay, and while it is empty
  // every row is shown.
  const [searchText, setSearchText] = useState('');
  const searchTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [isAccToolTipEnable, setAccToolTipEnable] = useState(false);
  // Kept in a ref so that `hideTooltip` can also cancel a tooltip that hasn't appeared yet, for
  // example if the user starts a search within the first 1.5 seconds.
  const tooltipTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Runs before the first paint, so that the stored amounts show at once.
  useLayoutEffect(() => dispatch(loadPortfolio()), [dispatch]);
  // Loads what the screen needs once after mounting, even if the tab isn't visible. The portfolio
  // itself is refreshed separately, by `update`. A failed status sync is ignored and doesn't hold
  // up the other requests.
  useEffect(() => {
    dispatch(initApplicationData());
    statusStore.service.syncData().catch(() => {});
    void dispatch(loadTokenList());
    void dispatch(loadBanners());
    void dispatch(fetchCryptoCurrencies());
    void dispatch(fetchBannerList());
  }, [dispatch]);
  useEffect(() => {
    if (isFirstTime) tooltipTimer.current = setTimeout(() => setAccToolTipEnable(true), TOOLTIP_DELAY);
    return () => clearTimeout(tooltipTimer.current);
  }, [isFirstTime]);

  function hideTooltip() {
    clearTimeout(tooltipTimer.current);
    setAccToolTipEnable(false);
  }
  function beginSearch() {
    setSearching(true);
    // Otherwise, the tooltip would cover the button that ends the search.
    hideTooltip();
  }
  // Each keystroke restarts the timer, so typing "b", "bt" and "btc" with less than 300 ms between
  // them filters once, by "btc".
  function search(text: string) {
    // Only the text that starts the search becomes the new field's initial text. Later keystrokes
    // leave `initialText` as it is.
    if (!isSearching) {
      setInitialText(text);
      beginSearch();
    }
    clearTimeout(searchTimer.current);
    searchTimer.current = setTimeout(() => setSearchText(text), SEARCH_DELAY);
  }
  // The timer must be cleared, too. Otherwise a pending keystroke would set `searchText` after the
  // search has ended and filter the list again.
  function endSearch() {
    clearTimeout(searchTimer.current);
    setInitialText('');
    setSearchText('');
    setSearching(false);
  }
  // An effect event, so that the listener runs the current `endSearch` without being registered
  // again at each render.
  const endSearchOnBack = useEffectEvent(() => {
    endSearch();
    return true;
  });
  // The listener exists only during a search, so at other times this screen doesn't handle the
  // back action.
  useEffect(() => {
    if (!isSearching) return;
    return addBackListener(() => endSearchOnBack());
  }, [isSearching]);

  const [isShown, setShown] = useState(false);
  // Both conditions must hold before the screen refreshes or retries. `isShown` starts as false,
  // so nothing is fetched this way until the tab is reported as visible.
  const isSeen = useIsSeen() && isShown;
  // Leaving the tab ends the search and drops the tooltip, so the user comes back to the
  // unfiltered list.
  useVisibility(componentId, (isVisible) => {
    setShown(isVisible);
    if (isVisible) return;
    endSearch();
    hideTooltip();
  });

  function toggleAmounts() {
    statusStore.amountVisible = !amountVisible;
    setAmountVisible(!amountVisible);
  }
  async function sort() {
    const order = await chooseOrder(orderBy);
    if (order) dispatch(setOrderByValue(order));
  }
  // Without arguments this is a forced update that doesn't count as pulled, which is what the
  // retry button uses. The periodic refresh forces an update only if the data is stale.
  function update({ forceUpdate = true, isPulled = false } = {}) {
    dispatch(fetchMissingOffers());
    void dispatch(fetchPortfolio({ forceUpdate }, isPulled));
  }
  useRefreshWhileVisible(isSeen, (isStale) => update({ forceUpdate: isStale }));
  // Waits until no load is running, so that a retry doesn't overlap with a load or a restore.
  useRetry(isSeen && totals.hasFailed && !isLoading, update);

  // Runs when the user pulls the list down. Unlike the other updates, it also reloads the banners.
  function refresh() {
    update({ isPulled: true });
    void dispatch(loadPorfolioBanners());
  }

  // Passed as the effect itself, so React uses what it returns as the cleanup. The empty list of
  // dependencies makes it run once per mount.
  useEffect(listenForLinks, []);

  const searchBar = (
    <SearchBar
      isSearching={isSearching}
      text={initialText}
      onPress={beginSearch}
      onClose={endSearch}
      onChangeText={search}
      onSortPress={sort}
    />
  );
  // Left out during a search, so that the results begin directly below the search field. The retry
  // button is offered after a failure, or if the total is still incomplete once loading has ended.
  // An unknown total is passed as null instead of a number.
  const overview = isSearching ? null : (
    <>
      <TotalAmountHeader
        displayTotal={totals.isTotalKnown ? totals.displayTotal : null}
        totalAccounts={totals.totalAccounts}
        totalCryptos={totals.totalCryptos}
        currencySymbol={totals.currencySymbolUsed}
        isLoading={isLoading}
        onRetry={totals.hasFailed || (!totals.isTotalWhole && !isLoading) ? () => update() : undefined}
        amountVisible={amountVisible}
        amountVisiblePress={toggleAmounts}
      />
      <BannerSwiper banners={banners} />
      {searchBar}
    </>
  );
  // Used by the flat list and for the main assets above the token sections, so a coin looks and
  // opens the same in both.
  const coinRow = (item: PortfolioRow, index: number) => (
    <AssetRow
      key={item.id}
      item={item}
      amountVisible={amountVisible}
      onPress={() => openBalance(item)}
      testID={`home-familyItem-${index}`}
    />
  );
  // Props that both kinds of list share. The scroll handler is set only while the tooltip is
  // enabled, so scrolling otherwise runs no code here. `as const` keeps strings such as 'on-drag'
  // as the literal types that the lists expect.
  const scrolling = {
    refreshControl: <ThemedRefreshControl refreshing={refreshControlLoading} onRefresh={refresh} />,
    onScroll: isAccToolTipEnable ? hideTooltip : undefined,
    scrollEventThrottle: 16,
    keyboardDismissMode: 'on-drag',
    keyboardShouldPersistTaps: 'handled',
    contentContainerStyle: styles.content,
  } as const;

  // A search or an order other than "RELEVANCE" needs one flat list, because grouping would break
  // up the order of the rows. Otherwise the main assets come first, as part of the header, and the
  // token sections follow.
  return (
    <Container>
      <NavigationHeader
        title={t('portfolio.title')}
        testID="home-title"
        rightComponent={<RightHeaderComponent loading={isLoading && !refreshControlLoading} />}
      />
      {isSearching && <View style={styles.searchBar}>{searchBar}</View>}
      <AddAccountsTooltip enable={isAccToolTipEnable} />
      {isSearching || orderBy !== 'RELEVANCE' ? (
        <VisibilityFlatList
          {...scrolling}
          data={searchText ? list.filter((row) => matchesSearch([...searchTermsOf(row), row.id], searchText)) : list}
          renderItem={({ item, index }) => coinRow(item, index)}
          keyExtractor={({ id }, index) => `${id}-${index}`}
          getItemLayout={(_, index) => ({ index, length: ROW, offset: ROW * index })}
          ListHeaderComponent={overview}
          ListEmptyComponent={
            searchText ? (
              <View style={styles.empty}>
                <Empty text={t('tokenFilter.noRecords')} imgWidth={100} imgHeight={100} />
              </View>
            ) : null
          }
        />
      ) : (
        <TokenSectionsByFamily
          {...scrolling}
          tokenList={list}
          amountVisible={amountVisible}
          onPress={({ id }) => openBalance({ id })}
          ListHeaderComponent={
            <>
              {overview}
              {mainAssets(list).map(coinRow)}
            </>
          }
        />
      )}
      <ReferralAlert />
      <ReviewModal componentId={componentId} />
    </Container>
  );
}

/**
 * `getItemLayout` multiplies this by the index, which spares the list from measuring its rows.
 * Every row must have exactly this height: one that is 10 pixels taller would put all later rows
 * 10 pixels off.
 */
const ROW = TokenItem.ITEM_HEIGHT;

const styles = StyleSheet.create({
  content: { paddingHorizontal: 16, paddingBottom: 16 },
  searchBar: { paddingHorizontal: 16 },
  empty: { height: 200 },
});
