import { secp256k1 } from '@noble/curves/secp256k1.js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../sandbox/index.ts';
import { Reply } from '../sandbox/types.ts';
import { createClock, createWorld } from '../sandbox/world.ts';
import { encodeAddress } from './addresses/index.ts';
import type { ChainContext } from './chain.ts';
import { COIN } from './coins.ts';
import { createEvmChain } from './evm/index.ts';
import { createJsonRequest } from './http.ts';
import { createUtxoChain } from './utxo/index.ts';

let sandbox: Sandbox;
beforeAll(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1) });
});
afterAll(() => sandbox.close());

test('an indexer that fails is not one that knows no such transaction', async () => {
  const context = { node: `${sandbox.url}/node/btc`, request: createJsonRequest(fetch), sent: () => [] };
  const { knows } = createUtxoChain(COIN.BTC, context);
  expect(await knows('00'.repeat(32))).toBe(false);
  for (const status of [429, 502]) {
    sandbox.steer('/node/btc', new Reply(status));
    await expect(knows('00'.repeat(32))).rejects.toThrow(String(status));
  }
  sandbox.release();
});

const JUNK = [
  null,
  undefined,
  true,
  -1,
  1.5,
  1e99,
  '',
  '-5',
  '1e3',
  '0x10',
  'ä',
  '9'.repeat(200),
  [],
  [[]],
  {},
  [null],
];

/** The same with one of its values replaced. */
function damage(value: unknown, random: () => number): unknown {
  const junk = JUNK[Math.floor(random() * JUNK.length)];
  if (typeof value !== 'object' || value === null || random() < 0.1) return junk;
  const keys = Object.keys(value);
  const key = keys[Math.floor(random() * keys.length)] ?? '';
  const copy = structuredClone(value) as Record<string, unknown>;
  copy[key] = damage(copy[key], random);
  return copy;
}

test.each(['BTC', 'DOGE', 'ETH'] as const)(
  '%s: whatever the indexer answers, the outcome is a plan or a plain refusal',
  async (ticker) => {
    const random = createWorld(createClock(0), 'answers').random(ticker);
    const ask = createJsonRequest(fetch);
    const context: ChainContext = {
      node: `${sandbox.url}/node/${ticker.toLowerCase()}`,
      request: async (address, init) => damage(await ask(address, init), random),
      sent: () => [],
    };
    const chain = ticker === 'ETH' ? createEvmChain(COIN.ETH, context) : createUtxoChain(COIN[ticker], context);
    const key = new Uint8Array(32).fill(7);
    const from = encodeAddress(COIN[ticker], secp256k1.getPublicKey(key));
    const options = { satsPerBytes: 1000, gasLimit: '21000', gasPrice: '1000000000' };

    for (let round = 0; round < 300; round++) {
      try {
        const planned = await chain.build({ from, to: from, amount: 2_000_000n, options });
        if (planned.success) chain.sign(planned.rawTX, key);
      } catch (error) {
        expect(error).toBeInstanceOf(Error);
        expect(error, String((error as Error).stack)).not.toBeInstanceOf(TypeError);
      }
    }
  },
);
