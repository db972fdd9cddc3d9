import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { KeyStoreUnreadable } from '@/wallet/errors';

interface Explanation {
  title: TextKey;
  message: TextKey;
  isLost: boolean;
}

/** Why no PIN could be tried. */
export function explainUnreadable(error: unknown): Explanation {
  // A browser could not fetch what reads the keys.
  if (!(error instanceof KeyStoreUnreadable)) {
    return { title: 'keyStore.busyTitle', message: 'screen.notLoaded', isLost: false };
  }
  return error.isLost
    ? { title: 'keyStore.lostTitle', message: 'keyStore.lost', isLost: true }
    : { title: 'keyStore.busyTitle', message: 'keyStore.busy', isLost: false };
}

/** Where the PIN is asked beside other things. The lock has a face of its own for it. */
export function tellUnreadable(error: unknown) {
  logError('pe_key_store_error', error);
  const { title, message } = explainUnreadable(error);
  showAlert({ title: t(title), message: t(message), buttons: [{ text: t('settings.ok') }] });
}
