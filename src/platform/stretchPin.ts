/**
 * Makes a PIN expensive to guess: PBKDF2 with HMAC-SHA256, 32 bytes long. The native part is asked for directly; the
 * package's own script would bring half a megabyte of things that nobody here needs.
 */

import { NitroModules } from 'react-native-nitro-modules';
import type { Pbkdf2 } from 'react-native-quick-crypto/src/specs/pbkdf2.nitro';

let native: Pbkdf2 | undefined;

export async function stretchPin(pin: string, salt: Uint8Array, iterations: number): Promise<Uint8Array> {
  native ??= NitroModules.createHybridObject<Pbkdf2>('Pbkdf2');
  const bytes = (value: Uint8Array) => new Uint8Array(value).buffer;
  return new Uint8Array(
    await native.pbkdf2(bytes(new TextEncoder().encode(pin)), bytes(salt), iterations, 32, 'sha256'),
  );
}
