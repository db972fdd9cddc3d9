/**
 * Derives a 32-byte key from a PIN with PBKDF2 and HMAC-SHA256, so that each guess of the PIN takes long. Uses the
 * library's native part directly, because its JavaScript part would add half a megabyte of unused code.
 */
import type { Pbkdf2 } from 'react-native-quick-crypto/src/specs/pbkdf2.nitro';
import { once } from './once';

/** Loaded when the first PIN is entered. So an app without the native part still starts and can report the error. */
const native = once(async () => {
  const { NitroModules } = await import('react-native-nitro-modules');
  return NitroModules.createHybridObject<Pbkdf2>('Pbkdf2');
});

/**
 * Copies the bytes into a buffer of their own, because the native side ignores where an array begins and ends in its
 * buffer.
 */
const bufferOf = (bytes: Uint8Array) => new Uint8Array(bytes).buffer;

export async function stretchPin(pin: string, salt: Uint8Array, iterations: number): Promise<Uint8Array> {
  const hybrid = await native();
  const typed = bufferOf(new TextEncoder().encode(pin));
  return new Uint8Array(await hybrid.pbkdf2(typed, bufferOf(salt), iterations, 32, 'sha256'));
}
