/** The IndexedDB database in which the browser files of the device layer keep their entries. */
import { type DBSchema, openDB } from 'idb';
import { once } from './once';

interface BrowserData extends DBSchema {
  /** Plain texts of `keyValueStore`. */
  settings: { key: string; value: string };
  /** Encrypted texts of `secureStorage`. */
  secrets: { key: string; value: { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer } };
  /** Keys that a page can use but never read. */
  keys: { key: 'device'; value: { derive: CryptoKey; texts: CryptoKey } };
}

export const browserData = once(() =>
  openDB<BrowserData>('pelora-device', 1, {
    upgrade(db) {
      db.createObjectStore('settings');
      db.createObjectStore('secrets');
      db.createObjectStore('keys');
    },
  }),
);
