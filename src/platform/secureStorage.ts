/**
 * Stores secrets encrypted. Their random keys are in the phone's keychain (iPhone) or key store (Android) and never
 * leave it. The encrypted texts are in the wallet's own files, because a keychain may refuse long texts, and an
 * iPhone's keychain keeps its entries when the wallet is deleted.
 */
import { gcm } from '@noble/ciphers/aes.js';
import { managedNonce } from '@noble/ciphers/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { base64 } from '@scure/base';
import { getRandomValues } from 'expo-crypto';
import { deleteItemAsync, getItemAsync, setItemAsync, WHEN_UNLOCKED_THIS_DEVICE_ONLY } from 'expo-secure-store';
import { SQLiteStorage } from 'expo-sqlite/kv-store';
import { once } from './once';
import { SecretsLost } from './secretsLost';

const DEVICE_KEYS = 'pelora.deviceKeys';
const OPTIONS = { keychainAccessible: WHEN_UNLOCKED_THIS_DEVICE_ONLY };

const texts = new SQLiteStorage('PeloraSecrets');
const cipher = managedNonce(gcm, (length = 12) => getRandomValues(new Uint8Array(length)));

/**
 * Returns the device's keys, and creates them at first use. Throws if the keychain can't be read at the moment, so that
 * existing keys are never replaced.
 */
async function loadKeys() {
  let stored = await getItemAsync(DEVICE_KEYS, OPTIONS);
  if (!stored) {
    if (await texts.getLengthAsync()) throw new SecretsLost();
    stored = base64.encode(getRandomValues(new Uint8Array(64)));
    await setItemAsync(DEVICE_KEYS, stored, OPTIONS);
  }
  const keys = base64.decode(stored);
  return { derive: keys.subarray(0, 32), texts: keys.subarray(32) };
}

let deviceKeys = once(loadKeys);

/** Used by the wallet SDK: computes an HMAC-SHA256 under a key of this device. */
export const deviceSecret = {
  derive: async (input: Uint8Array): Promise<Uint8Array> => hmac(sha256, (await deviceKeys()).derive, input),
};

/** Throws `SecretsLost` if the secret can never be decrypted again. After any other error, a later call may succeed. */
export async function readSecret(key: string): Promise<string | null> {
  const stored = await texts.getItem(key);
  if (stored === null) return null;
  const keys = await deviceKeys();
  try {
    return new TextDecoder().decode(cipher(keys.texts).decrypt(base64.decode(stored)));
  } catch {
    // The files were copied from another phone, while this phone's keychain still has the keys of an earlier wallet.
    throw new SecretsLost();
  }
}

/** Resolves once the value is safely written. */
export async function writeSecret(key: string, value: string): Promise<void> {
  const data = cipher((await deviceKeys()).texts).encrypt(new TextEncoder().encode(value));
  await texts.setItem(key, base64.encode(data));
}

export const removeSecret = (key: string): Promise<void> => texts.removeItem(key);

/**
 * Deletes the secrets together with their keys, so that remains on the disk can't be decrypted. New secrets get new
 * keys.
 */
export async function eraseSecrets(): Promise<void> {
  await deleteItemAsync(DEVICE_KEYS, OPTIONS);
  await texts.clear();
  deviceKeys = once(loadKeys);
}
