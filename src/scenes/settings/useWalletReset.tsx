/**
 * Erases the wallet from this device, after a warning and the PIN. A full-screen modal blocks all input while data is
 * being erased.
 */
import { resetBrowser } from '@browser/src/stores/reset';
import { ActivityIndicatorStyled, Container, Text } from '@ui/kit';
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { Modal } from '@/platform/navigation/Modal';
import { restartApp } from '@/platform/restart';
import { hardResetWalletData } from '@/store/resetWallet';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';

/** The 12 words don't restore imported accounts: a user who has some needs to know before their keys are erased. */
function resetWarning() {
  const imported = openAccountsStore().findBy('type == $0', ACCOUNT_TYPE.PRIVATEKEY);
  const warning = t('settings.reset.warning');
  return imported.length > 0 ? `${warning}\n\n${t('addAccount.init.information')}` : warning;
}

export function useWalletReset() {
  const [isErasing, setErasing] = useState(false);

  async function erase(pin: string) {
    setErasing(true);
    try {
      // The keys are erased first. If that fails, nothing has been erased yet and the wallet still works.
      await hardResetWalletData(pin);
      await resetBrowser();
      await restartApp();
    } catch (error) {
      logError('cv_change_reset_error', error);
      // `isActive` is false if the keys are already erased. The wallet then can't be used or erased again, so the app
      // restarts.
      const onAlertClosed = () => (statusStore.isActive ? setErasing(false) : restartApp());
      showAlert({
        title: t('balance.swiper.tokensErrorTitle'),
        message: t('settings.reset.error'),
        buttons: [{ text: t('settings.ok'), onPress: onAlertClosed }],
      });
    }
  }

  const start = () =>
    showAlert({
      title: t('settings.warning'),
      message: resetWarning(),
      buttons: [
        { text: t('settings.cancel'), style: 'cancel' },
        {
          text: t('settings.reset.button'),
          style: 'destructive',
          onPress: () => askPin(erase),
        },
      ],
    });

  const progress = isErasing && (
    <Modal aria-label={t('settings.erasing')} visible animationType="fade">
      <Container style={styles.progress}>
        <ActivityIndicatorStyled size="large" />
        <Text align="center">{t('settings.erasing')}</Text>
      </Container>
    </Modal>
  );
  return { start, progress };
}

const styles = StyleSheet.create({
  progress: { alignItems: 'center', justifyContent: 'center', gap: 24, padding: 32 },
});
