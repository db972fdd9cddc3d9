/** The swap tab: what to pay, what to get, and how much. */
import { SelectorTiles } from '@ui/amountEntry';
import { metricsOf } from '@ui/amountEntry/adjustScreen';
import { GradientButton } from '@ui/buttons';
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, Text } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { RetryErrorBox } from '@ui/sendSummary';
import { ScreenSize, Spacing } from '@ui/tokens';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ZEL_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { useVisibility } from '@/platform/navigation/useVisibility';
import {
  DEFAULT_ASSET,
  getSwapBaseQuoteInfo,
  NO_ASSET,
  type SwapForm,
  type SwapFormAsset,
} from '@/services/swap/arithmetic';
import { checkIsValidKeyPair, findInSwapToken, selectValidKeyPair } from '@/services/swap/tokenLists';
import { syncBalance } from '@/store/slices/accounts';
import { changeCurrentAddress, setSelectedAsset } from '@/store/slices/assetControl';
import {
  fetchKeyPairs,
  fetchSwapPrices,
  loadVipTier,
  loadVipTierList,
  removeManualSubscribeFetchkeyPairs,
  setSwapLink,
} from '@/store/slices/swap';
import { store, useAppDispatch, useAppSelector } from '@/store/store';
import type { SwapLinkData } from '@/utils/invoice';
import { openAccountsStore } from '@/wallet/accountsStore';
import { alertOf } from './alerts';
import { SwapAmountCard } from './SwapAmountCard';
import {
  amountsOf,
  deleteKey,
  type Entry,
  findExcess,
  NOTHING,
  reachesMinimum,
  type Side,
  shareOf,
  typeKey,
} from './swapForm';
import { toFormAsset } from './toFormAsset';
import { VipTierButton } from './VipTierButton';
import { VipTierModal } from './VipTierModal';

/** What other amount entries have room for. */
const SECOND_AMOUNT = 80;

const SHARES = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

const readAvailable = (assetId: string) => {
  const { currentAddress, family } = store.getState().assetControl;
  if (!currentAddress) return '0';
  return openAccountsStore().getBalancesController(currentAddress, family).withStaking(assetId).value || '0';
};

