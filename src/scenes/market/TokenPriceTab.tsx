/** Tab with the selected asset's price, its chart, trading volume and market capitalisation. */
import { GradientCard } from '@ui/feedback';
import { ActivityIndicatorStyled, Divisory, Row, Text } from '@ui/kit';
import type { Color } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DEFAULT_CURRENCY, USDT_PRECISION } from '@/config/constants';
import { t } from '@/i18n/translator';
import { showToast } from '@/platform/toast';
import { fetchCoinInfo, fetchMarketChart } from '@/store/slices/coins';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { displayCurrency, formatNumber } from '@/utils/amounts';
import { RetryError } from '../shared/RetryError';
import { DEFAULT_DAYS, PriceChart } from './PriceChart';

interface Props {
  /** True while the tab is visible. */
  canFetch: boolean;
}

/**
 * Shows the price and its change from the selected asset, and the chart, volume and market
 * capitalisation from the `coins` slice. Those are fetched when the tab becomes visible, and again
 * when the asset or its currency changes. The area of the chart has three states: the chart if
 * there are prices, otherwise a spinner while loading, otherwise a retry button.
 */
export function TokenPriceTab({ canFetch }: Props) {
  const dispatch = useAppDispatch();
  const { selectedAsset } = useAppSelector((state) => state.assetControl);
  const coins = useAppSelector((state) => state.coins);
  const id = selectedAsset.get('id') ?? '';
  const currency = selectedAsset.get('currency') ?? DEFAULT_CURRENCY;
  const precision = selectedAsset.get('precision');
  const price = selectedAsset.get('price') ?? 0;
  const change = new BigNumber(selectedAsset.get('priceChange') ?? 0);
  // The slice holds the data of one asset in one currency. Right after a switch it may still hold
  // the previous pair, so the data counts only if both match. Otherwise empty values stand in, and
  // another asset's chart is never shown under this one's price.
  const isKnown = coins.assetId === id && coins.currency === currency;
  const { prices, days, volume, marketCap } = isKnown ? coins : { prices: [], days: 0, volume: 0, marketCap: 0 };
  const chartCurrency = coins.useDefaultCurrency ? DEFAULT_CURRENCY : currency;

  /**
   * Period whose prices are being loaded, in days, or null. If loading fails, the previous period stays selected,
   * because the chart still shows that period.
   */
  const [loadingDays, setLoadingDays] = useState<number | null>(null);
  // The message appears only if a chart is already visible; without one, the retry button tells
  // the user about the failure. `prices` is the list from the render in which the period was
  // chosen.
  async function choose(period: number) {
    setLoadingDays(period);
    const isThere = await dispatch(fetchMarketChart(period, currency));
    if (!isThere && prices.length > 0) showToast(t('tokenFilter.fetchError'));
    // Requests can overlap. If the user taps 7 days and then 30, the end of the first request
    // finds 30 and leaves it, so the chart stays faded until the second one ends.
    setLoadingDays((latest) => (latest === period ? null : latest));
  }
  // Reloads the period that the slice holds for this asset. `days` is 0 if it holds none, and then
  // the default of 7 days applies. It serves both the first loading and the retry button.
  function load() {
    void choose(days || DEFAULT_DAYS);
    void dispatch(fetchCoinInfo());
  }
  // `load` is a new function in each render. The effect event lets the effect call the latest one
  // without listing it as a dependency; as a dependency it would start a new request after each
  // render.
  const loadFirst = useEffectEvent(load);
  // Null while the tab is hidden. Coming back to the tab, another asset or another currency
  // changes this value and thereby starts loading.
  const shownPrices = canFetch ? `${id}-${currency}` : null;
  // A layout effect starts loading before the first paint. Otherwise the retry message would flash up first.
  useLayoutEffect(() => {
    if (shownPrices !== null) loadFirst();
  }, [shownPrices]);

  return (
    <View style={styles.page}>
      <GradientCard {...CARD} start={{ x: 1, y: 0.6 }} end={{ x: 1, y: 0 }}>
        <Row style={styles.row}>
          <PriceInfoBlock title={t('balance.tokenPrice.lastPriceTitle')}>
            <Amount text={formatNumber(price, true, precision || USDT_PRECISION)} unit={currency} />
          </PriceInfoBlock>
          <PriceInfoBlock title={t('balance.tokenPrice.changeTitle')}>
            <Text color={changeColor(change)}>{change.isZero() ? '-' : `${change.toFixed(2)}%`}</Text>
          </PriceInfoBlock>
        </Row>
        <PriceChart
          data={prices}
          time={loadingDays ?? (days || DEFAULT_DAYS)}
          handleTime={choose}
          isLoading={loadingDays !== null}
        />
        {prices.length === 0 && (
          <View style={styles.noChart}>
            {loadingDays !== null && <ActivityIndicatorStyled />}
            {loadingDays === null && canFetch && <RetryError onPress={load} />}
          </View>
        )}
      </GradientCard>
      <Divisory borderColor="common.divisoryThree" />
      <GradientCard {...CARD} start={{ x: 1, y: 0.5 }} end={{ x: 1, y: 1 }}>
        <Row align="center" style={styles.row}>
          <PriceInfoBlock title={t('balance.tokenPrice.volumeTitle')}>
            {volume ? <Amount text={formatNumber(volume, true, precision)} unit={chartCurrency} /> : <Text>-</Text>}
          </PriceInfoBlock>
          <Divisory vertical size={44} borderColor="common.divisoryThree" style={styles.divider} />
          <PriceInfoBlock title={t('balance.tokenPrice.marketcapTitle')}>
            {marketCap ? <Amount text={displayCurrency(marketCap, '0,0')} unit={currency} /> : <Text>-</Text>}
          </PriceInfoBlock>
        </Row>
      </GradientCard>
    </View>
  );
}

/**
 * Zero is tested first because BigNumber also calls negative zero negative. A change of -1.5 gets
 * the error color and is shown as "-1.50%", while zero stays neutral and is shown as a dash.
 */
const changeColor = (change: BigNumber): Color => {
  if (change.isZero()) return 'common.text';
  return change.isNegative() ? 'common.errorText' : 'common.successText';
};

/**
 * `flex: 1` gives blocks in the same row equal widths, however long their amounts are.
 */
const PriceInfoBlock = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.block}>
    <Text size="mediumTiny" weight="500" lineHeight={20} color="balance.price.labels">
      {title}
    </Text>
    {children}
  </View>
);

/**
 * The unit is nested in the same text element, so number and unit share one line, and a long
 * amount shrinks the font instead of wrapping.
 */
const Amount = ({ text, unit }: { text: string; unit: string }) => (
  <Text numberOfLines={1} adjustsFontSizeToFit>
    {text} <Text size="tiny">{unit}</Text>
  </Text>
);

/**
 * Look shared by both cards, which differ only in the direction of their gradients.
 */
const CARD = { colors: 'common.gradient.defaultDarkGradient', elevation: 0, boxShadow: '' } as const;

const styles = StyleSheet.create({
  page: { width: ScreenSize.width },
  row: { width: ScreenSize.width },
  block: { flex: 1, paddingHorizontal: 20, paddingVertical: 24 },
  divider: { marginTop: 0 },
  /** Same height as the chart with its buttons, so that nothing moves when the chart appears. */
  noChart: { height: 274, alignSelf: 'stretch', justifyContent: 'center', paddingHorizontal: 16 },
});
