/**
 * A secret key that the phone releases only for the user's finger or face. The "signature" of a payload is an HMAC
 * under this key: it is the same every time, so that it can serve as a passphrase.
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

/** Returns "none" also if no finger or face is registered in the phone. */
export async function biometricSensor(): Promise<BiometricSensor> {
  if (!canUseBiometricAuthentication()) return 'none';
  if (deviceOS === 'android') return 'Biometrics';
  const types = await supportedAuthenticationTypesAsync();
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'FaceID' : 'TouchID';
}

// The new key, until it is first used. Android asks for the finger already when it stores the key, so the signature
// that follows needs no second prompt.
let justStored: string | undefined;

/** Creates a new key, which replaces an earlier one. */
export async function createBiometricKey(prompt: string): Promise<void> {
  // An iPhone that overwrites a key keeps it bound to the fingers and faces that were registered for the old one.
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
 * Asks for the finger or face and returns the payload's signature. Throws the phone's own message if that is refused.
 * Returns null if the key is gone: phones delete it when other fingers or faces are registered.
 */
export async function signWithBiometrics(payload: string, prompt: string): Promise<string | null> {
  const key = justStored ?? (await getItemAsync(KEY, options(prompt)));
  justStored = undefined;
  return key && base64.encode(hmac(sha256, base64.decode(key), new TextEncoder().encode(payload)));
}
