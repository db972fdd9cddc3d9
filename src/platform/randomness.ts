/** Phones lack the web's source of randomness, which every key library reads. */
import { getRandomValues, randomUUID } from 'expo-crypto';

/** To be called before anything draws a key. */
export function installRandomness() {
  globalThis.crypto ??= { getRandomValues, randomUUID } as Crypto;
}
