/** Keys that no page can read, only use, and the texts encrypted under them, in the browser's IndexedDB. */
import { browserData } from './browserData';
import { once } from './once';

const AES = 'AES-GCM';

const deviceKeys = once(async () => {
  // Browsers drop the data of sites when the disk is full, unless a site asked them not to.
  globalThis.navigator?.storage?.persist?.();
  const db = await browserData();
  const stored = await db.get('keys', 'device');
  if (stored) return stored;

  const fresh = {
    derive: await crypto.subtle.generateKey({ name: 'HMAC', hash: 'SHA-256' }, false, ['sign']),
    texts: await crypto.subtle.generateKey({ name: AES, length: 256 }, false, ['encrypt', 'decrypt']),
  };
  const transaction = db.transaction(['keys', 'secrets'], 'readwrite', { durability: 'strict' });
  const keys = transaction.objectStore('keys');
  // Another tab may have been faster.
  const current = await keys.get('device');
  if (!current) {
    if (await transaction.objectStore('secrets').count()) {
      throw new Error('This browser has lost the key to its stored secrets');
    }
    await keys.add(fresh, 'device');
  }
  await transaction.done;
  return current ?? fresh;
});

export const deviceSecret = {
  async derive(input: Uint8Array): Promise<Uint8Array> {
    const { derive } = await deviceKeys();
    return new Uint8Array(await crypto.subtle.sign('HMAC', derive, new Uint8Array(input)));
  },
};

export async function readSecret(key: string): Promise<string | null> {
  const stored = await (await browserData()).get('secrets', key);
  if (!stored) return null;
  const { texts } = await deviceKeys();
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: AES, iv: stored.iv }, texts, stored.data));
}

export async function writeSecret(key: string, value: string): Promise<void> {
  const { texts } = await deviceKeys();
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt({ name: AES, iv }, texts, new TextEncoder().encode(value));
  const transaction = (await browserData()).transaction('secrets', 'readwrite', { durability: 'strict' });
  await Promise.all([transaction.store.put({ iv, data }, key), transaction.done]);
}

export async function removeSecret(key: string): Promise<void> {
  await (await browserData()).delete('secrets', key);
}
