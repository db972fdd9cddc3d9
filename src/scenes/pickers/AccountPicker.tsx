/**
 * Common part of the two screens for choosing an account, `SelectAccounts` and `SelectAccountsPay`: a search field, a
 * row of coins, and a list of accounts with their balances.
 */
import { SyncButton, ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, Empty, SafeAreaView, Text, Touchable } from '@ui/kit';
import { VisibilityFlatList } from '@ui/lists';
import { ACCOUNT_TYPE, type CoinId } from '@wallet-sdk/coins';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { useConstant } from '@/platform/useConstant';
import { clearSelectedAccountStore } from '@/store/slices/selectAccounts';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AddressBookCard, familyColor } from '../shared/AddressBookCard';
import { matchesSearch } from '../shared/assetSearch';
import { CoinSelectorList } from '../shared/CoinSelectorList';
import { bringForward, type Choice, findCoins, firstChoice, isBrowserCoin } from './coinLists';
import type { SelectAccountsOptions } from './selectAccountsOptions';

/**
 * `onSubmit` and `onCancel` are left out because the picker itself reports no result. The screens
 * around it do so, in the `selectAddress` and `goBack` that they pass in.
 */
interface Props extends Omit<SelectAccountsOptions, 'onSubmit' | 'onCancel'>, ScreenProps {
  isLoading: boolean;
  /** Loads the accounts of a chain with their balances of an asset. `pull` is true after a pull to refresh. */
  selectFamily: (family: CoinId, assetId: string, pull: boolean) => void;
  /** Called with the chosen account. Resolves to false if the choice failed, so that the user can choose again. */
  selectAddress: (address: string, family: CoinId, assetId: string) => Promise<boolean>;
}

/**
 * Milliseconds without a keystroke before the coin search runs. Each search that runs also loads
 * accounts.
 */
const SEARCH_DELAY = 800;
/**
 * Used for the style of a card and for `getItemLayout`, which have to agree: the list takes the
 * row with index 10 to start at 800 without measuring it. Padding or a gap between rows would make
 * these offsets wrong.
 */
const CARD_HEIGHT = 80;

