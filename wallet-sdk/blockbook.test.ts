/*
 * Runs the chain clients against a local sandbox server and checks what they make of bad answers.
 * Two tables steer the server's reply and fix how find and submit classify it, and the last test
 * damages real answers at random while it plans and signs transactions. All tests share one
 * sandbox, which must have started before a client reads its node's address.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../sandbox/index.ts';
import { Reply } from '../sandbox/types.ts';
import { createClock, createWorld } from '../sandbox/world.ts';
import { encodeAddress } from './addresses/index.ts';
import type { ChainContext } from './chain.ts';
import { COIN } from './coins.ts';
import { createEvmChain } from './evm/index.ts';
import { createJsonRequest, isRefusal } from './http.ts';
import { createUtxoChain } from './utxo/index.ts';

let sandbox: Sandbox;
beforeAll(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1) });
});
afterEach(() => sandbox.release());
afterAll(() => sandbox.close());

const context = {
  request: createJsonRequest(fetch),
  sent: () => [],
  lost: () => [],
  // A getter, because this object is created before beforeAll has started the sandbox. A plain
  // property would read the URL of undefined and stop the file from loading.
  get node() {
    return `${sandbox.url}/node/btc`;
  },
};

const ID = '00'.repeat(32);

// Only "not found" at the very end, or followed by " (-5:", counts as unknown. The third text goes
// on with "(Post", so the lookup has failed and says nothing about whether the transaction exists.
test.each<[string, error: unknown, status: number, expected: 'unknown' | 'fails']>([
  ['has no such transaction', `Transaction '${ID}' not found`, 400, 'unknown'],
  [
    "returns its node's error for a missing transaction",
    `Transaction '${ID}' not found (-5: No such mempool or blockchain transaction)`,
    400,
    'unknown',
  ],
  [
    'gets no answer from its node in time',
    `Transaction '${ID}' not found (Post "http://node": context deadline exceeded)`,
    400,
    'fails',
  ],
  ["can't connect to its node", 'Post "http://node": dial tcp: connection refused', 400, 'fails'],
  ['refuses the request because of a rate limit', undefined, 429, 'fails'],
  ['fails with status 502', undefined, 502, 'fails'],
  ['returns a page with status 404', undefined, 404, 'fails'],
])(
  'a transaction is unknown only if the indexer clearly says so: an indexer that %s',
  async (_, error, status, expected) => {
    sandbox.steer('/node/btc', new Reply(status, error === undefined ? '<p>' : { error }));
    const found = createUtxoChain(COIN.BTC, context).find(ID);
    await (expected === 'fails' ? expect(found).rejects.toThrow() : expect(found).resolves.toBeUndefined());
  },
);

// NoAnswer leaves open whether the node accepted the transaction, whereas Refused denies it. The
// number 502 alone decides nothing: "502 Bad Gateway" matches the pattern for a silent node, but
// "502 < 1000" in the message about the fee doesn't.
test.each<[string, 'taken' | 'Refused' | 'NoAnswer']>([
  ['-27: Transaction already in block chain', 'taken'],
  ['already known', 'taken'],
  ['-26: min relay fee not met, 502 < 1000', 'Refused'],
  ['nonce too low: next nonce 5, tx nonce 4', 'Refused'],
  ['502 Bad Gateway: <html>', 'NoAnswer'],
  ['Post "http://node": http: server closed idle connection', 'NoAnswer'],
  ['write tcp 10.0.0.1: write: broken pipe', 'NoAnswer'],
  ['dial tcp 10.0.0.1:8332: connect: connection refused', 'NoAnswer'],
])('a broadcast to which the indexer answers "%s" counts as %s', async (error, expected) => {
  // The status is 400 in each case, so only the text can tell the outcomes apart.
  sandbox.steer('/node/btc', new Reply(400, { error }));
  const outcome = await createUtxoChain(COIN.BTC, context)
    .submit({ rawTX: '00', signature: '' })
    .then(
      () => 'taken',
      (failure) => (isRefusal(failure) ? 'Refused' : failure.name),
    );
  expect(outcome).toBe(expected);
});

/**
 * Several values would pass a careless check: BigInt reads "0x10" as 16, and [null] is a list
 * whose item is no record. The 200 nines exceed the 78 digits that baseUnits allows.
 */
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

/** Returns a copy of the value in which one part is replaced by junk. */
function damage(value: unknown, random: () => number): unknown {
  const junk = JUNK[Math.floor(random() * JUNK.length)];
  // Ends the descent at a plain value. With a chance of one in ten, a whole record or list is
  // replaced too.
  if (typeof value !== 'object' || value === null || random() < 0.1) return junk;
  const keys = Object.keys(value);
  // An empty record or list has no keys, so the junk goes under an empty name. The length of an
  // empty list stays 0.
  const key = keys[Math.floor(random() * keys.length)] ?? '';
  const copy = structuredClone(value) as Record<string, unknown>;
  // Follows a single key at each level, for example from "transactions" to one item and then to
  // one of its fields. The rest of the answer stays intact, so the code gets past its first
  // checks.
  copy[key] = damage(copy[key], random);
  return copy;
}

test.each(['BTC', 'DOGE', 'ETH'] as const)(
  '%s: random answers of the indexer lead to a transaction or to a clear error',
  async (ticker) => {
    const random = createWorld(createClock(0), 'answers').random(ticker);
    const ask = createJsonRequest(fetch);
    const context: ChainContext = {
      node: `${sandbox.url}/node/${ticker.toLowerCase()}`,
      // The real answer is fetched first and then damaged, so every answer that arrives has one
      // damaged place.
      request: async (address, init) => damage(await ask(address, init), random),
      sent: () => [],
      lost: () => [],
    };
    const chain = ticker === 'ETH' ? createEvmChain(COIN.ETH, context) : createUtxoChain(COIN[ticker], context);
    const key = new Uint8Array(32).fill(7);
    const from = encodeAddress(COIN[ticker], secp256k1.getPublicKey(key));
    const options = { satsPerBytes: 1000, gasLimit: '21000', gasPrice: '1000000000' };

    for (let round = 0; round < 300; round++) {
      try {
        const planned = await chain.build({ from, to: from, amount: 2_000_000n, options });
        // A plan may also be declined without an error, and then there is nothing to sign. Signing
        // stands inside the try block, so its errors must meet the same conditions.
        if (planned.success) chain.sign(planned.rawTX, key);
      } catch (error) {
        expect(error, `round ${round}`).toBeInstanceOf(Error);
        // A TypeError is an Error too, so the line above would let it pass. It would mean that the
        // code used a part of the answer without checking it, such as a field of null.
        expect(error, String((error as Error).stack)).not.toBeInstanceOf(TypeError);
      }
    }
  },
);
