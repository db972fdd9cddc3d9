/*
 * Draws one pill that works as a button when given `onPress`, and as a plain label in a table row
 * when `disabled`. The visible text and the accessible label can differ: a `cvltHolder` sees CVLT,
 * while a screen reader gets the tier's name.
 */
import { CVIcon, Gradient, Row, Text, Touchable } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import type { VipTier } from '@/services/swap/vipTiers';

interface Props {
  vipTier: VipTier;
  onPress?: () => void;
  /**
   * Without a size the badge is 60 by 20; the fee table passes 40 by 15 to fit its rows.
   */
  width?: number;
  height?: number;
  arrow?: boolean;
  disabled?: boolean;
}

/**
 * A constant outside the component, so that each render passes the same object.
 */
const LEFT_TO_RIGHT = { x: 1, y: 0 };

/** A golden badge with the name of the user's fee tier at the exchange. */
export const VipTierButton = ({ vipTier, onPress, width = 60, height = 20, arrow, disabled }: Props) => (
  <Touchable
    aria-label={`${t('swap.vipTier.tradingLevel').trim()} ${vipTier.tier.toUpperCase()}`}
    testID="swap-vip-tier"
    hitSlop={12}
    disabled={disabled}
    onPress={onPress}
    style={{ width, borderRadius: 50 }}
  >
    <Gradient colors="common.gradient.goldGradient" end={LEFT_TO_RIGHT} style={styles.pill}>
      <Row height={height} align="center" justify="center" style={styles.label}>
        <Text size="xtiny" font="bold" textTransform="uppercase" numberOfLines={1} color="swap.goldGradientText">
          {vipTier.cvltHolder ? 'CVLT' : vipTier.tier}
        </Text>
        {arrow && <CVIcon name="triangle-down" size={9} color="swap.goldGradientText" />}
      </Row>
    </Gradient>
  </Touchable>
);

const styles = StyleSheet.create({ pill: { borderRadius: 50 }, label: { gap: 4 } });
