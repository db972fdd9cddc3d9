/*
 * Runs the example transaction of EIP-155 through encoding, decoding, signing and hashing, and
 * compares each result with fixed bytes or with the input.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { decodeUnsigned, encodeUnsigned, signTransaction, transactionId } from './transaction.ts';

test('signs the example of EIP-155', () => {
  const example = {
    nonce: 9n,
    gasPrice: 20_000_000_000n,
    gasLimit: 21_000n,
    to: hexToBytes('35'.repeat(20)),
    value: 10n ** 18n,
    data: new Uint8Array(),
    chainId: 1n,
  };
  const unsigned = encodeUnsigned(example);
  expect(bytesToHex(unsigned)).toBe(
    'ec098504a817c800825208943535353535353535353535353535353535353535880de0b6b3a764000080018080',
  );
  expect(decodeUnsigned(unsigned)).toEqual(example);

  const signed = signTransaction(example, hexToBytes('46'.repeat(32))).raw;
  // The byte 0x25 before `a028ef` is v: chain id 1 and parity 0 give 1 * 2 + 35 + 0 = 37. It
  // stands where the unsigned bytes have the chain id.
  expect(bytesToHex(signed)).toBe(
    'f86c098504a817c800825208943535353535353535353535353535353535353535880de0b6b3a76400008025a028ef61340bd939bc2195fe537567866003e1a15d3c71ff63e1590620aa636276a067cbe9d8997f761aecb703304b3800ccf555c9f3dc64214b297fb1966a3b6d83',
  );
  expect(transactionId(signed)).toBe('0x33469b22e9f636356c4160a87eb19df52b7412e8eac32a4a55ffe88ea8350788');
});
