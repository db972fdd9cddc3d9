import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { KeyStoreUnreadable } from '@/wallet/errors';

interface Explanation {
  title: TextKey;
  message: TextKey;
  isLost: boolean;
}

/** Returns the error message for a PIN that couldn't be checked. */
export function explainUnreadable(error: unknown): Explanation {
  // An error of any other type means that the browser couldn't fetch the code that reads the key store.
  if (!(error instanceof KeyStoreUnreadable)) {
    return { title: 'keyStore.busyTitle', message: 'screen.notLoaded', isLost: false };
  }
  return error.isLost
    ? { title: 'keyStore.lostTitle', message: 'keyStore.lost', isLost: true }
    : { title: 'keyStore.busyTitle', message: 'keyStore.busy', isLost: false };
}

/**
 * Tells the user in a dialog why the PIN couldn't be checked. The lock screen doesn't use this dialog, because it shows
 * the message itself.
 */
export function showUnreadableAlert(error: unknown) {
  logError('pe_key_store_error', error);
  const { title, message } = explainUnreadable(error);
  showAlert({ title: t(title), message: t(message), buttons: [{ text: t('settings.ok') }] });
}
