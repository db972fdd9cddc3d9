/** Replaces the phone's storage and similar modules in the simulated wallet. Everything is kept in memory. */
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import type { FileDriver } from '@/platform/database/files';

/** The phone's stored data, which is kept when the app ends. */
export interface Storage {
  files: FileDriver;
  texts: Map<string, string>;
}

declare const storage: Storage;

const read = async (key: string) => storage.texts.get(key) ?? null;
const write = async (key: string, text: string) => void storage.texts.set(key, text);
const remove = async (key: string) => void storage.texts.delete(key);

// Several modules are replaced by this file, so each function is exported under the names that they use for it.
export {
  read as getItem,
  read as readSecret,
  remove as removeItem,
  remove as removeSecret,
  write as setItem,
  write as writeSecret,
};
export const eraseItemsExcept = async () => storage.texts.clear();
export const eraseSecrets = async () => {};
export const isOnline = async () => true;
export const deviceSecret = { derive: async (input: Uint8Array) => sha256(input) };
/**
 * The real function is slow, so that a thief of the files can't try all PINs. The simulation uses a fast one, because
 * no real PIN is at risk.
 */
export const stretchPin = async (pin: string, salt: Uint8Array) => hmac(sha256, salt, utf8ToBytes(pin));
