/** The IndexedDB database for settings, secrets and encryption keys, when the wallet runs in a browser. */
import type { DBSchema } from 'idb';
import { browserDatabase } from './browserDatabase';

interface BrowserData extends DBSchema {
  /** The unencrypted values of `keyValueStore`. */
  settings: { key: string; value: string };
  /** The encrypted values of `secureStorage`. */
  secrets: { key: string; value: { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer } };
  /** The encryption keys of this device. Scripts can use them but can't read them. */
  keys: { key: 'device'; value: { derive: CryptoKey; texts: CryptoKey } };
}

export const browserData = browserDatabase<BrowserData>('pelora-device', (fresh) => {
  fresh.createObjectStore('settings');
  fresh.createObjectStore('secrets');
  fresh.createObjectStore('keys');
});
