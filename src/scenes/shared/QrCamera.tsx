/** Camera view with a frame that shows where to hold the QR code. */
import { GradientButton } from '@ui/buttons';
import { FadeIn } from '@ui/feedback';
import { Text } from '@ui/kit';
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { QrScanner } from '@/platform/camera';
import { openPhoneSettings } from '@/platform/links';

/**
 * Passes the scanner's properties through and supplies what surrounds the picture: the texts of
 * the permission request, the content for a missing permission, and the frame as children.
 * `openPhoneSettings` can be unset, in which case the message appears without a button.
 */
export const QrCamera = (props: Pick<ComponentProps<typeof QrScanner>, 'onCode' | 'paused' | 'torch'>) => (
  <FadeIn style={styles.camera}>
    <QrScanner
      {...props}
      permission={{
        title: t('scanPayment.QRScanner.permissionMessage.title'),
        message: t('scanPayment.QRScanner.permissionMessage.message'),
      }}
      notAuthorized={
        <View style={styles.center}>
          <Text color="white" align="center">
            {t('scanPayment.QRScanner.notAuthorized')}
          </Text>
          {openPhoneSettings && (
            <GradientButton text={t('camera.allow')} onPress={openPhoneSettings} width={200} marginVertical="medium" />
          )}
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
);

/**
 * The shadow has no offset and no blur, only a spread of 1000px, so it forms an even dark border
 * of that width around the clear square. It would also cover what lies outside the camera view, so
 * `overflow: 'hidden'` on `camera` must stay to cut it off there. The explanation is at most as
 * wide as the frame, 250.
 */
const styles = StyleSheet.create({
  camera: { flex: 1, overflow: 'hidden', backgroundColor: 'black' },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  // The frame's shadow darkens the rest of the camera view, so that the white text on it is readable.
  marker: {
    width: 250,
    height: 250,
    borderWidth: 2,
    borderColor: 'white',
    boxShadow: '0 0 0 1000px rgba(0, 0, 0, 0.5)',
  },
  explanation: { maxWidth: 250, marginTop: 16 },
});
