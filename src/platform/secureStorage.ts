/**
 * Stores secrets in encrypted form. The encryption keys are random, and are stored in the phone's keychain (iPhone) or
 * key store (Android), which never copies them to another device. The encrypted secrets are stored in the wallet's own
 * files. They aren't stored in the keychain, because it may reject long strings, and because an iPhone's keychain keeps
 * its entries even after the wallet is deleted.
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
 * Returns the encryption keys of this device, and creates them if there are none yet. Throws if the keychain can't be
 * read at the moment. New keys must not replace existing ones, because the stored secrets would be lost.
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

/**
 * Computes an HMAC-SHA256 with a secret key of this device. The wallet SDK uses it when it encrypts its key store, so
 * that a copy of the files can't be decrypted on another device.
 */
export const deviceSecret = {
  derive: async (input: Uint8Array): Promise<Uint8Array> => hmac(sha256, (await deviceKeys()).derive, input),
};

/**
 * Returns a decrypted secret, or null if none is stored under this key. Throws `SecretsLost` if the secret can never be
 * decrypted again. After any other error, trying again may succeed.
 */
export async function readSecret(key: string): Promise<string | null> {
  const stored = await texts.getItem(key);
  if (stored === null) return null;
  const keys = await deviceKeys();
  try {
    return new TextDecoder().decode(cipher(keys.texts).decrypt(base64.decode(stored)));
  } catch {
    // This happens if the wallet's files were copied from another phone, and this phone's keychain still contains the
    // keys of an earlier wallet.
    throw new SecretsLost();
  }
}

/** Resolves when the secret is stored on the disk. */
export async function writeSecret(key: string, value: string): Promise<void> {
  const data = cipher((await deviceKeys()).texts).encrypt(new TextEncoder().encode(value));
  await texts.setItem(key, base64.encode(data));
}

export const removeSecret = (key: string): Promise<void> => texts.removeItem(key);

/**
 * Deletes all secrets and their encryption keys. Without the keys, deleted data that remains on the disk can't be
 * decrypted. Secrets that are stored later get new keys.
 */
export async function eraseSecrets(): Promise<void> {
  await deleteItemAsync(DEVICE_KEYS, OPTIONS);
  await texts.clear();
  deviceKeys = once(loadKeys);
}
