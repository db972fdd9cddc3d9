/**
 * CashAddr, the address format of Bitcoin Cash. Each character stands for 5 bits, as in Bech32, but the checksum has 40
 * bits.
 */
import { bech32 } from '@scure/base';

const PREFIX = 'bitcoincash';
const LETTERS = 'qpzry9x8gf2tvdw0s3jn54khce6mua7l';
const GENERATORS = [0x98f2bc8e61n, 0x79b76d99e2n, 0xf33e5fb3c4n, 0xae2eabe2a8n, 0x1e4f43e470n];
const CHECKSUM_LENGTH = 8;

export type CashAddress = { type: 'pkh' | 'sh'; hash: Uint8Array };

/** Returns the address for the hash of a public key, without the prefix "bitcoincash:". */
export function encodeCashAddress(hash: Uint8Array): string {
  const words = bech32.toWords(Uint8Array.of(0, ...hash));
  const sum = checksum([...words, ...new Array(CHECKSUM_LENGTH).fill(0)]);
  const sumWords = Array.from({ length: CHECKSUM_LENGTH }, (_, place) => Number((sum >> BigInt(35 - 5 * place)) & 31n));
  return [...words, ...sumWords].map((word) => LETTERS[word]).join('');
}

/** Decodes an address with or without its prefix, in lower or upper case. */
export function decodeCashAddress(address: string): CashAddress {
  const text = address === address.toUpperCase() ? address.toLowerCase() : address;
  const words = [...text.replace(`${PREFIX}:`, '')].map((letter) => LETTERS.indexOf(letter));
  if (words.includes(-1) || words.length <= CHECKSUM_LENGTH || checksum(words) !== 0n)
    throw new Error('Wrong checksum');

  const [version = 0, ...hash] = bech32.fromWords(words.slice(0, -CHECKSUM_LENGTH));
  // The lowest three bits of the version byte give the length of the hash, where 0 means 20 bytes. The higher bits give
  // the type: 0 for the hash of a key, and 1 for the hash of a script. Types 2 and 3 mean the same, but also show that
  // the receiver accepts tokens.
  const type = version >> 3;
  if (hash.length !== 20 || version & 7 || type > 3) throw new Error('Unknown kind of address');
  return { type: type & 1 ? 'sh' : 'pkh', hash: Uint8Array.from(hash) };
}

function checksum(words: number[]): bigint {
  const all = [...[...PREFIX].map((letter) => letter.charCodeAt(0) & 31), 0, ...words];
  const sum = all.reduce((state, word) => {
    const top = state >> 35n;
    const next = ((state & 0x07ffffffffn) << 5n) ^ BigInt(word);
    return GENERATORS.reduce((mixed, generator, bit) => ((top >> BigInt(bit)) & 1n ? mixed ^ generator : mixed), next);
  }, 1n);
  return sum ^ 1n;
}
