import { secp256k1 } from '@noble/curves/secp256k1.js';
import { Address } from '@scure/btc-signer/payment.js';
import { hash160 } from '@scure/btc-signer/utils.js';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox/index.ts';
import { encodeAddress } from '../addresses/index.ts';
import type { UtxoCoin } from '../addresses/utxo.ts';
import { COIN } from '../coins.ts';
import { createJsonRequest, type JsonRequest } from '../http.ts';
import type { SdkSendOptions } from '../types.ts';
import { createUtxoChain } from './index.ts';

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1) });
});
afterEach(() => sandbox.close());

type UtxoTicker = {
  [Name in keyof typeof COIN]: (typeof COIN)[Name] extends UtxoCoin ? Name : never;
}[keyof typeof COIN];

const keyOf = (number: number) => new Uint8Array(32).fill(number);
const KEY = keyOf(7);

function open(ticker: UtxoTicker, { request = createJsonRequest(fetch) }: { request?: JsonRequest } = {}) {
  const coin = COIN[ticker];
  const chain = createUtxoChain(coin, { node: `${sandbox.url}/node/${ticker.toLowerCase()}`, request });
  const from = encodeAddress(coin, secp256k1.getPublicKey(KEY));
  const to = encodeAddress(coin, secp256k1.getPublicKey(keyOf(8)));
  const balance = (address: string) => sandbox.chains.balance(ticker, address);
  return {
    chain,
    from,
    to,
    balance,
    build: (amount: bigint, options: SdkSendOptions = {}, sender = from) =>
      chain.build({ from: sender, to, amount, options: { satsPerBytes: 20, ...options } }),
  };
}

const olderAddress = (pubKeyHash: number) =>
  Address({ pubKeyHash, scriptHash: 0, bech32: '', wif: 0 }).encode({
    type: 'pkh',
    hash: hash160(secp256k1.getPublicKey(KEY)),
  });

test.each<[UtxoTicker, SdkSendOptions, string?]>([
  ['BTC', { satsPerBytes: 7 }],
  ['BTC', { satsPerBytes: 1.5 }, olderAddress(0)],
  ['LTC', { satsPerBytes: 10 }],
  ['LTC', { satsPerBytes: 10 }, olderAddress(0x30)],
  ['DGB', { satsPerBytes: 200 }],
  ['DGB', { satsPerBytes: 200 }, olderAddress(0x1e)],
  ['DOGE', { satsPerBytes: 1000 }],
  ['DASH', { satsPerBytes: 2 }],
  ['BCH', { satsPerBytes: 1 }],
])('%s: a transfer at %o is priced to the byte and booked; changed ones are not', async (ticker, options, older) => {
  const { chain, from, to, balance, build } = open(ticker);
  const sender = older ?? from;
  const before = balance(sender);
  // More than any single coin holds.
  const amount = (before * 7n) / 10n;
  const planned = await build(amount, options, sender);
  expect(planned).toMatchObject({ success: true, address: sender, txID: '', signature: null });

  const signed = chain.sign(planned.rawTX, KEY);
  for (let place = 0; place < signed.rawTX.length; place += 14) {
    const digit = signed.rawTX[place] === '0' ? '1' : '0';
    const rawTX = signed.rawTX.slice(0, place) + digit + signed.rawTX.slice(place + 1);
    await expect(chain.submit({ ...signed, rawTX }), `digit ${place}`).rejects.toThrow('refused');
  }

  const id = chain.transactionId(signed);
  expect(await chain.knows(id)).toBe(false);
  await chain.submit(signed);
  expect(await chain.knows(id)).toBe(true);
  sandbox.chains.mine();
  const fee = BigInt(planned.specific?.fees ?? 0);
  expect(balance(sender)).toBe(before - amount - fee);
  const [record] = sandbox.chains.history(ticker, to).records;
  expect(record).toMatchObject({ hash: id, amount, fee });
  const { vsize } = await (await fetch(`${sandbox.url}/node/${ticker.toLowerCase()}/api/v2/tx/${id}`)).json();
  expect(fee).toBe(BigInt(Math.ceil(vsize * (options.satsPerBytes ?? 0))));
});
