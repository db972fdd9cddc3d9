/*
 * Derives a 32-byte key from a PIN with PBKDF2 and HMAC-SHA256, using the browser's Web Crypto.
 */
import { pbkdf2, sha256 } from '@noble/hashes/webcrypto.js';

export const stretchPin = (pin: string, salt: Uint8Array, iterations: number): Promise<Uint8Array> =>
  pbkdf2(sha256, pin, salt, { c: iterations, dkLen: 32 });
