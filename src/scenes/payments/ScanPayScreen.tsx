/** Scans a QR code and opens the screen for its content: paying an invoice, sending to an address, or a web page. */
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, View } from '@ui/kit';
import { useState } from 'react';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { useAppSelector } from '@/store/store';
import { DataError } from '@/utils/dataError';
import { QrCamera } from '../shared/QrCamera';
import { readCode, type ScannedCode } from './scannedCode';

export default function ScanPayScreen({ goBack }: ScreenProps) {
  const { family, currentAddress, selectedAsset } = useAppSelector((state) => state.assetControl);
  const { accounts } = useAppSelector((state) => state.accounts);
  const address = currentAddress ?? '';
  /** True while a scanned code is being checked, and while the screen for its content is open. */
  const [loading, setLoading] = useState(false);
  // True from the refusal of a code until its alert is answered. It keeps the camera paused after
  // `loading` has ended. Otherwise the code that is still in view would be read again behind the
  // alert.
  const [isRefused, setIsRefused] = useState(false);
  /** False while the screen that was opened for a code covers this one. The camera is off during that time. */
  const [onFocus, setOnFocus] = useState(true);

  // Undoes all three states together, because it runs both after a refusal and when an opened
  // screen is cancelled.
  function scanAgain() {
    setLoading(false);
    setIsRefused(false);
    setOnFocus(true);
  }

  function refuse(message: string) {
    setLoading(false);
    setIsRefused(true);
    const buttons = [{ text: t('scanPayment.error.okButtonAlert'), onPress: scanAgain }];
    showAlert({ title: t('scanPayment.warning'), message, buttons });
  }

  // Leaves `loading` true on success, so the camera stays off until the opened screen calls
  // `onCancel`. A web page has no such callback, so this screen closes instead.
  async function follow(code: ScannedCode) {
    setOnFocus(false);
    if (code.type === 'address') {
      open('send', { address: code.address, onCancel: scanAgain });
    } else if (code.type === 'invoice') {
      open('QRCodePayment', {
        ...code.invoice,
        peloraQRCode: { addressToPay: address, family },
        onCancel: scanAgain,
      });
    } else {
      await onOpenLinkOnBrowser(code.url);
      await goBack();
    }
  }

  async function read(text: string) {
    // Compares the family too, because EVM chains can share one address.
    const payer = accounts.find((account) => account.address === address && account.family === family);
    // Null means that the balance is unknown. Passing 0 instead would refuse invoices that the
    // account may be able to pay.
    const balance = payer && !payer.isUnread ? payer.balance : null;
    setLoading(true);
    try {
      await follow(await readCode(text, { family, address, asset: selectedAsset, balance }));
    } catch (error) {
      // A `DataError` has a message meant for the user. Other errors are logged and shown as a
      // general text.
      if (error instanceof DataError) return refuse(error.message);
      logError('pe_scan_payment_error', error);
      refuse(t('scanPayment.error.code'));
    }
  }

  // Leaving during a check would let its result open a screen after this one has closed.
  useBackKey(() => {
    if (!loading) void goBack();
  });

  return (
    <Container>
      <NavigationHeader
        title={t('scanPayment.scan')}
        onBack={loading ? undefined : goBack}
        rightComponent={loading ? <ActivityIndicatorStyled size="small" /> : null}
      />
      {onFocus ? (
        <QrCamera onCode={read} paused={loading || isRefused} torch />
      ) : (
        <View flex={1} align="center" justify="center">
          <ActivityIndicatorStyled size="small" />
        </View>
      )}
    </Container>
  );
}
