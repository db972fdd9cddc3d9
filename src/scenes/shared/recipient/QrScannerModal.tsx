/** Reads one QR code with the camera, then leaves it to its caller to close it. */
import { NavigationHeader } from '@ui/header';
import { SafeAreaView } from '@ui/kit';
import { t } from '@/i18n/translator';
import { QrCamera } from '../QrCamera';

interface Props {
  onRead: (event: { data: string }) => void;
  onClose: () => void;
}

export function QrScannerModal({ onRead, onClose }: Props) {
  return (
    <SafeAreaView>
      <NavigationHeader title={t('scanPayment.scan')} onBack={onClose} />
      <QrCamera onCode={(data) => onRead({ data })} />
    </SafeAreaView>
  );
}
