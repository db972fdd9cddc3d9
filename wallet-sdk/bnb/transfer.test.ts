/*
 * Signs one fixed transfer with `signTransfer` and compares every byte with a known result, so a
 * change in either the signed JSON text or the Amino encoding shows up.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { signTransfer } from './transfer.ts';

test("signs a transfer of the test network exactly like the chain's own libraries", () => {
  const transfer = {
    from: hexToBytes('40c2979694bbc961023d1d27be6fc4d21a9febe6'),
    to: hexToBytes('bffe47abfaede50419c577f1074fee6dd1535cd1'),
    asset: 'BNB',
    amount: 1n,
    memo: '',
    accountNumber: 0n,
    sequence: 0n,
  };
  const key = hexToBytes('95949f757db1f57ca94a5dff23314accbe7abee89597bf6a3c7382c84d7eb832');
  // Repeatable because noble signs deterministically by default. The first two bytes, b801, are
  // the length 184 as a varint: 4 + 72 + 108.
  expect(bytesToHex(signTransfer(transfer, key, 'Binance-Chain-Nile').raw)).toBe(
    'b801f0625dee0a462a2c87fa0a1f0a1440c2979694bbc961023d1d27be6fc4d21a9febe612070a03424e421001121f0a14bffe47abfaede50419c577f1074fee6dd1535cd112070a03424e421001126a0a26eb5ae98721026a35920088d98c3888ca68c53dfc93f4564602606cbb87f0fe5ee533db38e50212401b1181faec30b60a2ddaa2804c253cf264c69180ec31814929b5de62088c0c5a45e8a816d1208fc5366bb8b041781a6771248550d04094c3d7a504f9e8310679',
  );
});
