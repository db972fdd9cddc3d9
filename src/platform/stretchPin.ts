/**
 * Makes a PIN expensive to guess: PBKDF2 with HMAC-SHA256, 32 bytes long. The native part is asked for directly; the
 * package's own script would bring half a megabyte of things that nobody here needs.
 */
import type { Pbkdf2 } from 'react-native-quick-crypto/src/specs/pbkdf2.nitro';
import { once } from './once';

/** Looked for at the first PIN: an app without it still starts, and says what is wrong. */
const native = once(async () => {
  const { NitroModules } = await import('react-native-nitro-modules');
  return NitroModules.createHybridObject<Pbkdf2>('Pbkdf2');
});

/** The native side takes whole buffers, never a part of one. */
const bufferOf = (bytes: Uint8Array) => new Uint8Array(bytes).buffer;

export async function stretchPin(pin: string, salt: Uint8Array, iterations: number): Promise<Uint8Array> {
  const hybrid = await native();
  const typed = bufferOf(new TextEncoder().encode(pin));
  return new Uint8Array(await hybrid.pbkdf2(typed, bufferOf(salt), iterations, 32, 'sha256'));
}
