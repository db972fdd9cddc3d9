/*
 * Renders an amount with its unit at the right, under an optional caption. The amount gives way
 * when space is short: its font size is worked out from the screen width and the text, the text
 * may then shrink further to fit its line, and the unit keeps its full width.
 */
import { t } from '@/i18n/translator';
import { Row, Text, View } from '../kit';
import { adjustsFontSizeToFit } from '../lists/fontFit';
import type { Color } from '../theme';
import { ScreenSize } from '../tokens';
import { adjustScreen } from './adjustScreen';

interface Props {
  /** The amount, shown exactly as given. */
  value: string;
  /** The unit, shown after the amount. */
  token?: string;
  color?: Color;
  hideLabel?: boolean;
  /** Caption above the amount. */
  text?: string;
}

/**
 * The default caption is looked up on each render that gets no `text`, not once when the module
 * loads.
 */
export function AmountDisplay({ value, token, color = 'common.text', hideLabel, text = t('send.amount') }: Props) {
  const { amountFontSize, marginAmount } = adjustScreen();
  return (
    <View align="center">
      {!hideLabel && (
        <Text numberOfLines={1} size="xsmall" lineHeight={20} color="send.amount" marginBottom={marginAmount}>
          {text}
        </Text>
      )}
      <Row align="baseline" justify="center" style={{ maxWidth: '100%' }}>
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.1}
          color={color}
          style={{ fontSize: adjustsFontSizeToFit(amountFontSize, ScreenSize.width, 36, value), flexShrink: 1 }}
        >
          {value}
        </Text>
        {token ? (
          <Text numberOfLines={1} size="button" color={color} style={{ marginLeft: 5, flexShrink: 0 }}>
            {token}
          </Text>
        ) : null}
      </Row>
    </View>
  );
}
