/**
 * Adds `crypto.getRandomValues` on phones, whose JavaScript engine lacks it. All cryptographic libraries use it to
 * generate keys.
 */
import { getRandomValues, randomUUID } from 'expo-crypto';

/** Must be called before any key is generated. */
export function installRandomness() {
  globalThis.crypto ??= { getRandomValues, randomUUID } as Crypto;
}