export default function SwapScreen({ componentId }: ScreenProps) {
  const dispatch = useAppDispatch();
  const swap = useAppSelector((state) => state.swap);
  const { prices, keyPairs, swapTokens, vipTier, vipTierList } = swap;
  const family = useAppSelector((state) => state.assetControl.family);
  const isLoadingBalance = useAppSelector((state) => state.accounts.loadingBalance || state.selectAccounts.loading);
  const [isVisible, setVisible] = useState(false);
  const [isVipTierModalVisible, setVipTierModalVisible] = useState(false);
  const [base, setBase] = useState(DEFAULT_ASSET);
  const [quote, setQuote] = useState(NO_ASSET);
  const [available, setAvailable] = useState('0');
  const [focus, setFocus] = useState<Side>('youPay');
  const [entry, setEntry] = useState<Entry>(NOTHING);
  const { heightContainer, heightKeyPad } = metricsOf(ScreenSize.height - SECOND_AMOUNT);

  // --- The pair and its prices ---

  const isPair = checkIsValidKeyPair(keyPairs, base.assetId, quote.assetId);
  const candidate = isPair ? null : selectValidKeyPair(keyPairs, base.assetId, swapTokens);
  // Before anything is drawn: the amounts of another asset would be wrong.
  if (candidate && candidate.id !== quote.assetId) setQuote(toFormAsset(candidate));

  const fetchPrices = useEffectEvent((pull: boolean) => {
    const pair = getSwapBaseQuoteInfo({ selectedAsset: base }, { selectedAsset: quote });
    if (pair) dispatch(fetchSwapPrices(pair, amounts.youPay, true, pull));
  });
  useEffect(() => {
    if (isVisible && isPair) fetchPrices(false);
  }, [isVisible, isPair, base.assetId, quote.assetId]);

  const hasVipTier = vipTier !== null && vipTierList.length > 0;
  function loadTiers() {
    const { currentAddress } = store.getState().assetControl;
    dispatch(loadVipTierList());
    if (currentAddress) dispatch(loadVipTier(currentAddress));
  }
  const askForTiers = useEffectEvent(() => {
    if (isVisible && !hasVipTier) loadTiers();
  });
  // The prices come anew by themselves; tiers that couldn't be read are asked for with them.
  useEffect(() => askForTiers(), [prices]);

  // --- Coming and going ---

  /** The balance of what is paid, and of what pays for it. */
  async function refreshBalances(assetId: string) {
    const { currentAddress, family } = store.getState().assetControl;
    if (!currentAddress) return;
    setAvailable(readAvailable(assetId));
    const ids = new Set([assetId, String(family), ...(family === COIN.TRX ? [ZEL_ADDRESS] : [])]);
    loadTiers();
    await Promise.all([...ids].map((id) => dispatch(syncBalance(currentAddress, family, id, { forceUpdate: true }))));
    setAvailable(readAvailable(store.getState().assetControl.selectedAsset.get('id') ?? assetId));
  }

  async function appear() {
    setVisible(true);
    dispatch(fetchKeyPairs());
    const { selectedAsset, currentMode, family } = store.getState().assetControl;
    const id = selectedAsset.get('id');
    // Who only watches an account can't pay with it.
    const own = currentMode === ACCOUNT_TYPE.READONLY && openAccountsStore().getAddressesWithoutWatchMode(family)[0];
    try {
      if (!id) await dispatch(setSelectedAsset(base.assetId));
      else if (own) await dispatch(changeCurrentAddress(own, family));
    } catch {
      // Logged where it failed; the balance shows nothing to pay with.
    }
    // By now a link may have chosen another one.
    const selected = store.getState().assetControl.selectedAsset;
    if (id && selected.get('id') === id && id !== base.assetId) {
      const token = findInSwapToken(store.getState().swap.swapTokens, id);
      const name = selectedAsset.get('name') ?? '';
      setBase(
        token
          ? toFormAsset(token)
          : {
              ...{ assetId: id, name, abbr: selectedAsset.get('abbr') || name, icon: selectedAsset.get('icon') ?? '' },
              ...{ precision: selectedAsset.get('precision') ?? 0, family },
            },
      );
    }
    await refreshBalances(id ?? base.assetId);
  }

  const followLink = useEffectEvent(async ({ baseToken, quoteToken }: SwapLinkData) => {
    dispatch(setSwapLink(null));
    const [paid, got] = [baseToken, quoteToken].map((id) => findInSwapToken(swapTokens, id ?? ''));
    if (!paid || !got || !checkIsValidKeyPair(keyPairs, paid.id, got.id)) return;
    await dispatch(setSelectedAsset(paid.id)).catch(() => {}); // Logged where it failed.
    setBase(toFormAsset(paid));
    setQuote(toFormAsset(got));
    setEntry(NOTHING);
    await refreshBalances(paid.id);
  });
  const arePairsKnown = swapTokens.length > 0;
  useEffect(() => {
    if (isVisible && arePairsKnown && swap.link) followLink(swap.link);
  }, [isVisible, arePairsKnown, swap.link]);

  useVisibility(componentId, (isShown) => {
    if (isShown) return void appear();
    dispatch(removeManualSubscribeFetchkeyPairs());
    setEntry(NOTHING);
    setVisible(false);
  });

  function refresh() {
    loadTiers();
    fetchPrices(true);
  }

  // --- Choosing assets ---

  const chooseBase = () =>
    open('SelectAssetModal', {
      isQuote: false,
      assetId: quote.assetId,
      shouldOpenAccounts: true,
      // The wallet's selection follows: this screen takes it up when it comes back.
      onSelectedAsset: async (asset, address) => {
        setBase(asset);
        await dispatch(setSelectedAsset(asset.assetId, address)).catch(() => {}); // Logged where it failed.
      },
    });
  const chooseQuote = () =>
    open('SelectAssetModal', {
      isQuote: true,
      assetId: base.assetId,
      onSelectedAsset: async (asset) => setQuote(asset),
    });

  // --- Amounts ---

  const assets = { base, quote };
  const amounts = amountsOf(entry, prices, assets);
  const focused = focus === 'youPay' ? base : quote;
  const type = (text: string) => setEntry({ side: focus, text });
  const toForm = (side: Side, selectedAsset: SwapFormAsset): SwapForm => ({
    ...{ amount: amounts[side], selectedAsset },
    available: side === 'youPay' ? available : '0',
  });
  const [youPay, youGet] = [toForm('youPay', base), toForm('youGet', quote)];

  const excess = findExcess(amounts.youPay, available, prices, assets);
  const isBusy =
    swap.loading || isLoadingBalance || swap.isLoadingKeyPair || swap.isLoadingVipTierList || swap.isLoadingVipTier;
  const hasFailed = swap.fetchError || swap.fetchVipTierError;
  const isValid = isPair && !excess && !hasFailed && !isBusy && reachesMinimum(amounts, entry.side, prices);
  const hasKeyPairs = keyPairs.length > 0;
  const isLocked = !hasKeyPairs || swap.loading || isLoadingBalance || swap.loadingPull;
  const alert = alertOf({
    ...{ isBusy, hasFailed, excess, prices, focus, amounts, assets },
    hasNoPair: hasKeyPairs && !isPair && !candidate,
  });

  const next = () =>
    open('SwapConfirmationScreen', {
      ...{ youPay, youGet, base: base.abbr, quote: quote.abbr, price: prices.price },
    });

  return (
    <Container>
      <NavigationHeader
        title={t('swap.title')}
        testID="swap-title"
        rightComponent={
          hasVipTier &&
          family === COIN.TRX &&
          !swap.fetchVipTierError && (
            <VipTierButton vipTier={vipTier} arrow onPress={() => setVipTierModalVisible(true)} />
          )
        }
      />
      {hasVipTier && (
        <VipTierModal
          list={vipTierList}
          vipTier={vipTier}
          isVisible={isVipTierModalVisible}
          onClose={() => setVipTierModalVisible(false)}
        />
      )}
      <ScrollView
        contentContainerStyle={styles.content}
        refreshControl={<ThemedRefreshControl refreshing={swap.loadingPull} onRefresh={refresh} />}
      >
        {swap.fetchKeyPairError && !hasKeyPairs ? (
          <View style={styles.failure}>
            <RetryErrorBox
              message={t('swap.alert.couldNotFetchKeyPair')}
              isLoading={swap.isLoadingKeyPair}
              onPress={() => dispatch(fetchKeyPairs())}
            />
          </View>
        ) : (
          <>
            <View role="radiogroup" style={styles.cards}>
              <SwapAmountCard
                type="youPay"
                header={t('swap.youPay')}
                data={youPay}
                active={focus === 'youPay'}
                setActiveItem={setFocus}
                onSelectAsset={chooseBase}
                hasKeyPairs={hasKeyPairs}
                testID="swap-input-youpay"
              />
              <SwapAmountCard
                type="youGet"
                header={t('swap.youGet')}
                data={youGet}
                active={focus === 'youGet'}
                setActiveItem={setFocus}
                onSelectAsset={chooseQuote}
                proximity
                hasKeyPairs={hasKeyPairs}
                testID="swap-input-youget"
              />
            </View>
            <View style={styles.label} testID="swap-label-amount">
              <Text size="tiny" align="center" color="swap.labelTextColor">
                {t(focus === 'youGet' ? 'swap.keyPadLabelGet' : 'swap.keyPadLabelPay')}
              </Text>
              <Text
                size="xsmall"
                align="center"
                role={alert.isError ? 'alert' : undefined}
                color={alert.isError ? 'common.errorText' : 'swap.alertTextColor'}
                testID="swap-alert"
                style={styles.alert}
              >
                {alert.text}
              </Text>
            </View>
          </>
        )}
        <View style={styles.tiles}>
          <SelectorTiles
            options={SHARES}
            disabled={isLocked}
            onItemPress={(share) => setEntry({ side: 'youPay', text: shareOf(available, share, base.precision) })}
          />
        </View>
        <NumPad
          hasDot
          disabled={isLocked}
          disabledDotButton={amounts[focus].includes('.') || focused.precision === 0}
          height={heightKeyPad}
          heightContainer={heightContainer}
          testContainer="container-key-pad"
          onChange={(key) => type(typeKey(amounts[focus], key, focused.precision))}
          onDelete={() => {
            if (new BigNumber(amounts[focus]).gt(0) || amounts[focus].length > 1) type(deleteKey(amounts[focus]));
          }}
        />
      </ScrollView>
      <View style={styles.action}>
        <GradientButton text={t('swap.button.next')} disabled={!isValid} onPress={next} testID="swap-convert-button" />
      </View>
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  failure: { flexGrow: 1, justifyContent: 'center' },
  cards: { paddingHorizontal: Spacing.medium, gap: 8 },
  label: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: Spacing.medium, paddingVertical: 4 },
  alert: { minHeight: 18, lineHeight: 18, marginTop: 2 },
  tiles: { marginHorizontal: 12 },
  action: { paddingHorizontal: Spacing.medium, paddingBottom: 12 },
});
