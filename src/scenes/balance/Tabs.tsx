/**
 * The tabs below the account cards: the history and, depending on the asset, its tokens, price chart and market data.
 */
import { GradientButton } from '@ui/buttons';
import { AlertModal, SyncButton } from '@ui/feedback';
import { IconButton } from '@ui/header';
import type { IconName } from '@ui/icons/CVIcon';
import { Button, Row, Text, View } from '@ui/kit';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { SWIPER_TABS_IDS } from '@/config/constants';
import { type TextKey, t } from '@/i18n/translator';
import { loadTokens } from '@/store/slices/balanceTokens';
import { loadTokenInfo } from '@/store/slices/tokenInfo';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { retryUntilRead } from '@/utils/retryUntilRead';
import { capitalizeFirstLetter } from '@/utils/texts';
import { statusStore } from '@/wallet/status/statusStore';
import { TokenInfoTab } from '../market/TokenInfoTab';
import { TokenPriceTab } from '../market/TokenPriceTab';
import { TransactionsScene } from '../transactions/TransactionsScene';
import { refreshHistory, refreshOnDemand } from './accountActions';
import { BalanceTokensTab } from './BalanceTokensTab';
import { PagedSwiper } from './PagedSwiper';
import { getSwiperHeight } from './swiperHeight';

const { TRANSACTIONS_TAB, TOKENS_TAB, PRICE_TAB, INFO_TAB } = SWIPER_TABS_IDS;

/** Heights of the screen's header and of the tab bar with its margin, in pixels. */
const HEADER = 84;
const TABS = 59;

interface BalanceTabItem {
  id: number;
  /** Name of the tab's icon. */
  name: IconName;
  title: TextKey;
  enabled: boolean;
  page: ReactNode;
}

interface Props {
  /** Height of the whole screen without the system bars, in pixels. */
  safeAreaHeight: number;
  /**
   * Called when the user presses a tab other than the history. The balance screen then scrolls the tab bar up to the
   * screen's header. `top` is the vertical position of the tab bar, in pixels.
   */
  onOpen: (top: number) => void;
}

