/*
 * Checks the signing and decoding code against values that were computed elsewhere. One test signs
 * a published example and compares the hash and the witness. The others rebuild the first
 * transactions of four chains byte by byte, because a transaction's id depends on each of its
 * bytes. The same builder supplies the plain transaction that the last test extends, so that one
 * decoded result can serve as the expected value for the variants.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { RawOldTx, RawTx } from '@scure/btc-signer/script.js';
import { expect, test } from 'vitest';
import { digestWithAmount, readTransaction, SIGHASH_ALL, signTransaction, type Unsigned } from './transaction.ts';

const payTo = (keyHash: string) => hexToBytes(`76a914${keyHash}88ac`);

test('signs the native SegWit example of BIP-143', () => {
  const { inputs, ...rest } = RawOldTx.decode(
    hexToBytes(
      '0100000002fff7f7881a8099afa6940d42d1e7f6362bec38171ea3edf433541db4e4ad969f0000000000eeffffffef51e1b804cc89d182d279655c3aa89e815b1b309fe287d9b2b55d57b90ec68a0100000000ffffffff02202cb206000000001976a9148280b37df378db99f66f85c95a783a76ac7a6d5988ac9093510d000000001976a9143bde42dbee7e4dbe6a21b2d50ce2f0167faa815988ac11000000',
    ),
  );
  // The encoded transaction has no amounts, so they are added here. Both inputs get the second
  // one's amount, which is harmless because an input's hash covers only its own amount and only
  // the second input is checked.
  const unsigned: Unsigned = {
    ...rest,
    owner: hexToBytes('00141d0f172a0ecb48aee1be1f2687d2963ae33f71a1'),
    inputs: inputs.map((input) => ({ ...input, amount: 600_000_000n })),
  };
  const digest = digestWithAmount(unsigned, payTo('1d0f172a0ecb48aee1be1f2687d2963ae33f71a1'), SIGHASH_ALL);
  expect(unsigned.inputs.map((input) => bytesToHex(digest(input)))[1]).toBe(
    'c37af31116d1b27caf68aae9e3ac82f1477929014d5b917657d0eb49478cb670',
  );

  const key = hexToBytes('619c335025c7f4012e556c2a58b2506e30b8511b53ade95ea316fd8c3286feb9');
  // The expected signature is reproducible because the first attempt adds no extra entropy. Its
  // DER form has 70 bytes, so `sign` accepts it at once. The last byte, 01, is the hash type.
  expect(
    RawTx.decode(signTransaction(unsigned, key, false).raw).witnesses?.[1]?.map((part) => bytesToHex(part)),
  ).toEqual([
    '304402203609e17b84f6a7d30c80bfa610b5b4542f32a8a0d5447a12fb1366d7f01cc44a0220573a954c4518331561406f90300e8f3358f51928d43c212a8caed02de67eebee01',
    '025476c2e83188368da1ff3e292e7acafcdb3566bb0ad253f62fc70f07aeee6357',
  ]);
});

const LATER_KEY =
  '040184710fa689ad5023690c80f3a49c8f13f8d45b8c857fbcbc8bc4a8e4d3eb4b10f4d4604fa08dce601aaf0f470216fe1b51850b4acf21b179c45070ac7b03a9';

/** Builds the first transaction of a chain, which creates new coins and contains a newspaper headline. */
function firstTransaction(line: string, coins: number, publicKey = LATER_KEY): Uint8Array {
  const words = utf8ToBytes(line);
  // A push of up to 75 bytes starts with its length, a longer one with 0x4c and then the length.
  // Dash's headline has 89 bytes and needs the long form. Litecoin's has 62 characters but 64
  // bytes, as its apostrophe takes three.
  const push = words.length > 75 ? [0x4c, words.length] : [words.length];
  return RawOldTx.encode({
    version: 1,
    inputs: [
      {
        txid: new Uint8Array(32),
        index: 0xffffffff,
        finalScriptSig: Uint8Array.of(4, 0xff, 0xff, 0, 0x1d, 1, 4, ...push, ...words),
        sequence: 0xffffffff,
      },
    ],
    outputs: [{ amount: BigInt(coins) * 10n ** 8n, script: hexToBytes(`41${publicKey}ac`) }],
    lockTime: 0,
  });
}

test.each([
  [
    'Bitcoin',
    firstTransaction(
      'The Times 03/Jan/2009 Chancellor on brink of second bailout for banks',
      50,
      '04678afdb0fe5548271967f1a67130b7105cd6a828e03909a67962e0ea1f61deb649f6bc3f4cef38c4f35504e51ec112de5c384df7ba0b8d578a4c702b6bf11d5f',
    ),
    '4a5e1e4baab89f3a32518a88c31bc87f618f76673e2cc77ab2127b7afdeda33b',
  ],
  [
    'Litecoin',
    firstTransaction('NY Times 05/Oct/2011 Steve Jobs, Apple’s Visionary, Dies at 56', 50),
    '97ddfbbae6be97fd6cdf3e7ca13232a3afff2353e29badfab7f73011edd4ced9',
  ],
  ['Dogecoin', firstTransaction('Nintondo', 88), '5b2a3f53f605d62c53e62932dac6925e3d74afa5a4b459745c36d42d0ed26a69'],
  [
    'Dash',
    firstTransaction('Wired 09/Jan/2014 The Grand Experiment Goes Live: Overstock.com Is Now Accepting Bitcoins', 50),
    'e0028eb9648db56b1ac77cf090b99048a8007e2bb64b68f092c03c7f56a662c7',
  ],
])("%s's first transaction has its known id", (_, raw, id) => {
  expect(readTransaction(raw).id).toBe(id);
});

test("ids include the payloads of Dash, but neither witnesses nor Litecoin's extension", () => {
  const bare = firstTransaction('', 50);
  const { id, ...parts } = readTransaction(bare);
  const version = bare.subarray(0, 4);
  const content = bare.subarray(4, -4);
  const lockTime = bare.subarray(-4);
  // One witness item of 32 bytes for the only input: 01, 20 and 32 zero bytes, which makes 68 hex
  // digits.
  const witness = hexToBytes('0120'.padEnd(68, '0'));
  const extension = Uint8Array.of(0);
  // The additional bytes of SegWit and of Litecoin's MWEB aren't part of the id.
  expect(readTransaction(concatBytes(version, Uint8Array.of(0, 1), content, witness, lockTime))).toEqual({
    id,
    ...parts,
  });
  expect(readTransaction(concatBytes(version, Uint8Array.of(0, 8), content, extension, lockTime))).toEqual({
    id,
    ...parts,
  });
  // Dash's special transactions end with a payload, which is part of the id.
  const special = concatBytes(bare, Uint8Array.of(2, 1, 2));
  // The byte after the version is the input count, 1, and not 0, so everything after the outputs
  // is hashed: the lock time and the payload, 4 + 3 bytes.
  expect(readTransaction(special)).toEqual({ id: bytesToHex(sha256(sha256(special)).reverse()), ...parts });
});
