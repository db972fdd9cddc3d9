/** The IndexedDB database for settings, secrets and keys, when the wallet runs in a browser. */
import type { DBSchema } from 'idb';
import { browserDatabase } from './browserDatabase';

interface BrowserData extends DBSchema {
  /** Plain texts of `keyValueStore`. */
  settings: { key: string; value: string };
  /** Encrypted texts of `secureStorage`. */
  secrets: { key: string; value: { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer } };
  /** Keys that a page can use but never read. */
  keys: { key: 'device'; value: { derive: CryptoKey; texts: CryptoKey } };
}

export const browserData = browserDatabase<BrowserData>('pelora-device', (fresh) => {
  fresh.createObjectStore('settings');
  fresh.createObjectStore('secrets');
  fresh.createObjectStore('keys');
});
