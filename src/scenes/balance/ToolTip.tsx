/**
 * Tooltip below the card of an account. Shows the network fee for each speed or, on TRON, the bandwidth and energy that
 * the account has left.
 */

import type { IconName } from '@ui/icons/CVIcon';
import { CVIcon, Divisory, Row, Text } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { accountCardWidth, ScreenSize } from '@ui/tokens';
import type { CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { FEES_PRIORITY } from '@/config/constants';
import { t } from '@/i18n/translator';
import { formatNumber } from '@/utils/amounts';
import { type FeeEstimate, getFeeUnity } from '@/utils/assets';

export interface TooltipContent {
  /** Undefined on TRON, where the tooltip shows bandwidth and energy instead. */
  fees?: FeeEstimate;
  /**
   * Strings are accepted as well as numbers, because both values go through `formatNumber` before
   * they are shown. They are ignored while `fees` is set.
   */
  bandwidth: string | number;
  energy: string | number;
}

/**
 * `family` only supplies the unit of the fees. It doesn't choose the layout, which depends on
 * `fees` alone.
 */
interface Props extends TooltipContent {
  family: CoinId;
  onPress: () => void;
}

/**
 * The speeds are the lowercased keys of `FEES_PRIORITY` without "custom". They index `FeeEstimate`
 * and complete the text key `balance.card.…`, so a new priority needs an entry in both.
 */
type Speed = Exclude<Lowercase<keyof typeof FEES_PRIORITY>, 'custom'>;
/**
 * The key order of `FEES_PRIORITY` is the order of the columns. `toLowerCase` returns a plain
 * `string`, so the type predicate narrows the names to `Speed` again. The compiler doesn't verify
 * that claim.
 */
const SPEEDS = Object.keys(FEES_PRIORITY)
  .map((name) => name.toLowerCase())
  .filter((name): name is Speed => name !== 'custom');

/**
 * The presence of `fees` selects both the content and the fixed height: 105 for the header,
 * amounts and units, 82 for the single row of resources. The content box fills that height instead
 * of growing, so a layout with more lines needs a larger number here.
 */
export function ToolTip({ fees, bandwidth, energy, family, onPress }: Props) {
  // The arrow and the box share this colour, so that they look like one shape.
  const { container } = useTheme().balance.tooltip;
  return (
    <Pressable role="tooltip" tabIndex={-1} onPress={onPress} style={[styles.tooltip, { height: fees ? 105 : 82 }]}>
      <View style={[styles.arrow, { borderBottomColor: container }]} />
      <View style={[styles.content, { backgroundColor: container }]}>
        {fees ? <Fees fees={fees} unit={getFeeUnity(family)} /> : <Resources bandwidth={bandwidth} energy={energy} />}
      </View>
    </Pressable>
  );
}

/**
 * All amounts use the same `renderPrecision`, which comes with the estimate.
 */
const Fees = ({ fees, unit }: { fees: FeeEstimate; unit: string }) => (
  <>
    <Row align="center" justify="space-between" style={styles.header}>
      <Text size="tiny" color="balance.tooltip.title">
        {t('balance.card.feesBySpeed').toUpperCase()}
      </Text>
      <CVIcon name="speed" size={20} color="balance.tooltip.title" />
    </Row>
    <Row>
      {SPEEDS.map((speed, index) => (
        <Column key={speed} isFirst={index === 0} title={t(`balance.card.${speed}`)}>
          <Info>{formatNumber(fees[speed], true, fees.renderPrecision)}</Info>
          <Text font="regular" size="xtiny" color="balance.tooltip.infoTile">
            {unit}
          </Text>
        </Column>
      ))}
    </Row>
  </>
);

const Resources = ({ bandwidth, energy }: Pick<Props, 'bandwidth' | 'energy'>) => (
  <Row>
    <Column isFirst title={t('balance.card.bandwidth')} icon="bandwidth" iconSize={18}>
      <Info>{formatNumber(bandwidth)}</Info>
    </Column>
    <Column title={t('balance.card.energy')} icon="energy" iconSize={16}>
      <Info>{formatNumber(energy)}</Info>
    </Column>
  </Row>
);

interface ColumnProps {
  title: string;
  icon?: IconName;
  /**
   * Has no effect without `icon`.
   */
  iconSize?: number;
  isFirst?: boolean;
  children: ReactNode;
}

/**
 * Columns share the width equally. Each draws the divider on its own left side, so the leftmost
 * one must set `isFirst`: three columns then have two dividers. The caption's minimum height of 18
 * matches the larger icon, so that captions with icons of 18 and 16 keep the values below them
 * level.
 */
const Column = ({ title, icon, iconSize, isFirst = false, children }: ColumnProps) => (
  <Row flex={1}>
    {!isFirst && <Divisory vertical borderColor="balance.tooltip.divisory" style={styles.divisory} />}
    <View style={styles.column}>
      <Row align="center" style={styles.caption}>
        {icon && <CVIcon name={icon} size={iconSize} color="balance.tooltip.infoTile" />}
        <Text size="tiny" color="balance.tooltip.infoTile" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
      </Row>
      {children}
    </View>
  </Row>
);

/**
 * Long numbers stay on one line: the font shrinks, down to a tenth of its size if necessary, to
 * fit the column.
 */
const Info = ({ children }: { children: string }) => (
  <Text size="smaller" color="balance.tooltip.info" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.1}>
    {children}
  </Text>
);

/**
 * `left` centres the card's width: on a screen 400 wide with a card of 320, it is 40. The arrow is
 * a box without content whose transparent side borders cut its bottom border into a triangle, 20
 * wide and 10 high. `top: -10` puts it directly above the box.
 */
const styles = StyleSheet.create({
  /** Places the tooltip below the selected account's card, which is in the middle of the screen. */
  tooltip: {
    position: 'absolute',
    top: 236,
    left: (ScreenSize.width - accountCardWidth()) / 2,
    zIndex: 50,
    width: accountCardWidth(),
  },
  arrow: {
    position: 'absolute',
    top: -10,
    right: 31,
    borderLeftWidth: 10,
    borderRightWidth: 10,
    borderBottomWidth: 10,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  content: {
    flex: 1,
    justifyContent: 'center',
    borderRadius: 8,
    boxShadow: '0px 5px 15px rgba(0, 0, 0, 0.45)',
    elevation: 5,
  },
  header: { paddingHorizontal: 16, paddingBottom: 8 },
  divisory: { marginTop: 0 },
  column: { flex: 1, alignItems: 'center', paddingHorizontal: 8, gap: 2 },
  caption: { gap: 6, minHeight: 18 },
  title: { textTransform: 'capitalize' },
});
