/** The swap tab: the user chooses two assets and types the amount to pay or to receive. */
import { SelectorTiles } from '@ui/amountEntry';
import { metricsOf } from '@ui/amountEntry/adjustScreen';
import { GradientButton } from '@ui/buttons';
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, Text } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { RetryErrorBox } from '@ui/sendSummary';
import { ScreenSize, Spacing } from '@ui/tokens';
import { COIN } from '@wallet-sdk/coins';
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { useConstant } from '@/platform/useConstant';
import type { SwapForm, SwapFormAsset } from '@/services/swap/arithmetic';
import { checkIsValidKeyPair } from '@/services/swap/tokenLists';
import { balanceStatus } from '@/store/slices/accounts';
import { fetchKeyPairs } from '@/store/slices/swap';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { alertOf } from './alerts';
import { SwapAmountCard } from './SwapAmountCard';
import { createSwapEntry } from './swapEntry';
import { amountsOf, findExcess, reachesMinimum, type Side } from './swapForm';
import { VipTierButton } from './VipTierButton';
import { VipTierModal } from './VipTierModal';

/**
 * Height of the second amount card, in pixels. The keypad's size is calculated as if the screen were lower by this
 * height, because other screens with a keypad show only one amount.
 */
const SECOND_CARD_HEIGHT = 80;

/**
 * The label keeps the percentage while the value is a fraction: 25 gives "25%" and 0.25.
 */
const SHARES = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

/**
 * State comes from two places. The store's `swap` slice holds what was loaded from the exchange,
 * and `swapping` holds what the user chose and typed. Amounts, errors and the state of the buttons
 * are worked out from both on each render and aren't stored.
 */
