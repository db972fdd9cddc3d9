/*
 * Logs a failure to read the key store, then shows one of two alerts, depending on whether the
 * keys are lost for good.
 */
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { openers } from '@/store/openers';
import { KeyStoreUnreadable } from '@/wallet/errors';

/** The PIN could not be tried: says why, and what helps. */
export function tellUnreadable(error: unknown) {
  logError('pe_key_store_error', error);
  // Any other kind of error counts as temporary, so restoring the wallet is offered only if the
  // error itself says so.
  const isLost = error instanceof KeyStoreUnreadable && error.isLost;
  if (!isLost) {
    showAlert({ title: t('keyStore.busyTitle'), message: t('keyStore.busy'), buttons: [{ text: t('settings.ok') }] });
    return;
  }
  showAlert({
    title: t('keyStore.lostTitle'),
    message: t('keyStore.lost'),
    buttons: [
      { text: t('settings.referral.retry'), style: 'cancel' },
      { text: t('welcome.restoreWalletButton'), onPress: openers.restoreLostWallet },
    ],
  });
}
