/**
 * Derives a 32-byte key from a PIN with PBKDF2 and HMAC-SHA256. The derivation is slow on purpose, so that an attacker
 * can't quickly try all PINs. Uses the native part of react-native-quick-crypto directly, because its JavaScript part
 * would add half a megabyte of unused code to the app.
 */
import type { Pbkdf2 } from 'react-native-quick-crypto/src/specs/pbkdf2.nitro';
import { once } from './once';

/**
 * Loads the native module when it is first needed. If the module is missing, the app still starts and can report the
 * error.
 */
const native = once(async () => {
  const { NitroModules } = await import('react-native-nitro-modules');
  return NitroModules.createHybridObject<Pbkdf2>('Pbkdf2');
});

/**
 * Copies the bytes into a buffer that contains nothing else. The native function always reads a whole buffer, even if
 * the array is only a part of it.
 */
const bufferOf = (bytes: Uint8Array) => new Uint8Array(bytes).buffer;

export async function stretchPin(pin: string, salt: Uint8Array, iterations: number): Promise<Uint8Array> {
  const hybrid = await native();
  const typed = bufferOf(new TextEncoder().encode(pin));
  return new Uint8Array(await hybrid.pbkdf2(typed, bufferOf(salt), iterations, 32, 'sha256'));
}
