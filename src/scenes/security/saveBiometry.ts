import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { statusStore } from '@/wallet/status/statusStore';

/**
 * Turns biometric unlock on or off, then calls `done` with the new state. Biometric unlock stays off if the user
 * cancels or the sensor doesn't recognise the user.
 */
export async function saveBiometry(pin: string, enable = false, done: (isOn: boolean) => void = () => {}) {
  try {
    if (enable) await statusStore.createBiometry(pin);
    statusStore.biometry = enable;
  } catch {
    statusStore.biometry = false;
    showAlert({ title: t('settings.biometry.auth.title'), message: t('settings.biometry.auth.error') });
    return done(false);
  }
  done(enable);
}
