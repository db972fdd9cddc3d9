/**
 * The PIN under a passphrase that is stored nowhere: the signature that the biometric key makes over a fixed text. Only
 * the user's finger or face brings it back.
 */
import { t } from '@/i18n/translator';
import { createBiometricKey, signWithBiometrics } from '@/platform/biometrics';

/** The same in every installation and version. */
const _biometryPayload = 'qzveltmora';

const PIN = /^\d{6}$/;

const sign = (payload: string) => signWithBiometrics(payload, t('welcome.biometry'));

/** Makes a new key and answers the PIN's text under its signature; fails when the user refuses. */
export async function sealPin(pin: string): Promise<string> {
  await createBiometricKey(t('welcome.biometry'));
  const signature = await sign(_biometryPayload);
  if (!signature) throw new Error('The new biometric key was not kept');
  const { encrypt } = await import('../passphrase');
  return encrypt(pin, signature);
}

/**
 * Answers the PIN, empty when nothing brings it back any more; fails when the user refuses. Older versions signed an
 * empty text: theirs costs a second prompt, and `resealed` is what to store instead.
 */
export async function openPin(sealed: string, mayBeOld: boolean): Promise<{ pin: string; resealed?: string }> {
  const signature = await sign(_biometryPayload);
  if (!signature) return { pin: '' };
  const { decrypt, encrypt } = await import('../passphrase');
  const pin = decrypt(sealed, signature);
  if (PIN.test(pin)) return { pin };
  const oldPin = mayBeOld ? decrypt(sealed, (await sign('')) ?? '') : '';
  return PIN.test(oldPin) ? { pin: oldPin, resealed: encrypt(oldPin, signature) } : { pin: '' };
}
