/*
 * Reads the portfolio from the store and turns the holdings counted in the current currency into
 * slices, each with a share and a color. The ring and the captions are drawn from these same
 * slices, so a caption's colored bar matches its arc. Depending on how complete the total is, a
 * text for an empty portfolio or a notice with a button to fetch it again follows below.
 */
import { NavigationHeader } from '@ui/header';
import { Empty, SafeAreaView, Text, TokenImage } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { arc, type PieArcDatum, pie } from 'd3-shape';
import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { fetchPortfolio } from '@/store/slices/portfolio';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { NotUpdated } from '../shared/NotUpdated';
import { captionsList, countedIn, parsePieChart, type Slice } from './distribution';

/** Shows how the portfolio's value is distributed among the coins: a ring chart with a legend. */
export default function DistributionScreen({ goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const portfolio = useAppSelector((state) => state.portfolio);
  const { list, total, currencyUsed = '', isTotalKnown, isTotalWhole, refreshing } = portfolio;
  // Both flags are needed before a total of 0 may be called an empty portfolio. If either is
  // false, the notice appears instead, because coins could be missing from the total.
  const isWhole = isTotalKnown && isTotalWhole;
  const slices = parsePieChart(countedIn(list, currencyUsed), total, useTheme().common.chartColors);
  return (
    <SafeAreaView>
      <NavigationHeader title={t('distribution.title')} onBack={goBack} />
      <ScrollView tabIndex={0} contentContainerStyle={styles.content}>
        <Ring slices={slices} />
        {captionsList(total ? slices : []).map((slice) => (
          <DistributionCaption key={slice.key} data={slice} currency={currencyUsed} />
        ))}
        {isWhole && !total && <Empty text={t('distribution.noCrypto')} imgWidth={100} imgHeight={100} />}
        {!isWhole && (
          <View style={styles.notice}>
            <NotUpdated isLoading={refreshing} onPress={() => dispatch(fetchPortfolio({ forceUpdate: true }))} />
          </View>
        )}
      </ScrollView>
    </SafeAreaView>
  );
}

/**
 * With a size of 200 the ring reaches from radius 88 to radius 95. It is 7 wide and leaves 5 free
 * up to the edge of the drawing.
 */
const SIZE = 200;
const ring = arc<PieArcDatum<Slice>>()
  .outerRadius((0.95 * SIZE) / 2)
  .innerRadius((0.88 * SIZE) / 2);
/**
 * `sort(null)` keeps the arcs in the order of the slices; d3 would otherwise put the largest
 * first. The gap between arcs is an angle in radians, about 1.7 degrees.
 */
const spread = pie<Slice>()
  .value(({ price }) => price)
  .sort(null)
  .padAngle(0.03);

/**
 * Slices without a share are left out, because d3 would still give each of them a gap. The arcs
 * are computed around the point 0,0, so the group moves them to the middle of the drawing.
 */
const Ring = ({ slices }: { slices: readonly Slice[] }) => (
  <View role="img" aria-label={t('distribution.title')} style={styles.ring}>
    <Svg width={SIZE} height={SIZE}>
      <G x={SIZE / 2} y={SIZE / 2}>
        {spread(slices.filter(({ price }) => price > 0)).map((part) => (
          <Path key={part.data.key} d={ring(part) ?? ''} fill={part.data.color} />
        ))}
      </G>
    </Svg>
  </View>
);

/**
 * `price` is the share in percent, not an amount of money: 12.5 is shown as '12.50%' and 0.4 as '<
 * 1%'. The money is in `displayPrice`.
 */
const DistributionCaption = ({ data, currency }: { data: Slice; currency: string }) => (
  <View style={styles.caption}>
    <View style={styles.coin}>
      <View style={[styles.bar, { backgroundColor: data.color }]} />
      {data.icon ? <TokenImage source={data.icon} width={28} height={28} borderRadius={6} /> : null}
      <View style={styles.name}>
        <Text size="smaller" numberOfLines={1}>
          {data.name}
        </Text>
        {/* Several chains may have a token with the same name. The badge shows which chain this one is on. */}
        {data.badgeLabel ? (
          <Text size="xtiny" color="common.quietText">
            {data.badgeLabel}
          </Text>
        ) : null}
      </View>
    </View>
    <Text size="smaller" align="center" style={styles.share}>
      {`${data.price < 1 ? '< 1' : data.price.toFixed(2)}%`}
    </Text>
    <Text
      size="tiny"
      align="right"
      numberOfLines={1}
      color="components.distribution.currencyBalance"
      style={styles.value}
    >
      {`${data.displaySign} ${data.displayPrice} ${currency}`}
    </Text>
  </View>
);

/**
 * The columns of a caption take 40, 20 and 40 percent. They fill the row exactly, so shares and
 * values line up from row to row whatever the length of a name.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, alignItems: 'center', paddingTop: 32, paddingBottom: 32, gap: 24 },
  notice: { alignItems: 'center' },
  ring: { marginBottom: 40, filter: 'drop-shadow(0px 20px 10px rgba(0, 0, 0, 0.25))' },
  caption: { width: '90%', height: 32, flexDirection: 'row', alignItems: 'center' },
  coin: { width: '40%', flexDirection: 'row', alignItems: 'center', gap: 8 },
  bar: { width: 2, height: 32 },
  name: { flexShrink: 1 },
  share: { width: '20%' },
  value: { width: '40%' },
});
