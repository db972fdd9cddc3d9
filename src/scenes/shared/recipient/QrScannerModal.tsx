/** Dialog for scanning a QR code. The parent component must close the dialog when `onRead` is called. */
import { NavigationHeader } from '@ui/header';
import { SafeAreaView } from '@ui/kit';
import { t } from '@/i18n/translator';
import { Modal } from '@/platform/navigation/Modal';
import { QrCamera } from '../QrCamera';

interface Props {
  visible: boolean;
  onRead: (event: { data: string }) => void;
  onClose: () => void;
}

export function QrScannerModal({ visible, onRead, onClose }: Props) {
  return (
    <Modal aria-label={t('buttons.scan')} visible={visible} animationType="slide" onRequestClose={onClose}>
      <SafeAreaView>
        <NavigationHeader title={t('scanPayment.scan')} onBack={onClose} />
        <QrCamera onCode={(data) => onRead({ data })} />
      </SafeAreaView>
    </Modal>
  );
}
