/** An asset's price chart, as a line or as candlesticks, with buttons for the time span. */
import { ActivityIndicatorStyled, CVIcon, Gradient, Row, Text, Touchable, View } from '@ui/kit';
import { Colors } from '@ui/tokens/legacy';
import { area, curveBasis, line } from 'd3-shape';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Defs, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { t } from '@/i18n/translator';
import type { PricePoint } from '@/services/api/graphql';

/**
 * The type `Span` is derived from this list, so a span added here is also accepted by `fetchData`
 * and gets a button by default.
 */
const SPANS = ['1H', '1D', '1W', '1M'] as const;
export type Span = (typeof SPANS)[number];

interface Props {
  data: readonly PricePoint[];
  /** Fetches the prices for a time span. The caller then passes them in `data`. Must not reject. */
  fetchData: (span: Span) => Promise<unknown>;
  /**
   * Limits or reorders the buttons. The chart starts with '1D' whatever this returns.
   */
  timeSpans?: () => readonly Span[];
}

/**
 * Stands in twice if there are fewer than two prices. `LineChart` divides by the number of points
 * minus one, so a single point would give 0 / 0 and no valid path. Two equal points give a flat
 * line.
 */
const EMPTY: PricePoint = { time: 0, open: 0, close: 0, high: 0, low: 0, volume: 0 };

export function Graph({ data, fetchData, timeSpans = () => SPANS }: Props) {
  const [isLine, setLine] = useState(true);
  const [span, setSpan] = useState<Span>('1D');
  const [isLoading, setLoading] = useState(true);
  // A placeholder until the first layout reports the real size, which the charts need to compute
  // their coordinates.
  const [size, setSize] = useState({ width: 1, height: 1 });
  // Calls the latest `fetchData` without making it a dependency of the effect. A caller may
  // therefore pass a new function on each render without causing another fetch.
  const load = useEffectEvent(fetchData);
  useEffect(() => {
    // Belongs to one span. If the user picks another while prices are being fetched, the cleanup
    // sets it to false, and the end of the older request no longer hides the spinner of the newer
    // one.
    let isLatest = true;
    setLoading(true);
    void load(span).then(() => isLatest && setLoading(false));
    return () => {
      isLatest = false;
    };
  }, [span]);

  const Chart = isLine ? LineChart : CandleChart;
  return (
    <>
      <View
        flex={1}
        justify="center"
        role="img"
        aria-label={t('balance.swiper.priceTitle')}
        onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      >
        {isLoading ? (
          <ActivityIndicatorStyled size="large" />
        ) : (
          <Chart data={data.length > 1 ? data : [EMPTY, EMPTY]} {...size} />
        )}
      </View>
      <Row height={44} align="center" justify="space-between">
        <Touchable
          aria-label={t(isLine ? 'tokenDetail.candles' : 'tokenDetail.line')}
          onPress={() => setLine(!isLine)}
          testID="graph-type"
        >
          <Gradient style={styles.chip}>
            <CVIcon name={isLine ? 'candle' : 'line-chart'} size={isLine ? 15 : 25} color="white" />
          </Gradient>
        </Touchable>
        <Row role="tablist">
          {timeSpans().map((item) => (
            <Touchable
              key={item}
              role="tab"
              aria-selected={item === span}
              disabled={item === span}
              onPress={() => setSpan(item)}
            >
              {item === span ? (
                <Gradient style={styles.chip}>
                  <Text size="xsmall" color="white">
                    {item}
                  </Text>
                </Gradient>
              ) : (
                <View style={styles.chip}>
                  <Text size="tiny" color="common.quietText">
                    {item}
                  </Text>
                </View>
              )}
            </Touchable>
          ))}
        </Row>
      </Row>
    </>
  );
}

interface ChartProps {
  data: readonly PricePoint[];
  width: number;
  height: number;
}

/** Returns the position of a value between the lowest (0) and the highest (1). Returns 0.5 if all values are equal. */
const shareOf = (value: number, lowest: number, highest: number) =>
  highest > lowest ? (value - lowest) / (highest - lowest) : 0.5;

