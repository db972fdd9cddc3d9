/** Screen for one coin or token: the balance of each account on its chain, and the history of the selected account. */
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, DropTrigger } from '@ui/kit';
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Animated, FlatList } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { scenes } from '@/navigation/scenes';
import { motionTime } from '@/platform/motion';
import { onCommand } from '@/platform/navigation/navigation';
import { useIsSeen } from '@/platform/navigation/useIsSeen';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { fetchMissingOffers } from '@/store/offers';
import { balanceNavigate, openSelectAccounts } from '@/store/openers';
import { hasReadingFailed, loadAccounts } from '@/store/slices/accounts';
import { loadTokens } from '@/store/slices/balanceTokens';
import { fetchEstimatedFee } from '@/store/slices/globals';
import { hasPendingRow, historyState, syncTransactions } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { isUrl } from '@/utils/texts';
import type { CarouselHandle } from '../shared/CardCarousel';
import { copyAddress } from '../shared/copyAddress';
import { REFRESH_INTERVAL, useRefreshWhileVisible } from '../shared/useRefreshWhileVisible';
import { useRetry } from '../shared/useRetry';
import { AccountCarousel } from './AccountCarousel';
import { refreshOnDemand, refreshPriceAndBalance, scrollToAccountSoon, selectAccount } from './accountActions';
import { BalanceNavigation } from './BalanceNavigation';
import { ExplainFeeModal } from './ExplainFeeModal';
import { PermissionGate } from './PermissionGate';
import { Tabs } from './Tabs';
import { ToolTip, type TooltipContent } from './ToolTip';

interface Props extends ScreenProps {
  /**
   * If true, the balance is refreshed each time the screen appears, even if the last refresh was less than a minute
   * ago.
   */
  forceUpdateBalance?: boolean;
}

const EXPLANATION_DELAY = 2_000;
/**
 * Time between two refreshes while a transaction is pending, in milliseconds. Shorter than usual, so that the user soon
 * sees that the transaction was mined.
 */
const PENDING_INTERVAL = 15_000;
/** Duration of the scroll animation that moves the tabs to the top of the screen, in milliseconds. */
const SCROLL_TIME = 250;
const SIGNING = [ACCOUNT_TYPE.MNEMONIC, ACCOUNT_TYPE.PRIVATEKEY];

