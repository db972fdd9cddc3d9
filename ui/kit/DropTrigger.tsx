/*
 * Draws the button that shows the chosen asset, with a picture, a caption, the name, the price if
 * there is one, and an arrow. `AssetTrigger` owns the layout and gets its look through props;
 * `DropTrigger` supplies the picture and the caption and passes the rest on. Neither keeps state:
 * a press only calls `onPress`, and the caller has to pass the new asset in.
 */
import type { ReactNode } from 'react';
import { Pressable } from 'react-native';
import { DEFAULT_CURRENCY, USDT_PRECISION } from '@/config/constants';
import { t } from '@/i18n/translator';
import { formatNumber } from '@/utils/amounts';
import type { Color } from '../theme';
import { HorizontalSpacer, Row, View } from './boxes';
import { CVIcon, TokenImage, type TokenPicture } from './images';
import { Text } from './texts';

export interface AssetTriggerProps {
  name?: string;
  /** The price line is hidden without a price. */
  price?: number;
  /**
   * Only a label after the price. Nothing is converted here, so `price` must already be in this
   * currency. It is hidden together with the price when that is 0 or less.
   */
  currency?: string;
  onPress?: () => void;
  testID?: string;
}

/**
 * Kept apart from `AssetTriggerProps` so that callers of `DropTrigger` can't set the look.
 */
interface TriggerStyle {
  /**
   * A node instead of an image source, so that each trigger can bring its own image and spacing.
   * `DropTrigger` adds a spacer when `sourceFamily` is set.
   */
  picture: ReactNode;
  caption: string;
  captionColor: Color;
  /**
   * Colours the name and the whole price line; the caption has its own `captionColor`.
   */
  color?: Color;
  iconColor?: Color;
}

/** Layout of `DropTrigger`, a button that shows the chosen asset. The current and the legacy kit share it. */
export const AssetTrigger = ({
  name = '',
  price = 0,
  currency = DEFAULT_CURRENCY,
  onPress,
  testID,
  picture,
  caption,
  captionColor,
  color,
  iconColor,
}: AssetTriggerProps & TriggerStyle) => (
  <Pressable role="button" onPress={onPress} testID={testID} android_ripple={{ foreground: true }} style={{ flex: 1 }}>
    <Row>
      <Row flex={0.8} justify="flex-start" align="center">
        {picture}
        <View flex={1} paddingX="small" justify="center" align="flex-start">
          <Text style={{ fontSize: 10 }} lineHeight={16} color={captionColor}>
            {caption}
          </Text>
          <Text color={color} numberOfLines={1}>
            {name}
          </Text>
          {price > 0 ? (
            <Text color={color} numberOfLines={1}>
              <Text light color={color} style={{ fontSize: 12 }}>
                {'≈ '}
              </Text>
              {formatNumber(price, true, USDT_PRECISION)}
              <Text light color={color} style={{ fontSize: 12 }}>
                {` ${currency}`}
              </Text>
            </Text>
          ) : null}
        </View>
      </Row>
      <View flex={0.2} align="center" justify="center" paddingX="small">
        <CVIcon name="arrow-line-down" size={23} color={iconColor} />
      </View>
    </Row>
  </Pressable>
);

/** Shows the chosen asset at the top of the balance screen. A press opens the list of assets to choose another. */
export const DropTrigger = ({
  icon,
  sourceFamily,
  ...props
}: AssetTriggerProps & { icon?: TokenPicture; sourceFamily?: TokenPicture }) => (
  <AssetTrigger
    {...props}
    picture={
      <>
        <TokenImage source={icon} sourceFamily={sourceFamily} testID="balance-token-image" />
        {sourceFamily ? <HorizontalSpacer /> : null}
      </>
    }
    caption={t('balance.selectAccount')}
    captionColor="balance.dropTrigger.selectCoin"
  />
);