export default function SwapScreen({ componentId }: ScreenProps) {
  const dispatch = useAppDispatch();
  const swap = useAppSelector((state) => state.swap);
  const { prices, keyPairs, swapTokens, vipTier, vipTierList, link } = swap;
  const family = useAppSelector((state) => state.assetControl.family);
  const isLoadingBalance = useAppSelector((state) => state.accounts.loadingBalance || state.selectAccounts.loading);
  const [isVipTierModalVisible, setVipTierModalVisible] = useState(false);
  // One entry serves this screen for as long as it is mounted. Its methods are handed over
  // detached, here and as callbacks below, so they must work without `this`.
  const swapping = useConstant(createSwapEntry);
  const { isVisible, base, quote, available, focus, entry } = useSyncExternalStore(swapping.subscribe, swapping.get);
  // The arrow function returns the result of `open`, which React then uses as the cleanup when the
  // screen unmounts. Braces around the call would drop that cleanup.
  useEffect(() => swapping.open(), []);
  useVisibility(componentId, (isShown) => void (isShown ? swapping.appear() : swapping.disappear()));
  const { heightContainer, heightKeyPad } = metricsOf(ScreenSize.height - SECOND_CARD_HEIGHT);

  const isPair = checkIsValidKeyPair(keyPairs, base.assetId, quote.assetId);
  // A string is compared by value, so the effect below ignores new asset objects with the same
  // ids. Assets A and B give "A-B", and trading places gives "B-A", which counts as a change. An
  // invalid pair gives an empty string, for which no prices are requested.
  const pair = isPair ? `${base.assetId}-${quote.assetId}` : '';
  useEffect(() => {
    if (isVisible && pair) swapping.fetchPrices();
  }, [isVisible, pair]);

  // Both parts are needed, because the modal looks up the next tier in the list. TypeScript also
  // uses this constant to rule out null for `vipTier` in the JSX below.
  const hasVipTier = vipTier !== null && vipTierList.length > 0;
  // An effect event reads the current `isVisible` and `hasVipTier` without making them
  // dependencies. Only new prices therefore trigger the request, not a change of visibility.
  const loadMissingTiers = useEffectEvent(() => {
    if (isVisible && !hasVipTier) swapping.loadTiers();
  });
  // The prices are refreshed regularly. If the fee tiers are missing because a request failed, they are requested again
  // after each refresh.
  useEffect(() => {
    // The dependency is the whole `prices` object, so a refresh that brings the same price still
    // counts if the slice stores a new object. Without a price, nothing is requested.
    if (prices.price) loadMissingTiers();
  }, [prices]);

  const arePairsKnown = swapTokens.length > 0;
  // A link names assets that have to be found in the token list, so it waits until that list is
  // filled. This effect doesn't clear `link`: while it stays set, returning to the screen runs
  // `followLink` again.
  useEffect(() => {
    if (isVisible && arePairsKnown && link) void swapping.followLink(link);
  }, [isVisible, arePairsKnown, link]);

  // The modal gets the id of the opposite asset, here the quote, and the base in `chooseQuote`.
  const chooseBase = () =>
    open('SelectAssetModal', {
      isQuote: false,
      assetId: quote.assetId,
      shouldOpenAccounts: true,
      onSelectedAsset: swapping.chooseBase,
    });
  const chooseQuote = () =>
    open('SelectAssetModal', { isQuote: true, assetId: base.assetId, onSelectedAsset: swapping.chooseQuote });

  const assets = { base, quote };
  // Since the amounts are derived from the entry and the prices, a price refresh can change them
  // without a key being pressed.
  const amounts = amountsOf(entry, prices, assets);
  const focused = focus === 'youPay' ? base : quote;
  // `available` is the balance of the base asset, so it applies only to the side that pays. The
  // receiving side gets '0' as a filler.
  const toForm = (side: Side, selectedAsset: SwapFormAsset): SwapForm => ({
    amount: amounts[side],
    selectedAsset,
    available: side === 'youPay' ? available : '0',
  });
  const youPay = toForm('youPay', base);
  const youGet = toForm('youGet', quote);

  const status = useAppSelector((state) => balanceStatus(state, state.assetControl.currentAddress ?? '', base.assetId));
  // The next lines rank the messages. If the balance is still unread, an excess is reported as a
  // balance that isn't updated, because the comparison used an unconfirmed number. Unknown
  // decimals come first and block the swap even if no excess was found.
  const tooMuch = findExcess(amounts.youPay, available, prices, assets);
  const unreadable = tooMuch && status === 'unread' ? t('error.notUpdated') : tooMuch;
  const excess = status === 'uncountable' ? t('swap.unknownDecimals') : unreadable;
  // `isBusy` blocks the next step, while `isLocked` below blocks typing. Loading fee tiers sets
  // only the first, so the user can go on typing meanwhile. A pull to refresh sets only the second
  // through `loadingPull`.
  const isBusy =
    swap.loading || isLoadingBalance || swap.isLoadingKeyPair || swap.isLoadingVipTierList || swap.isLoadingVipTier;
  const hasFailed = swap.fetchError || swap.fetchVipTierError;
  // The minimum is checked for the side that was typed (`entry.side`), whereas the hint from
  // `alertOf` follows the side in focus.
  const isValid = isPair && !excess && !hasFailed && !isBusy && reachesMinimum(amounts, entry.side, prices);
  const hasKeyPairs = keyPairs.length > 0;
  const isLocked = !hasKeyPairs || swap.loading || isLoadingBalance || swap.loadingPull;
  // `hasNoPair` requires a loaded list. Otherwise each asset would be reported as impossible to
  // swap before the pairs arrive.
  const alert = alertOf({
    isBusy,
    hasFailed,
    excess,
    prices,
    focus,
    amounts,
    assets,
    hasNoPair: hasKeyPairs && !isPair,
  });

  // Passes on the amounts and the price as they are at the moment of the press. It checks nothing
  // itself and relies on the button being disabled while `isValid` is false.
  const next = () =>
    open('SwapConfirmationScreen', {
      youPay,
      youGet,
      base: base.abbr,
      quote: quote.abbr,
      price: prices.price,
    });

  // The retry box replaces the cards only if there are no pairs at all, so a failed reload leaves
  // an earlier list usable. The dot key is disabled once the focused amount has a dot, or if the
  // asset has no decimals.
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
        refreshControl={<ThemedRefreshControl refreshing={swap.loadingPull} onRefresh={swapping.refresh} />}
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
                setActiveItem={swapping.chooseSide}
                onSelectAsset={chooseBase}
                hasKeyPairs={hasKeyPairs}
                testID="swap-input-youpay"
              />
              <SwapAmountCard
                type="youGet"
                header={t('swap.youGet')}
                data={youGet}
                active={focus === 'youGet'}
                setActiveItem={swapping.chooseSide}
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
            disabled={isLocked || status !== 'known'}
            onItemPress={swapping.chooseShare}
          />
        </View>
        <NumPad
          hasDot
          disabled={isLocked}
          disabledDotButton={amounts[focus].includes('.') || focused.precision === 0}
          height={heightKeyPad}
          heightContainer={heightContainer}
          testContainer="container-key-pad"
          onChange={swapping.onChangeAmount}
          onDelete={swapping.onDeleteAmount}
        />
      </ScrollView>
      <View style={styles.action}>
        <GradientButton text={t('swap.button.next')} disabled={!isValid} onPress={next} testID="swap-convert-button" />
      </View>
    </Container>
  );
}

/**
 * `minHeight` in `alert` reserves one line even for an empty message, so the layout doesn't jump
 * when a hint appears or goes.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  failure: { flexGrow: 1, justifyContent: 'center' },
  cards: { paddingHorizontal: Spacing.medium, gap: 8 },
  label: { flexGrow: 1, justifyContent: 'center', paddingHorizontal: Spacing.medium, paddingVertical: 4 },
  alert: { minHeight: 18, lineHeight: 18, marginTop: 2 },
  tiles: { marginHorizontal: 12 },
  action: { paddingHorizontal: Spacing.medium, paddingBottom: 12 },
});
