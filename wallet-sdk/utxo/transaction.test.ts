import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { RawOldTx, RawTx } from '@scure/btc-signer/script.js';
import { expect, test } from 'vitest';
import { digestWithAmount, readTransaction, SIGHASH_ALL, signTransaction, type Unsigned } from './transaction.ts';

const payTo = (keyHash: string) => hexToBytes(`76a914${keyHash}88ac`);

test('signs the native example of BIP-143', () => {
  const { inputs, ...rest } = RawOldTx.decode(
    hexToBytes(
      '0100000002fff7f7881a8099afa6940d42d1e7f6362bec38171ea3edf433541db4e4ad969f0000000000eeffffffef51e1b804cc89d182d279655c3aa89e815b1b309fe287d9b2b55d57b90ec68a0100000000ffffffff02202cb206000000001976a9148280b37df378db99f66f85c95a783a76ac7a6d5988ac9093510d000000001976a9143bde42dbee7e4dbe6a21b2d50ce2f0167faa815988ac11000000',
    ),
  );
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
  expect(RawTx.decode(signTransaction(unsigned, key, false)).witnesses?.[1]?.map((part) => bytesToHex(part))).toEqual([
    '304402203609e17b84f6a7d30c80bfa610b5b4542f32a8a0d5447a12fb1366d7f01cc44a0220573a954c4518331561406f90300e8f3358f51928d43c212a8caed02de67eebee01',
    '025476c2e83188368da1ff3e292e7acafcdb3566bb0ad253f62fc70f07aeee6357',
  ]);
});
