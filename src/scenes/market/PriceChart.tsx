/*
 * Draws prices as a smooth curve over a grid with price and time labels, and offers chips to
 * change the period. It keeps no state: the parent passes the prices, the selected period and the
 * loading flag, and gets the chosen number of days back through `handleTime`. Without prices
 * nothing is rendered, chips included, so `Curve` can rely on at least one point. During loading
 * the old curve stays visible, but faded.
 */
import { ChipSelector } from '@ui/lists';
import { useTheme } from '@ui/theme';
import { getAdjustedFontSize, ScreenSize } from '@ui/tokens';
import { curveMonotoneX, line } from 'd3-shape';
import { StyleSheet, View } from 'react-native';
import Svg, { G, Line, Path, Text } from 'react-native-svg';
import { t } from '@/i18n/translator';
import type { MarketChartPoint } from '@/store/slices/coins';
import { shortNumberFormat } from '@/utils/amounts';
import { getDecimalPlaces, getLabels } from './rules';

export const DEFAULT_DAYS = 7;

interface Props {
  data: readonly MarketChartPoint[];
  /** Selected period, in days. */
  time: number;
  handleTime: (days: number) => void;
  /** True while the prices of another period are being loaded. */
  isLoading: boolean;
}

const RANGES = [
  { label: '24H', value: 1 },
  { label: '7D', value: DEFAULT_DAYS },
  { label: '1M', value: 30 },
  { label: '1Y', value: 365 },
] as const;
const ALL_TIME = 9999;

/** Chart of an asset's price, with buttons to choose the period. */
export const PriceChart = ({ data, time, handleTime, isLoading }: Props) =>
  data.length > 0 ? (
    <>
      <View role="img" aria-label={t('balance.swiper.priceTitle')} style={isLoading && styles.faded}>
        <Curve data={data} />
      </View>
      <View style={styles.ranges}>
        <ChipSelector
          items={[...RANGES, { label: t('balance.tokenPrice.allTime'), value: ALL_TIME }]}
          selected={time}
          onPress={handleTime}
          width="auto"
          scrollEnabled={false}
          unselectedColor="balance.seeAllTransactions.buttonText"
        />
      </View>
    </>
  ) : null;

const HEIGHT = 220;
/**
 * Grid lines from bottom to top. Five lines make four gaps, so their shares of the height are 0,
 * 0.25, 0.5, 0.75 and 1.
 */
const LINES = [0, 1, 2, 3, 4];
/** Area of the chart's lines, in pixels. The labels are to the left of this area and below it. */
const PLOT = { left: 68, right: ScreenSize.width - 24, top: 12, bottom: HEIGHT - 28 };

function Curve({ data }: Pick<Props, 'data'>) {
  const colors = useTheme().balance.chart;
  const values = data.map(({ value }) => Number(value));
  const decimals = getDecimalPlaces(values);
  const lowest = Math.min(...values);
  const highest = Math.max(...values);
  // If all prices are equal, the difference is 0, and 1 replaces it to avoid dividing 0 by 0. The
  // curve then runs flat along the bottom line.
  const span = highest - lowest || 1;

  // Spreads the points evenly by index, whatever their times are. On a screen 390 wide the area
  // runs from 68 to 366, so three points lie at 68, 217 and 366. A single point would divide by 0
  // without the lower limit of 1; it lies at the left edge.
  const xOf = (index: number) => PLOT.left + ((PLOT.right - PLOT.left) * index) / Math.max(1, data.length - 1);
  // Turns a share of the price range into a y coordinate. SVG counts y downwards, hence the
  // subtraction: share 0 is 192, share 0.25 is 147 and share 1 is 12.
  const yOf = (share: number) => PLOT.bottom - (PLOT.bottom - PLOT.top) * share;
  const curve = line<number>()
    .x((_, index) => xOf(index))
    .y((value) => yOf((value - lowest) / span))
    .curve(curveMonotoneX);
  const label = { fill: colors.labels, fontFamily: 'Rubik-Regular', fontSize: getAdjustedFontSize(10) };
  return (
    <Svg width={ScreenSize.width} height={HEIGHT}>
      {LINES.map((place) => {
        // The label uses the real difference, not `span`: prices from 100 to 180 give 120 at share
        // 0.25, and equal prices give the same label on every line.
        const share = place / (LINES.length - 1);
        return (
          <G key={place}>
            <Line x1={PLOT.left} x2={PLOT.right} y1={yOf(share)} y2={yOf(share)} stroke={colors.bgLines} />
            <Text {...label} x={PLOT.left - 8} y={yOf(share) + 3} textAnchor="end">
              {shortNumberFormat(lowest + (highest - lowest) * share, decimals)}
            </Text>
          </G>
        );
      })}
      {getLabels(data).map(({ index, hour }) => (
        <Text key={index} {...label} x={xOf(index)} y={HEIGHT - 8} textAnchor="middle">
          {hour}
        </Text>
      ))}
      <Path d={curve(values) ?? ''} stroke={colors.line} strokeWidth={2} strokeLinecap="round" fill="none" />
    </Svg>
  );
}

const styles = StyleSheet.create({
  faded: { opacity: 0.4 },
  ranges: { alignItems: 'center', marginTop: 12, marginBottom: 20 },
});
