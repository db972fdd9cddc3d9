/**
 * Encrypts text that leaves the device but that only the user may read. The key is derived from the wallet's words. So
 * the user can still read the text after restoring the wallet, even with another PIN.
 */
import { gcm } from '@noble/ciphers/aes.js';
import { bytesToUtf8, managedNonce, utf8ToBytes } from '@noble/ciphers/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';

const cipherOf = (seed: string) =>
  managedNonce(gcm)(hmac(sha256, hexToBytes(seed), utf8ToBytes("the user's own texts")));

export const encryptText = (seed: string, text: string) => base64.encode(cipherOf(seed).encrypt(utf8ToBytes(text)));

export function decryptText(seed: string, encrypted: string): string {
  try {
    return bytesToUtf8(cipherOf(seed).decrypt(base64.decode(encrypted)));
  } catch {
    throw new Error('This text was not encrypted by this wallet');
  }
}