export function Tabs({ safeAreaHeight, onOpen }: Props) {
  const dispatch = useAppDispatch();
  const { selectedAsset, currentAddress, currentMode } = useAppSelector((state) => state.assetControl);
  const { loading: loadingTokens, error, tokens } = useAppSelector((state) => state.balanceTokens);
  const tokenInfo = useAppSelector((state) => state.tokenInfo.info);
  const loadingTransactions = useAppSelector((state) => state.transactions.loadingTransactions);
  const assetId = selectedAsset.get('id') ?? '';

  const pager = useRef<{ onSelect: (index: number) => void }>(null);
  const row = useRef({ y: 0 });
  /**
   * True if the user has opened a tab other than the history. That tab is then at least as high as the screen, even
   * while its content is loading. If it were lower, the screen couldn't scroll far enough to move the tab bar up to the
   * header.
   */
  const [isOpened, setOpened] = useState(false);
  const [currSwiperIndex, setCurrSwiperIndex] = useState<number>(TRANSACTIONS_TAB);
  useEffect(() => {
    if (assetId) pager.current?.onSelect(0);
  }, [assetId]);

  useEffect(() => {
    let isShown = true;
    void retryUntilRead(
      () => dispatch(loadTokenInfo(assetId)),
      () => isShown,
    );
    return () => {
      isShown = false;
    };
  }, [dispatch, assetId]);
  useEffect(() => {
    if (assetId && currentAddress) void dispatch(loadTokens());
  }, [dispatch, assetId, currentAddress]);
  useEffect(() => {
    if (currSwiperIndex === TOKENS_TAB) void dispatch(loadTokens());
  }, [dispatch, currSwiperIndex]);

  const onSyncTransactions = () => dispatch(refreshHistory());

  const swiperItems: BalanceTabItem[] = [
    {
      id: TRANSACTIONS_TAB,
      name: 'transfer',
      title: 'balance.swiper.transactionsTitle',
      enabled: true,
      page: <TransactionsScene onSyncTransactions={onSyncTransactions} />,
    },
    {
      id: TOKENS_TAB,
      name: 'menu-currency',
      title: 'balance.swiper.tokensTitle',
      enabled: selectedAsset.get('hasTokens') === true,
      page:
        loadingTokens && tokens.length === 0 ? (
          <View align="center" padding={50}>
            <SyncButton loading />
          </View>
        ) : (
          <BalanceTokensTab amountVisible={statusStore.amountVisible} tokens={tokens} />
        ),
    },
    {
      id: PRICE_TAB,
      name: 'line-chart',
      title: 'balance.swiper.priceTitle',
      enabled: tokenInfo !== null,
      page: <TokenPriceTab canFetch={currSwiperIndex === PRICE_TAB} />,
    },
    {
      id: INFO_TAB,
      name: 'info-ballon',
      title: 'balance.swiper.tokenInfo',
      enabled: tokenInfo !== null,
      page: tokenInfo && (
        <TokenInfoTab
          data={tokenInfo}
          assetAbbr={selectedAsset.get('abbr') ?? ''}
          assetPrice={selectedAsset.get('price') ?? 0}
          canFetch={currSwiperIndex === INFO_TAB}
        />
      ),
    },
  ];
  const enabled = swiperItems.filter((item) => item.enabled);
  const current = enabled.find(({ id }) => id === currSwiperIndex) ?? enabled[0];

  const header = () => (
    <Row
      align="center"
      justify="space-between"
      onLayout={({ nativeEvent }) => {
        row.current = nativeEvent.layout;
      }}
      style={styles.header}
    >
      <Row align="center">
        <Text role="heading" color="balance.transactionList.title">
          {current && capitalizeFirstLetter(t(current.title))}
        </Text>
        {current?.id === TRANSACTIONS_TAB && (
          <SyncButton loading={loadingTransactions} onPress={() => dispatch(refreshOnDemand())} />
        )}
        {current?.id === TOKENS_TAB && loadingTokens && <SyncButton loading />}
      </Row>
      {enabled.length > 1 && (
        <Row role="tablist">
          {enabled.map(({ id, name, title }, index) => (
            <IconButton
              key={id}
              name={name}
              size={21}
              padding={12}
              color={id === current?.id ? 'balance.swiper.iconEnabled' : 'balance.swiper.iconDisabled'}
              role="tab"
              aria-selected={id === current?.id}
              aria-label={t(title)}
              onPress={() => {
                pager.current?.onSelect(index);
                setOpened(id !== TRANSACTIONS_TAB);
                if (id !== TRANSACTIONS_TAB) onOpen(row.current.y);
              }}
            />
          ))}
        </Row>
      )}
    </Row>
  );

  return (
    <>
      <PagedSwiper
        ref={pager}
        renderHeader={header}
        height={getSwiperHeight(current?.id ?? TRANSACTIONS_TAB, currentMode, safeAreaHeight, tokens.length)}
        minHeight={isOpened ? safeAreaHeight - HEADER - TABS : undefined}
        onIndexChanged={(index) => setCurrSwiperIndex(enabled[index]?.id ?? TRANSACTIONS_TAB)}
      >
        {enabled.map(({ id, page }) => (
          <View key={id}>{page}</View>
        ))}
      </PagedSwiper>
      <AlertModal
        showModal={error && current?.id === TOKENS_TAB}
        title={t('balance.swiper.tokensErrorTitle')}
        message={<Text align="center">{t('balance.swiper.tokensErrorMessage')}</Text>}
        buttonText={t('balance.swiper.tokensErrorButtonText')}
        onPress={() => pager.current?.onSelect(0)}
        renderActions={
          <View width="100%" marginTop={16} style={styles.actions}>
            <GradientButton
              text={t('balance.swiper.tokensErrorButtonText')}
              color="components.explainFee.button"
              onPress={() => dispatch(loadTokens())}
            />
            {/* Without a connection, every retry fails and the alert comes back. "Cancel" leaves the tab, and so ends the alert. */}
            <Button onPress={() => pager.current?.onSelect(0)} height={42} textProps={{ size: 'smaller' }}>
              {t('settings.cancel')}
            </Button>
          </View>
        }
      />
    </>
  );
}

const styles = StyleSheet.create({
  header: { minHeight: 49, paddingHorizontal: 16, marginBottom: 10 },
  actions: { gap: 4 },
});
