/**
 * Encrypts and decrypts a text with a passphrase, in OpenSSL's salted format: AES-256-CBC with a key derived by
 * EVP_BytesToKey, in Base64.
 */
import { cbc } from '@noble/ciphers/aes.js';
import { md5 } from '@noble/hashes/legacy.js';
import { concatBytes, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';

const MAGIC = utf8ToBytes('Salted__');

function cipher(passphrase: string, salt: Uint8Array) {
  const secret = concatBytes(utf8ToBytes(passphrase), salt);
  const first = md5(secret);
  const second = md5(concatBytes(first, secret));
  const iv = md5(concatBytes(second, secret));
  return cbc(concatBytes(first, second), iv);
}

export function encrypt(text: string, passphrase: string): string {
  const salt = randomBytes(8);
  return base64.encode(concatBytes(MAGIC, salt, cipher(passphrase, salt).encrypt(utf8ToBytes(text))));
}

/** Returns the decrypted text, or an empty text if the passphrase is wrong. */
export function decrypt(encrypted: string, passphrase: string): string {
  try {
    const bytes = base64.decode(encrypted);
    const plain = cipher(passphrase, bytes.slice(8, 16)).decrypt(bytes.slice(16));
    return new TextDecoder('utf-8', { fatal: true }).decode(plain);
  } catch {
    return '';
  }
}
