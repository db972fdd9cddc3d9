/*
 * Checks the format against a text from OpenSSL, then a round trip through both functions.
 */
import { expect, test } from 'vitest';
import { decrypt, encrypt } from './passphrase';

test('decrypts a text that OpenSSL has encrypted', () => {
  // echo -n 482913 | openssl enc -aes-256-cbc -md md5 -pass pass:signature -a
  expect(decrypt('U2FsdGVkX1/ijZCPR+E/UJKSm5OJG+XkGt4ZUonNF34=', 'signature')).toBe('482913');
});

test('the same PIN is encrypted differently each time, and only the right passphrase decrypts it', () => {
  const one = encrypt('482913', 'signature');
  const other = encrypt('482913', 'signature');
  // Each call draws a new salt, which is stored in the text so that `decrypt` can derive the same
  // key.
  expect(one).not.toBe(other);
  expect(decrypt(one, 'signature')).toBe('482913');
  expect(decrypt(other, 'signature')).toBe('482913');
  expect(decrypt(one, 'signatur')).toBe('');
  // The Base64 decoder throws here, which also ends in an empty text.
  expect(decrypt('not Base64!', 'signature')).toBe('');
});
