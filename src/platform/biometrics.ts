/**
 * Signs data with a secret key that the phone releases only after it has recognised the user's fingerprint or face. The
 * signature is an HMAC. The same data always has the same signature, so it can be used as a passphrase.
 */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base64 } from '@scure/base';
import { getRandomValues } from 'expo-crypto';
import { AuthenticationType, supportedAuthenticationTypesAsync } from 'expo-local-authentication';
import {
  canUseBiometricAuthentication,
  deleteItemAsync,
  getItemAsync,
  setItemAsync,
  WHEN_PASSCODE_SET_THIS_DEVICE_ONLY,
} from 'expo-secure-store';
import { deviceOS } from './device';

export type BiometricSensor = 'TouchID' | 'FaceID' | 'Biometrics' | 'none';

const KEY = 'pelora.biometricKey';
const options = (authenticationPrompt?: string) => ({
  keychainService: KEY,
  keychainAccessible: WHEN_PASSCODE_SET_THIS_DEVICE_ONLY,
  requireAuthentication: true,
  authenticationPrompt,
});

/** Returns the kind of biometric sensor, or "none" if the phone has no sensor or no registered fingerprint or face. */
export async function biometricSensor(): Promise<BiometricSensor> {
  if (!canUseBiometricAuthentication()) return 'none';
  if (deviceOS === 'android') return 'Biometrics';
  const types = await supportedAuthenticationTypesAsync();
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'FaceID' : 'TouchID';
}

// The new key, until it is first used. Android asks for the fingerprint when the key is stored. The first signature
// uses this copy, so that Android doesn't ask a second time.
let justStored: string | undefined;

/** Creates a new key, which replaces the earlier one. */
export async function createBiometricKey(prompt: string): Promise<void> {
  // Deletes the old key first. If an iPhone only overwrites a key, it releases the new one only for the fingerprints
  // and faces that were registered when the old one was created.
  await deleteBiometricKey();
  const key = base64.encode(getRandomValues(new Uint8Array(32)));
  await setItemAsync(KEY, key, options(prompt));
  if (deviceOS === 'android') justStored = key;
}

export async function deleteBiometricKey(): Promise<void> {
  justStored = undefined;
  await deleteItemAsync(KEY, options());
}

/**
 * Asks for the user's fingerprint or face, and returns the signature of the payload. Throws the phone's error if the
 * user cancels or isn't recognised. Returns null if the key no longer exists: phones delete it when other fingerprints
 * or faces are registered.
 */
export async function signWithBiometrics(payload: string, prompt: string): Promise<string | null> {
  const key = justStored ?? (await getItemAsync(KEY, options(prompt)));
  justStored = undefined;
  return key && base64.encode(hmac(sha256, base64.decode(key), new TextEncoder().encode(payload)));
}
