import { t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { statusStore } from '@/wallet/status/statusStore';

/** Turns the biometric unlock on or off; `done` hears what it is now. A refusal of the finger or face turns it off. */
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
