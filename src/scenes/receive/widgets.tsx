/** Components of the screens that receive and request payments. */
import { CVIcon, HorizontalSpacer, Row, Text, TokenImage, Touchable, View as UIView } from '@ui/kit';
import { Colors } from '@ui/theme';
import { FontSize, ScreenSize } from '@ui/tokens';
import type { ComponentProps, RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import icon from '@/assets/pictures/pelora-icon.svg';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { sharePicture } from '@/platform/share';
import { showToast } from '@/platform/toast';
import { shortenString } from '@/utils/texts';
import { copyAddress } from '../shared/copyAddress';
import { QRCodeView } from './QRCodeView';

/**
 * The type of the icon is taken from the component that draws it, so the two can't drift apart.
 */
interface AccountProps {
  icon: ComponentProps<typeof TokenImage>['source'];
  name: string;
  currentAddress: string;
}

/** Icon, name and address of the account that receives the payment. */
export const Account = ({ icon, name, currentAddress }: AccountProps) => (
  <Row marginTop={16} marginBottom={16}>
    <TokenImage source={icon} />
    <View style={styles.account}>
      <Text size="average" lineHeight={24} weight="600" numberOfLines={1} color="receive.requestDetail.addressName">
        {name}
      </Text>
      <Text
        size="xsmall"
        lineHeight={20}
        numberOfLines={1}
        ellipsizeMode="middle"
        color="receive.requestDetail.address"
        style={styles.address}
      >
        {shortenString(currentAddress)}
      </Text>
    </View>
  </Row>
);

/** Button that takes half of a row. */
const ActionButton = ({ style, ...props }: ComponentProps<typeof Touchable>) => (
  <Touchable hitSlop={2} {...props} style={[styles.action, style]} />
);

/**
 * Computed once when the module loads, so the size doesn't follow a later rotation or resize. On a
 * screen 400 wide, the code is 200 wide and its box 224.
 */
const QR_SIZE = 0.5 * ScreenSize.width;
/**
 * The extra 24 leave room for the padding of 10 that the QR code view adds on each side, and for
 * the border of 1. With a code of 200, that is 200 + 20 + 2 = 222 of 224. If the padding there
 * grows, this number has to grow too.
 */
export const BOX_SIZE = QR_SIZE + 24;

/**
 * A screen that has nothing to wait for can leave out both optional props. The code is then drawn
 * at once, and an empty function stands in for the callback that the QR code view requires.
 */
interface QRCodeBoxProps {
  value: string;
  loading?: boolean;
  onLoad?: () => void;
}

/** QR code on a light background, with the wallet's logo in the middle. */
export const QRCodeBox = ({ value, loading, onLoad = () => {} }: QRCodeBoxProps) => (
  <UIView
    width={BOX_SIZE}
    height={BOX_SIZE}
    align="center"
    justify="center"
    borderRadius={8}
    borderWidth={1}
    borderColor="receive.qrCode.border"
    background="receive.requestDetail.qrCodeWrapper"
  >
    <QRCodeView
      value={value}
      size={QR_SIZE}
      bgColor={Colors.white}
      logo={icon}
      loading={loading}
      onLoad={onLoad}
      onError={(error) => logError('cv_receive_qrcode_error', error)}
    />
  </UIView>
);

/** Buttons that copy the address, and share `card` as a picture. */
export const CardActions = ({ address, card }: { address: string; card: RefObject<View | null> }) => (
  <Row width={BOX_SIZE} marginBottom={24}>
    <ActionButton
      aria-label={t('receive.button.copy')}
      testID="receive-copy-button"
      onPress={() => copyAddress(address, t('receive.clipboardCopied'))}
    >
      <CVIcon name="copy" size={FontSize.small} color="white" />
    </ActionButton>
    <HorizontalSpacer size="medium" />
    <ActionButton
      aria-label={t('receive.button.share')}
      testID="receive-share-button"
      onPress={() => {
        // The ref is null while the card isn't mounted, and the press then does nothing. A
        // rejected promise ends in a toast, so the user learns that nothing was shared.
        if (card.current) sharePicture(card.current).catch(() => showToast(t('error.notShared')));
      }}
    >
      <CVIcon name="share" size={FontSize.small} color="white" />
    </ActionButton>
  </Row>
);

/**
 * Two action buttons with a grow factor of 0.5 add up to 1, so together they fill the row beside
 * the spacer. A single one would take only half of the free space.
 */
const styles = StyleSheet.create({
  account: { flex: 1, paddingHorizontal: 12 },
  address: { width: 182 },
  action: {
    height: 40,
    borderRadius: 5,
    paddingVertical: 5,
    flexGrow: 0.5,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.veryDarkDesaturatedBlue,
  },
});
