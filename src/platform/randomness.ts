/** Provides `crypto.getRandomValues` on phones, which lack it. All key libraries use it. */
import { getRandomValues, randomUUID } from 'expo-crypto';

/** Has to be called before any key is generated. */
export function installRandomness() {
  globalThis.crypto ??= { getRandomValues, randomUUID } as Crypto;
}
