/**
 * Stores secrets in encrypted form in the browser's IndexedDB. Scripts can use the encryption keys but can't read them.
 */
import { browserData } from './browserData';
import { once } from './once';
import { SecretsLost } from './secretsLost';

const AES = 'AES-GCM';

async function loadKeys() {
  // Asks the browser to keep this site's data permanently. Otherwise the browser may delete the data when the disk is
  // full.
  globalThis.navigator?.storage?.persist?.();
  const stored = await browserData((db) => db.get('keys', 'device'));
  if (stored) return stored;

  const fresh = {
    derive: await crypto.subtle.generateKey({ name: 'HMAC', hash: 'SHA-256' }, false, ['sign']),
    texts: await crypto.subtle.generateKey({ name: AES, length: 256 }, false, ['encrypt', 'decrypt']),
  };
  return browserData(async (db) => {
    const transaction = db.transaction(['keys', 'secrets'], 'readwrite', { durability: 'strict' });
    const keys = transaction.objectStore('keys');
    // Another tab may have created the keys since they were looked up above.
    const current = await keys.get('device');
    if (!current) {
      if (await transaction.objectStore('secrets').count()) throw new SecretsLost();
      await keys.add(fresh, 'device');
    }
    await transaction.done;
    return current ?? fresh;
  });
}

let deviceKeys = once(loadKeys);

export const deviceSecret = {
  async derive(input: Uint8Array): Promise<Uint8Array> {
    const { derive } = await deviceKeys();
    return new Uint8Array(await crypto.subtle.sign('HMAC', derive, new Uint8Array(input)));
  },
};

/**
 * Returns a decrypted secret, or null if none is stored under this key. Throws `SecretsLost` if the secret can never be
 * decrypted again. After any other error, trying again may succeed.
 */
export async function readSecret(key: string): Promise<string | null> {
  const stored = await browserData((db) => db.get('secrets', key));
  if (!stored) return null;
  const { texts } = await deviceKeys();
  try {
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: AES, iv: stored.iv }, texts, stored.data));
  } catch {
    throw new SecretsLost();
  }
}

export async function writeSecret(key: string, value: string): Promise<void> {
  const { texts } = await deviceKeys();
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt({ name: AES, iv }, texts, new TextEncoder().encode(value));
  await browserData(async (db) => {
    const transaction = db.transaction('secrets', 'readwrite', { durability: 'strict' });
    await Promise.all([transaction.store.put({ iv, data }, key), transaction.done]);
  });
}

export const removeSecret = (key: string): Promise<void> => browserData((db) => db.delete('secrets', key));

/**
 * Deletes all secrets and their encryption keys. Without the keys, deleted data that remains on the disk can't be
 * decrypted. Secrets that are stored later get new keys.
 */
export async function eraseSecrets(): Promise<void> {
  await browserData(async (db) => {
    const transaction = db.transaction(['keys', 'secrets'], 'readwrite', { durability: 'strict' });
    const stores = [transaction.objectStore('keys'), transaction.objectStore('secrets')];
    await Promise.all([...stores.map((store) => store.clear()), transaction.done]);
  });
  deviceKeys = once(loadKeys);
}
