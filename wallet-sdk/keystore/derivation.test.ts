/*
 * Checks key derivation and the handling of recovery words against published examples of BIP-32
 * and BIP-39, and against input that must be refused. The two halves are independent: the
 * derivation tests start from fixed seeds, not from the seed that the words give.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { createBase58check } from '@scure/base';
import { expect, test } from 'vitest';
import { derivePrivateKey } from './derivation.ts';
import { checkWords, unknownWord, wordsToSeed } from './words.ts';

const SEEDS = {
  first: '000102030405060708090a0b0c0d0e0f',
  third:
    '4b381541583be4423346c643850da4b320e46a87ae3d2a4e6da11eba819cd4acba45d239319ac14f863b8d5ab5a0d0c64d2e8a1e7d1457df2e5a3c51c73235be',
  fourth: '3ddd5602285899a946114506157c7997e5444528f3003f6134712147db19b678',
};

/** Returns the private key that an extended key (xprv) contains in its last 32 bytes. */
const keyIn = (extended: string) => bytesToHex(createBase58check(sha256).decode(extended).subarray(46));

// A path may begin with `m/` or leave it out, as the third case does. Hardened steps, marked by an
// apostrophe, are mixed with plain ones.
test.each([
  [
    'first',
    "m/0'",
    'xprv9uHRZZhk6KAJC1avXpDAp4MDc3sQKNxDiPvvkX8Br5ngLNv1TxvUxt4cV1rGL5hj6KCesnDYUhd7oWgT11eZG7XnxHrnYeSvkzY7d2bhkJ7',
  ],
  [
    'first',
    "m/0'/1/2'",
    'xprv9z4pot5VBttmtdRTWfWQmoH1taj2axGVzFqSb8C9xaxKymcFzXBDptWmT7FwuEzG3ryjH4ktypQSAewRiNMjANTtpgP4mLTj34bhnZX7UiM',
  ],
  [
    'first',
    "0'/1/2'/2/1000000000",
    'xprvA41z7zogVVwxVSgdKUHDy1SKmdb533PjDz7J6N6mV6uS3ze1ai8FHa8kmHScGpWmj4WggLyQjgPie1rFSruoUihUZREPSL39UNdE3BBDu76',
  ],
  [
    'third',
    "m/0'",
    'xprv9uPDJpEQgRQfDcW7BkF7eTya6RPxXeJCqCJGHuCJ4GiRVLzkTXBAJMu2qaMWPrS7AANYqdq6vcBcBUdJCVVFceUvJFjaPdGZ2y9WACViL4L',
  ],
  [
    'fourth',
    "m/0'/1'",
    'xprv9xJocDuwtYCMNAo3Zw76WENQeAS6WGXQ55RCy7tDJ8oALr4FWkuVoHJeHVAcAqiZLE7Je3vZJHxspZdFHfnBEjHqU5hG1Jaj32dVoS6XLT1',
  ],
] as const)('derives the keys that BIP-32 gives for its %s seed at %s', (seed, path, extended) => {
  expect(bytesToHex(derivePrivateKey(hexToBytes(SEEDS[seed]), path))).toBe(keyIn(extended));
});

// 2147483648 is 2^31, one more than the highest number that a step may have, because hardened
// steps take the upper half of the 32-bit range.
test.each(['', 'm', 'm/', "44'/195'/-1'", "44'/195'/2147483648'", '0//1', "0'x", '1/'.repeat(5000)])(
  'refuses the path "%s"',
  (path) => {
    expect(() => derivePrivateKey(hexToBytes(SEEDS.first), path)).toThrow('Not a derivation path');
  },
);

/**
 * The twelfth word carries the checksum, so `about` can't be exchanged for just any other word of
 * the list.
 */
const WORDS = `${'abandon '.repeat(11)}about`;

test('derives the seed from the words as BIP-39 does', async () => {
  const seed =
    'c55257c360c07c72029aebc1b53c05ed0362ada38ead3e3e9efa3708e53495531f09a6987599d18264c1e1c92f2cf141630c7a3c4ab7c81b2f001698e7463b04';
  expect(bytesToHex(await wordsToSeed(WORDS, 'TREZOR'))).toBe(seed);
});

test('accepts valid words however they are typed, and says what is wrong with others', () => {
  expect(checkWords(`  ${WORDS.toUpperCase().replaceAll(' ', ' \n  ')} `)).toBe(WORDS);
  expect(() => checkWords(`${WORDS} about`)).toThrow('A wallet has twelve words');
  expect(() => checkWords(WORDS.replace('about', 'abuot'))).toThrow('Word 12 is none of the words that wallets use');
  // The unknown word comes back as it was typed, with its capital letter.
  expect(unknownWord(` ${WORDS.replace('about', 'Abuot')}`)).toBe('Abuot');
  expect(unknownWord(WORDS.toUpperCase())).toBeUndefined();
  // All twelve words are known ones here, so only the checksum can reveal the mistake.
  expect(() => checkWords(WORDS.replace('about', 'abandon'))).toThrow("These words don't belong together");
});
