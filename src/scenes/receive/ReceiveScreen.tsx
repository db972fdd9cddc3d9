/** The current account's address as a QR code, to be scanned, copied or shared. */
import { NavigationHeader } from '@ui/header';
import { CVIcon, Divisory, HorizontalSpacer, Row, SafeAreaView, View } from '@ui/kit';
import { Colors, useTheme } from '@ui/theme';
import { FontSize, ScreenSize } from '@ui/tokens';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import icon from '@/assets/pictures/pelora-icon.svg';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { writeClipboard } from '@/platform/clipboard';
import { sharePicture } from '@/platform/share';
import { showToast } from '@/platform/toast';
import { useAppSelector } from '@/store/store';
import { QRCodeView } from './QRCodeView';
import { Account, ActionButton, KeyboardContainer } from './widgets';

const LOADING = 1000;
const QR_SIZE = 0.5 * ScreenSize.width;
const BOX_SIZE = QR_SIZE + 24;

export function ReceiveScreen({ goBack }: { goBack: () => void }) {
  const { currentAddress, currentAccountName, selectedAsset } = useAppSelector((state) => state.assetControl);
  const address = currentAddress ?? '';
  const { background } = useTheme().common;
  const [loading, setLoading] = useState(true);
  const card = useRef<ToolkitView>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  async function copy() {
    try {
      await writeClipboard(address);
      showToast(t('receive.clipboardCopied'));
    } catch {
      showToast(t('error.clipboardCopied'));
    }
  }

  return (
    <SafeAreaView>
      <NavigationHeader title={t('receive.title')} onBack={goBack} />
      <KeyboardContainer>
        <View paddingX="medium">
          <Account icon={selectedAsset.get('icon')} name={currentAccountName} currentAddress={address} />
          <Divisory />
        </View>
        <View flex={1} align="center" justify="center">
          <ToolkitView ref={card} style={[styles.card, { backgroundColor: background }]}>
            <View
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
                value={address}
                size={QR_SIZE}
                bgColor={Colors.white}
                logo={icon}
                loading={loading}
                onLoad={() => {
                  timer.current = setTimeout(() => setLoading(false), LOADING);
                }}
                onError={(error) => logError('cv_receive_qrcode_error', error)}
              />
            </View>
          </ToolkitView>
          <Row width={BOX_SIZE} marginBottom={24}>
            <ActionButton testID="receive-copy-button" onPress={copy}>
              <CVIcon name="copy" size={FontSize.small} color="white" />
            </ActionButton>
            <HorizontalSpacer size="medium" />
            <ActionButton
              testID="receive-share-button"
              onPress={() => {
                // Who closes the share sheet knows it.
                if (card.current) sharePicture(card.current).catch(() => {});
              }}
            >
              <CVIcon name="share" size={FontSize.small} color="white" />
            </ActionButton>
          </Row>
        </View>
      </KeyboardContainer>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({ card: { padding: 24 } });
