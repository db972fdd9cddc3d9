/*
 * Shows an amount on one line between a caption and its token, in a font size that is worked out
 * from the screen and the amount.
 */
import { t } from '@/i18n/translator';
import { adjustScreen } from '../amountEntry';
import { Text, View } from '../kit';
import { adjustsFontSizeToFit } from '../lists';
import { ScreenSize } from '../tokens';

interface Props {
  /** The formatted amount. */
  value: string;
  /**
   * Has a text of its own below the amount, so its length doesn't affect the font size.
   */
  token: string;
}

export const TotalAmount = ({ value, token }: Props) => (
  <View flex={1} align="center" padding={20} marginBottom={15}>
    <Text numberOfLines={1} size="xsmall" color="send.amount" marginBottom={6}>
      {t('send.amount')}
    </Text>
    <Text
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.1}
      style={{ fontSize: adjustsFontSizeToFit(adjustScreen().amountFontSize, ScreenSize.width, 36, value) }}
    >
      {value}
    </Text>
    <Text numberOfLines={1} size="small" margin={7}>
      {token}
    </Text>
  </View>
);
