/**
 * Secrets at rest. The phone's keychain or key store holds random keys that never leave it; texts lie encrypted under
 * them in the wallet's own files, since a keychain may refuse long texts and an iPhone's outlives the wallet.
 */
import { gcm } from '@noble/ciphers/aes.js';
import { managedNonce } from '@noble/ciphers/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base64 } from '@scure/base';
import { getRandomValues } from 'expo-crypto';
import { getItemAsync, setItemAsync, WHEN_UNLOCKED_THIS_DEVICE_ONLY } from 'expo-secure-store';
import { SQLiteStorage } from 'expo-sqlite/kv-store';
import { once } from './once';

const DEVICE_KEYS = 'pelora.deviceKeys';
const OPTIONS = { keychainAccessible: WHEN_UNLOCKED_THIS_DEVICE_ONLY };

const texts = new SQLiteStorage('PeloraSecrets');
const cipher = managedNonce(gcm, (length = 12) => getRandomValues(new Uint8Array(length)));

const deviceKeys = once(async () => {
  let stored = await getItemAsync(DEVICE_KEYS, OPTIONS);
  if (!stored) {
    if (await texts.getLengthAsync()) throw new Error('This device has lost the key to its stored secrets');
    stored = base64.encode(getRandomValues(new Uint8Array(64)));
    await setItemAsync(DEVICE_KEYS, stored, OPTIONS);
  }
  const keys = base64.decode(stored);
  return { derive: keys.subarray(0, 32), texts: keys.subarray(32) };
});

/** For the wallet SDK: HMAC-SHA256 under a key of this device. */
export const deviceSecret = {
  derive: async (input: Uint8Array): Promise<Uint8Array> => hmac(sha256, (await deviceKeys()).derive, input),
};

export async function readSecret(key: string): Promise<string | null> {
  const stored = await texts.getItem(key);
  if (stored === null) return null;
  return new TextDecoder().decode(cipher((await deviceKeys()).texts).decrypt(base64.decode(stored)));
}

/** Resolves once the value is safely written. */
export async function writeSecret(key: string, value: string): Promise<void> {
  const data = cipher((await deviceKeys()).texts).encrypt(new TextEncoder().encode(value));
  await texts.setItem(key, base64.encode(data));
}

export const removeSecret = (key: string): Promise<void> => texts.removeItem(key);