function LineChart({ data, width, height }: ChartProps) {
  const prices = data.map(({ close }) => close);
  const lowest = Math.min(...prices);
  const highest = Math.max(...prices);
  // Keeps the upper part of the chart free: 100 at a height of 300 or more, a third of the height
  // below that, so 50 at a height of 150.
  const top = Math.min(100, height / 3);
  // Spreads the points over the full width: five points at a width of 200 lie at 0, 50, 100, 150
  // and 200. Needs at least two points, which `Graph` ensures.
  const x = (_: number, index: number) => (width * index) / (prices.length - 1);
  // In SVG, y grows downwards, so the share is subtracted. At a height of 300 the lowest price
  // lies at 296, the highest at 100 and a flat line at 198. The 4 at the bottom keeps the thick
  // stroke from being cut off.
  const y = (price: number) => height - 4 - (height - 4 - top) * shareOf(price, lowest, highest);
  return (
    <Svg width={width} height={height}>
      <Defs>
        {/* Sized by the chart, not by the line: a flat line has no height, and its gradient would be invisible. */}
        <LinearGradient id="priceLine" gradientUnits="userSpaceOnUse" x1={0} y1={0} x2={width} y2={0}>
          <Stop offset="0" stopColor="#7D3FF1" />
          <Stop offset="1" stopColor="#EE3F71" />
        </LinearGradient>
      </Defs>
      <Path
        d={area<number>().x(x).y0(height).y1(y).curve(curveBasis)(prices) ?? ''}
        fill="url(#priceLine)"
        opacity={0.2}
      />
      <Path
        d={line<number>().x(x).y(y).curve(curveBasis)(prices) ?? ''}
        fill="none"
        stroke="url(#priceLine)"
        strokeWidth={4}
      />
    </Svg>
  );
}

/**
 * Height of the strip at the bottom in which the volumes are drawn.
 */
const VOLUMES = 60;

function CandleChart({ data, width, height }: ChartProps) {
  const lowest = Math.min(...data.map(({ low }) => low));
  const highest = Math.max(...data.map(({ high }) => high));
  // The 1 replaces a largest volume of 0, which would otherwise make the height of each bar 0 / 0.
  const largest = Math.max(...data.map(({ volume }) => volume || 0)) || 1;
  // The candles get what is left above the volumes and a gap of 8: 232 at a height of 300. The
  // highest price then lies at 0 and the lowest at 232.
  const room = height - VOLUMES - 8;
  const y = (price: number) => room * (1 - shareOf(price, lowest, highest));
  // Each point gets an equal column. Ten points at a width of 300 have columns of 30, with a body
  // 21 wide and 4.5 free on either side.
  const step = width / data.length;
  return (
    <Svg width={width} height={height}>
      {data.map(({ time, open, close, high, low, volume }, index) => {
        // A candle that closes where it opened counts as rising.
        const color = close >= open ? Colors.weirdGreen : Colors.watermelon;
        const left = step * index;
        // A rectangle starts at its upper edge, which is the smaller y and thus the higher of the
        // two prices. Body and wick are at least 1 high, so a candle without any movement stays
        // visible.
        const body = Math.min(y(open), y(close));
        // The largest volume fills the strip: with a largest of 200, a volume of 50 gets a bar 15
        // high.
        const bar = (VOLUMES * (volume || 0)) / largest;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a point without a time has nothing else.
          <G key={`${time}-${index}`}>
            <Rect x={left + step / 2 - 0.5} y={y(high)} width={1} height={Math.max(1, y(low) - y(high))} fill={color} />
            <Rect
              x={left + step * 0.15}
              y={body}
              width={step * 0.7}
              height={Math.max(1, Math.abs(y(open) - y(close)))}
              fill={color}
            />
            <Rect
              x={left + step * 0.15}
              y={height - bar}
              width={step * 0.7}
              height={bar}
              fill={Colors.lightestBackground}
            />
          </G>
        );
      })}
    </Svg>
  );
}

/**
 * The chosen span and the others share this size, so choosing one doesn't shift the row.
 */
const styles = StyleSheet.create({
  chip: { width: 38, height: 30, borderRadius: 6, alignItems: 'center', justifyContent: 'center' },
});
