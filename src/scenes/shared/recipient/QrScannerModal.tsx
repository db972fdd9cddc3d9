/** Reads one QR code with the camera, then leaves it to its caller to close it. */
import { FadeIn } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { SafeAreaView, Text } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { QrScanner } from '@/platform/camera';
import { useBackKey } from '@/platform/navigation/useBackKey';

interface Props {
  onRead: (event: { data: string }) => void;
  onClose: () => void;
}

export function QrScannerModal({ onRead, onClose }: Props) {
  useBackKey(onClose);
  return (
    <SafeAreaView>
      <NavigationHeader title={t('scanPayment.scan')} onBack={onClose} />
      <FadeIn style={styles.camera}>
        <QrScanner
          onCode={(data) => onRead({ data })}
          permission={{
            title: t('scanPayment.QRScanner.permissionMessage.title'),
            message: t('scanPayment.QRScanner.permissionMessage.message'),
          }}
          notAuthorized={
            <View style={styles.center}>
              <Text color="white" align="center">
                {t('scanPayment.QRScanner.notAuthorized')}
              </Text>
            </View>
          }
        >
          <View style={styles.center}>
            <View style={styles.marker} />
            <Text color="white" size="smaller" align="center" style={styles.explanation}>
              {t('scanPayment.QRScanner.explanation')}
            </Text>
          </View>
        </QrScanner>
      </FadeIn>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  camera: { flex: 1, overflow: 'hidden', backgroundColor: 'black' },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  // Its shadow dims the rest of the picture, so that the text on it can be read.
  marker: {
    width: 250,
    height: 250,
    borderWidth: 2,
    borderColor: 'white',
    boxShadow: '0 0 0 1000px rgba(0, 0, 0, 0.5)',
  },
  explanation: { maxWidth: 250, marginTop: 16 },
});
