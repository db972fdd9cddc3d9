/** A label with a value below, as shown on the cards of accounts. */
import { ActivityIndicatorStyled, Row, Text, VerticalSpacer, View } from '@ui/kit';
import type { Color } from '@ui/theme';
import { getAdjustedFontSize } from '@ui/tokens';
import type { ComponentProps } from 'react';
import { StyleSheet } from 'react-native';
import { formatNumber } from '@/utils/amounts';

/**
 * Taken from the `Text` component itself, so `Label` and `Value` accept whatever it accepts. Both
 * spread the caller's props after their own defaults but merge `style` last, so a caller can
 * override `lineHeight` or add to the style without losing the base style.
 */
type TextProps = ComponentProps<typeof Text>;

/** @public */
export const Label = ({ style, ...props }: TextProps) => (
  <Text font="regular" lineHeight={16} numberOfLines={1} {...props} style={[styles.label, style]} />
);

/** @public */
export const Value = ({ style, ...props }: TextProps) => (
  <Text lineHeight={24} weight="500" numberOfLines={1} {...props} style={[styles.value, style]} />
);

interface Props {
  label: string;
  value: number | string;
  /**
   * Passed to `formatNumber` together with `value`. Has no effect if `isFormatedValue` is true.
   */
  precision: number;
  /**
   * Replaces the value with a spinner, while the label stays. The box around both is 24 high, the
   * same as the line height of `Value`, so the card doesn't jump when loading ends.
   */
  isLoadingInfo?: boolean;
  /**
   * Set on the value's text, so no element has this id while the spinner shows.
   */
  testID?: string;
  flex?: number;
  labelColor?: Color;
  valueColor?: Color;
  /** True if `value` is already formatted and must be shown unchanged. */
  isFormatedValue?: boolean;
}

export const CardInfo = ({
  label,
  value,
  precision,
  isLoadingInfo = false,
  testID = 'card-info',
  flex = 0.5,
  labelColor = 'balance.card.cardInfoTitle',
  valueColor = 'common.text',
  isFormatedValue = false,
}: Props) => (
  <View flex={flex}>
    <Label color={labelColor}>{label}</Label>
    <VerticalSpacer size="xsmall" />
    <Row paddingRight="average">
      <View height={24} justify="center" style={styles.shrink}>
        {isLoadingInfo ? (
          <ActivityIndicatorStyled size={14} />
        ) : (
          <Value color={valueColor} testID={testID}>
            {isFormatedValue ? value : formatNumber(value, true, precision)}
          </Value>
        )}
      </View>
    </Row>
  </View>
);

/**
 * `shrink` lets the value's box become narrower than its text, so that a long amount is cut off on
 * its single line instead of running out of the card.
 */
const styles = StyleSheet.create({
  label: { fontSize: 10, textTransform: 'capitalize' },
  value: { fontSize: getAdjustedFontSize(14) },
  shrink: { flexShrink: 1 },
});