export default function BalanceSceneWrapper({ componentId, goBack, forceUpdateBalance = false }: Props) {
  const dispatch = useAppDispatch();
  const { selectedAsset, currentAddress, currentMode, family, lastSelectedAccount } = useAppSelector(
    (state) => state.assetControl,
  );
  const accounts = useAppSelector((state) => state.accounts.accounts);
  const canBeStaked = useAppSelector(({ staking }) =>
    staking.stakingTokenList.some(({ id }) => id === selectedAsset.get('id')),
  );
  const canBeBought = useAppSelector(
    ({ globals, buyCrypto }) =>
      globals.remoteConfig.enableSimplex === true &&
      buyCrypto.simplexCryptoCurrencies.some(({ id }) => id === selectedAsset.get('id')),
  );
  const assetId = selectedAsset.get('id') ?? '';
  const abbr = selectedAsset.get('abbr') ?? '';
  const icon = selectedAsset.get('icon');

  const carousel = useRef<CarouselHandle>(null);
  const [tooltip, setTooltip] = useState<TooltipContent>();
  const [safeAreaHeight, setSafeAreaHeight] = useState(0);
  const page = useRef<FlatList>(null);
  const scrolled = useRef(0);
  /**
   * Animates the scroll position step by step, because React Native doesn't let the app choose the speed of its own
   * scroll animation.
   */
  function scrollTo(offset: number) {
    const way = new Animated.Value(scrolled.current);
    way.addListener(({ value }) => page.current?.scrollToOffset({ offset: value, animated: false }));
    Animated.timing(way, { toValue: offset, duration: motionTime(SCROLL_TIME), useNativeDriver: false }).start();
  }
  const closeTooltip = () => setTooltip(undefined);

  // Runs before the next paint, so that the balances of the previously selected asset never appear on this screen.
  const loadRows = useEffectEvent(() => dispatch(loadAccounts(selectedAsset)));
  useLayoutEffect(() => {
    if (assetId) loadRows();
  }, [assetId]);

  const accountsBefore = useRef(accounts);
  const showSelectedCard = useEffectEvent(() => dispatch(scrollToAccountSoon(carousel, currentAddress)));
  useEffect(() => {
    const before = accountsBefore.current;
    accountsBefore.current = accounts;
    const isSameFamily = before[0]?.family === accounts[0]?.family;
    if (isSameFamily && before.length !== accounts.length) showSelectedCard();
  }, [accounts]);

  const [isShown, setShown] = useState(false);
  useVisibility(componentId, setShown);
  const [isExplanationDue, setExplanationDue] = useState(false);
  /** The token whose explanation the user has closed. Empty once another asset is selected. */
  const [explainedId, setExplainedId] = useState('');
  if (explainedId && explainedId !== assetId) setExplainedId('');

  const appear = useEffectEvent(() => {
    // The user may have selected another account on another screen. The card of that account must then move to the
    // middle.
    showSelectedCard();
    void dispatch(fetchEstimatedFee(family));
  });
  const leave = useEffectEvent(() => void goBack());
  useEffect(() => {
    if (!isShown) return;
    appear();
    const timer = setTimeout(() => setExplanationDue(true), EXPLANATION_DELAY);
    // If the user presses the home tab while that tab is already active, this screen closes and the home screen
    // appears.
    const remove = onCommand(({ name, options }) => {
      if (name === 'selectTab' && options?.currentTabIndex === scenes.homeTabIndex) queueMicrotask(() => leave());
    });
    return () => {
      clearTimeout(timer);
      setExplanationDue(false);
      remove();
    };
  }, [isShown]);

  const isSeen = useIsSeen() && isShown;
  const hasFailed = useAppSelector((state) => hasReadingFailed(state, currentAddress ?? '', assetId));
  const hasHistoryFailed = useAppSelector(
    (state) => historyState(state) === 'failed' && !state.transactions.loadingTransactions,
  );
  const readHistory = () => currentAddress && dispatch(syncTransactions(family, currentAddress));
  const subject = `${currentAddress}-${assetId}`;
  useRetry(isSeen && hasFailed, () => dispatch(refreshPriceAndBalance({})), subject);
  useRetry(isSeen && hasHistoryFailed, readHistory, subject);

  // While a transaction is pending, the balance and the history are refreshed more often than usual, but the price
  // isn't.
  const hasPending = useAppSelector(hasPendingRow);
  const refresh = (isStale: boolean) => {
    dispatch(fetchMissingOffers());
    const options = { forcePrice: isStale && !hasPending, forceBalance: isStale || forceUpdateBalance };
    void dispatch(refreshPriceAndBalance(options));
    // The tabs of this screen load the history and the tokens when they appear. So both are only loaded here once they
    // are stale.
    if (!isStale) return;
    void readHistory();
    void dispatch(loadTokens({ isQuiet: true }));
  };
  useRefreshWhileVisible(isSeen, refresh, hasPending ? PENDING_INTERVAL : REFRESH_INTERVAL);

  const copy = (address: string) => copyAddress(address, t('balance.clipboardCopied'));

  const chooseAccount = () =>
    openSelectAccounts({
      allowedFamily: family,
      assetId,
      canShowSelectFamilyList: true,
      hasTokenList: true,
      onSubmit: (address) => dispatch(scrollToAccountSoon(carousel, address, true)),
    });

  return (
    <Container testID="balance-content" onLayout={({ nativeEvent }) => setSafeAreaHeight(nativeEvent.layout.height)}>
      <NavigationHeader
        height={84}
        onBack={goBack}
        titleComponent={
          <DropTrigger
            name={abbr}
            icon={isUrl(icon) ? { uri: icon } : undefined}
            sourceFamily={selectedAsset.get('familyIcon') ?? undefined}
            price={selectedAsset.get('price') ?? undefined}
            currency={selectedAsset.get('currency') ?? undefined}
            onPress={chooseAccount}
            testID="balance-family-select"
          />
        }
      />
      {/* A `FlatList` without rows instead of a `ScrollView`: only inside a `FlatList` do the long lists of the tabs skip rendering rows that are off screen. */}
      <FlatList
        ref={page}
        data={[]}
        renderItem={null}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => {
          scrolled.current = nativeEvent.contentOffset.y;
        }}
        refreshControl={
          <ThemedRefreshControl refreshing={false} onRefresh={() => dispatch(refreshOnDemand({ isPull: true }))} />
        }
        ListHeaderComponent={
          <>
            <AccountCarousel
              key={`${accounts[0]?.family}-${accounts.length}`}
              ref={carousel}
              data={accounts}
              precision={selectedAsset.get('precision') ?? 0}
              isOnTron={selectedAsset.get('showBandwidthEnergy') ?? false}
              showStakingUnconfirmed={selectedAsset.get('showStakingUnconfirmed') ?? false}
              tokenName={abbr || (selectedAsset.get('name') ?? '')}
              firstItem={lastSelectedAccount}
              currentAddress={currentAddress}
              tooltipIsOpen={tooltip !== undefined}
              onChangeAccount={(address) => {
                closeTooltip();
                dispatch(selectAccount(address));
              }}
              handleTooltip={(content) => setTooltip(tooltip ? undefined : content)}
              closeTooltip={closeTooltip}
              onCopy={copy}
            />
            {tooltip && <ToolTip {...tooltip} family={family} onPress={closeTooltip} />}
            {currentMode !== null && (
              <PermissionGate modesEnabled={SIGNING} mode={currentMode}>
                <BalanceNavigation
                  actions={{
                    freeze: selectedAsset.get('canFreeze') ?? false,
                    votes: selectedAsset.get('canVotes') ?? false,
                    staking: canBeStaked,
                    buyCrypto: canBeBought,
                  }}
                  onPress={balanceNavigate}
                />
              </PermissionGate>
            )}
            <Tabs safeAreaHeight={safeAreaHeight} onOpen={scrollTo} />
          </>
        }
      />
      <ExplainFeeModal
        showModal={isExplanationDue && explainedId === ''}
        tokenName={abbr}
        tokenId={assetId}
        family={family}
        onPress={() => {
          setExplanationDue(false);
          setExplainedId(assetId);
        }}
      />
    </Container>
  );
}
