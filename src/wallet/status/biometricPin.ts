/**
 * Encrypts the PIN for the biometric unlock. The passphrase is a signature that the biometric key of the device makes
 * over a fixed text. This signature is stored nowhere, so that the PIN can only be decrypted with the user's
 * fingerprint or face.
 */
import { t } from '@/i18n/translator';
import { createBiometricKey, signWithBiometrics } from '@/platform/biometrics';

/**
 * The text that is signed. Must stay the same in all versions, because a stored PIN couldn't be decrypted with another
 * signature.
 */
const _biometryPayload = 'qzveltmora';

const PIN = /^\d{6}$/;

const sign = (payload: string) => signWithBiometrics(payload, t('welcome.biometry'));

/** Creates a new biometric key and returns the PIN encrypted with its signature. Throws if the user cancels. */
export async function sealPin(pin: string): Promise<string> {
  await createBiometricKey(t('welcome.biometry'));
  const signature = await sign(_biometryPayload);
  if (!signature) throw new Error('The new biometric key was not kept');
  const { encrypt } = await import('../passphrase');
  return encrypt(pin, signature);
}

/**
 * Decrypts the PIN. Resolves with an empty PIN if it can never be decrypted again, and throws if the user cancels.
 * Older versions signed an empty text, so their PIN needs a second biometric prompt. In that case, `resealed` is the
 * newly encrypted PIN, which has to be stored.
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