export function AccountPicker(options: Props) {
  const { componentId, onOpen, goBack, isLoading, selectFamily, selectAddress } = options;
  const { canShowSelectFamilyList = true, hasTokenList = false, isBrowser = false } = options;
  const { hideWatchMode = false, canGoBack = true, currentAddress } = options;
  const dispatch = useAppDispatch();
  const { selectAccounts, selectAccountsAddress, selectAccountsFamily, loadingPull, coins } = useAppSelector(
    (state) => state.selectAccounts,
  );
  // In the browser, the search and the reordering start from this narrowed list too, so they can't
  // bring back a coin that the browser doesn't support.
  const allCoins = isBrowser ? coins.filter(({ id }) => isBrowserCoin(id)) : coins;

  const [inputSearch, setInputSearch] = useState('');
  const [coinsList, setCoinsList] = useState(allCoins);
  const selection = useAppSelector((state) => state.assetControl);
  // The opening choice is needed later as well: a search that is cleared or finds nothing returns
  // to it, and an account is marked as selected only while its asset is shown.
  const first = useConstant(() => firstChoice(options, selection.family, selection.selectedAsset.get('id')));
  const [current, setCurrent] = useState(first);
  const searchTimer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // An effect event sees the latest `onOpen` without being a dependency. A parent that passes a
  // new function on each render therefore doesn't restart the effect below, whose cleanup would
  // clear the listed accounts.
  const reportOpen = useEffectEvent(() => onOpen?.());
  useEffect(() => {
    reportOpen();
    return () => {
      // A search that is still waiting would otherwise run after the screen is gone and load
      // accounts for it.
      clearTimeout(searchTimer.current);
      dispatch(clearSelectedAccountStore());
    };
  }, [dispatch]);

  // If `canGoBack` is false, the key does nothing here, just as the header then gets no `onBack`.
  useBackKey(() => {
    if (canGoBack) void goBack();
  });

  const sync = (pull: boolean) => selectFamily(current.family, current.assetId, pull);
  // The accounts for the opening choice are requested here, as the effect above loads nothing.
  // When the screen becomes visible again, the coin chosen last is reloaded.
  useVisibility(componentId, (isVisible) => {
    if (isVisible) sync(false);
  });

  // The choice is passed on directly instead of through `sync`, because `current` keeps its old
  // value until the next render and `sync` would load the previous coin.
  function chooseCoin(choice: Choice) {
    setCurrent(choice);
    selectFamily(choice.family, choice.assetId, false);
  }

  // Without a token list, the text just filters the account names in `rows`, at once and without
  // loading. With one, the text looks for coins, and the first match becomes the current coin
  // after the delay. Three letters typed quickly thus cause one load, not three.
  function search(text: string) {
    setInputSearch(text);
    if (!hasTokenList) return;
    clearTimeout(searchTimer.current);
    if (text) {
      searchTimer.current = setTimeout(() => {
        const found = findCoins(allCoins, text);
        setCoinsList(found);
        // If nothing matches, `coinsList` is empty, which also empties `rows`, while the current
        // coin falls back to the opening choice.
        chooseCoin(found[0] ? { family: found[0].family, assetId: found[0].id } : first);
      }, SEARCH_DELAY);
    } else {
      // An empty text takes effect at once. The timer was stopped above, so an older search can't
      // replace the full list afterwards.
      setCoinsList(allCoins);
      chooseCoin(first);
    }
  }
  function clearSearch() {
    search('');
    if (hasTokenList) Keyboard.dismiss();
  }

  // With a token list, the text is meant for coins, so names aren't compared with it. All accounts
  // stay visible as long as at least one coin matches.
  const rows = selectAccounts
    .filter(({ type }) => !(hideWatchMode && type === ACCOUNT_TYPE.READONLY))
    .filter(({ name }) => (hasTokenList ? coinsList.length > 0 : matchesSearch([name], inputSearch)))
    .map((row) => ({ ...row, id: row.address }));
  /**
   * False until the accounts of the current chain are loaded. Until then, an empty list doesn't mean that the user has
   * no accounts on this chain.
   */
  const isListed = selectAccountsFamily === current.family;

  // A ref changes immediately, whereas state would change only with the next render, so a second
  // quick tap is refused. After a successful choice it stays true while the screen closes. A
  // failed one resolves to false and allows another tap.
  const isPicked = useRef(false);
  function pick(row: (typeof rows)[number]) {
    if (isPicked.current) return;
    isPicked.current = true;
    requestAnimationFrame(async () => {
      Keyboard.dismiss();
      // The chain comes from the listed rows, not from the current coin. Right after a switch from
      // TRON to Ethereum, the TRON accounts can still be on display, and a tap on one must not
      // pair its address with Ethereum. `row.assetId` is used for the same reason.
      isPicked.current = await selectAddress(row.address, selectAccountsFamily ?? current.family, row.assetId);
    });
  }

  return (
    <SafeAreaView>
      <NavigationHeader
        title={t('selectAccount.title')}
        onBack={canGoBack ? goBack : undefined}
        rightComponent={isLoading && <SyncButton loading />}
      />
      {/* Placed above the list instead of in its header, because the header would scroll away in a browser. */}
      <View style={styles.header}>
        <View style={styles.search}>
          <LabeledTextInput
            value={inputSearch}
            onChangeText={search}
            placeholder={t(hasTokenList ? 'selectAccount.searchCoin' : 'selectAccount.searchAccount')}
            rightContent={() =>
              inputSearch ? (
                <Touchable aria-label={t('settings.cancel')} hitSlop={12} onPress={clearSearch}>
                  <CVIcon name="close" size={20} color="selectAccount.inputIcon" />
                </Touchable>
              ) : (
                <CVIcon name="search" size={21} color="selectAccount.inputIcon" />
              )
            }
          />
        </View>
        {canShowSelectFamilyList && (
          <CoinSelectorList
            coins={coinsList}
            selectedCoin={current.assetId}
            onSelect={(family, id) => {
              chooseCoin({ family, assetId: id });
              Keyboard.dismiss();
            }}
            organizeCoinsList={(id) => setCoinsList(bringForward(allCoins, id))}
          />
        )}
      </View>
      <VisibilityFlatList
        data={rows}
        keyExtractor={({ address }) => address}
        getItemLayout={(_, index) => ({ index, length: CARD_HEIGHT, offset: CARD_HEIGHT * index })}
        keyboardShouldPersistTaps="always"
        keyboardDismissMode="on-drag"
        refreshControl={<ThemedRefreshControl refreshing={loadingPull} onRefresh={() => sync(true)} />}
        ListEmptyComponent={
          isListed ? (
            <View style={styles.empty}>
              <Empty imgWidth={100} imgHeight={100} text={t('selectAccount.noRecords')} />
            </View>
          ) : null
        }
        renderItem={({ item: row, index }) => (
          <View style={styles.card}>
            <AddressBookCard
              item={row}
              index={index}
              borderColor={familyColor(selectAccountsFamily)}
              selected={row.address === (currentAddress ?? selectAccountsAddress) && current.assetId === first.assetId}
              rightContent={() => <Value value={row.value} assetName={row.assetName} />}
              onCardPress={() => pick(row)}
            />
          </View>
        )}
      />
    </SafeAreaView>
  );
}

/**
 * A long amount gets a smaller font and gives up width, while the asset name keeps its own (see
 * `amount` and `ticker` in the styles). Without an asset name, the amount stands alone.
 */
const Value = ({ value, assetName }: { value: string; assetName: string | null }) => (
  <View style={styles.value}>
    <Text size="xsmall" numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
      {value}
    </Text>
    {assetName ? (
      <Text size="xsmall" numberOfLines={1} style={styles.ticker}>
        {assetName}
      </Text>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  header: { gap: 8, paddingBottom: 16 },
  search: { paddingHorizontal: 16 },
  card: { height: CARD_HEIGHT, justifyContent: 'center' },
  value: { flexDirection: 'row', justifyContent: 'flex-end', gap: 4, paddingRight: 16 },
  amount: { flexShrink: 1 },
  ticker: { flexShrink: 0 },
  empty: { height: 200 },
});
