/**
 * A secret that only the user's finger or face brings out. The "signature" of a payload is an HMAC under it: the same
 * every time, so that it can serve as a passphrase.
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

/** "none" also when the sensor knows nobody yet. */
export async function biometricSensor(): Promise<BiometricSensor> {
  if (!canUseBiometricAuthentication()) return 'none';
  if (deviceOS === 'android') return 'Biometrics';
  const types = await supportedAuthenticationTypesAsync();
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'FaceID' : 'TouchID';
}

// Android asks for the finger already when it stores the key. The signature that follows needs no second prompt.
let justStored: string | undefined;

/** Takes the place of an earlier key. */
export async function createBiometricKey(prompt: string): Promise<void> {
  // Written over, an iPhone's old key would keep the fingers and faces of its time.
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
 * Asks for the finger or face; fails with the phone's own words when it is refused. Null when the key is gone, as it is
 * once the phone knows other fingers or faces.
 */
export async function signWithBiometrics(payload: string, prompt: string): Promise<string | null> {
  const key = justStored ?? (await getItemAsync(KEY, options(prompt)));
  justStored = undefined;
  return key && base64.encode(hmac(sha256, base64.decode(key), new TextEncoder().encode(payload)));
}
