/*
 * Plays transfers through against a local sandbox, from planning to signing and broadcast, and
 * compares fees and balances with what the sandbox's chains hold afterwards. Every test starts its
 * own sandbox, and `open` puts UTXOs straight into it, which the client then reads back over HTTP.
 * Payer and receiver come from two fixed keys, so opening the same ticker again reaches the same
 * two wallets. A transfer stays unconfirmed until the test mines a block. Some tests wrap the
 * request function, to count the client's questions or falsify an answer.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { Address } from '@scure/btc-signer/payment.js';
import { hash160 } from '@scure/btc-signer/utils.js';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox/index.ts';
import { encodeAddress } from '../addresses/index.ts';
import type { UtxoCoin } from '../addresses/utxo.ts';
import { COIN } from '../coins.ts';
import { createJsonRequest, type JsonRequest } from '../http.ts';
import type { SdkBuild, SdkSendOptions } from '../types.ts';
import { createUtxoChain } from './index.ts';

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
});
afterEach(() => sandbox.close());

/**
 * Maps each name to itself if its coin is a UtxoCoin and to never otherwise. Indexing with all
 * names then gives the union, from which never drops out.
 */
type UtxoTicker = {
  [Name in keyof typeof COIN]: (typeof COIN)[Name] extends UtxoCoin ? Name : never;
}[keyof typeof COIN];

const KEY = new Uint8Array(32).fill(7);
const OTHER_KEY = new Uint8Array(32).fill(8);
const askNode = createJsonRequest(fetch);

/** Opens a wallet with a UTXO of each of these amounts, and returns functions to pay another wallet. */
function open(ticker: UtxoTicker, amounts: bigint[], { request = askNode, address = '' } = {}) {
  const coin = COIN[ticker];
  const node = `${sandbox.url}/node/${ticker.toLowerCase()}`;
  // With nothing reported as sent or lost, the client has to learn from the node which unconfirmed
  // outputs are the wallet's own change.
  const chain = createUtxoChain(coin, { node, request, sent: () => [], lost: () => [] });
  // A given address replaces only the sender's. Signing still uses KEY, so it has to be an address
  // of that key.
  const from = address || encodeAddress(coin, secp256k1.getPublicKey(KEY));
  const to = encodeAddress(coin, secp256k1.getPublicKey(OTHER_KEY));
  for (const amount of amounts) sandbox.chains.fund(ticker, from, amount);
  const build = (amount: bigint, options: SdkSendOptions = {}) =>
    chain.build({ from, to, amount, options: { satsPerBytes: 10, ...options } });
  return {
    chain,
    from,
    to,
    build,
    balance: () => sandbox.chains.balance(ticker, from),
    // Needs no check of `success`: a transfer that couldn't be built has an empty `rawTX`, which
    // `sign` rejects.
    async send(amount: bigint, options?: SdkSendOptions): Promise<bigint> {
      const planned = await build(amount, options);
      await chain.submit(chain.sign(planned.rawTX, KEY));
      return feeOf(planned);
    },
  };
}

const feeOf = ({ specific }: SdkBuild) => BigInt(specific?.fees ?? 0);

/**
 * The same key's address in the form that starts with a version byte. The other fields only
 * complete the network's description, since a `pkh` address doesn't use them.
 */
const olderAddress = (pubKeyHash: number) =>
  Address({ pubKeyHash, scriptHash: 0, bech32: '', wif: 0 }).encode({
    type: 'pkh',
    hash: hash160(secp256k1.getPublicKey(KEY)),
  });

test.each<[UtxoTicker, number, string?]>([
  ['BTC', 7],
  ['BTC', 1.5, olderAddress(0)],
  ['LTC', 10],
  ['LTC', 10, olderAddress(0x30)],
  ['DGB', 200],
  ['DGB', 200, olderAddress(0x1e)],
  ['DOGE', 1000],
  ['DASH', 2],
  ['BCH', 1],
])(
  '%s: a transfer at %d per byte costs exactly that and arrives, but is refused with a changed digit',
  async (ticker, rate, address) => {
    const { chain, from, to, balance, build } = open(ticker, [50_000_000n, 30_000_000n, 20_000_000n], { address });
    const planned = await build(70_000_000n, { satsPerBytes: rate });
    expect(planned).toMatchObject({ success: true, address: from, txID: '', signature: null });

    const signed = chain.sign(planned.rawTX, KEY);
    // The step is odd, so the changed digits are by turns the first and the second of a byte.
    for (let place = 0; place < signed.rawTX.length; place += 15) {
      const digit = signed.rawTX[place] === '0' ? '1' : '0';
      const rawTX = signed.rawTX.slice(0, place) + digit + signed.rawTX.slice(place + 1);
      await expect(chain.submit({ ...signed, rawTX }), `digit ${place}`).rejects.toThrow('refused');
    }

    const id = chain.transactionId(signed);
    // Shows that none of the altered copies got the transaction onto the chain.
    expect(await chain.find(id)).toBeUndefined();
    await chain.submit(signed);
    expect(await chain.find(id)).toMatchObject({ isFailed: false });
    sandbox.chains.mine();
    const fee = feeOf(planned);
    // 100,000,000 less the 70,000,000 sent leaves 30,000,000, and the fee comes out of that,
    // whichever UTXOs were picked.
    expect(balance()).toBe(30_000_000n - fee);
    expect(sandbox.chains.history(ticker, to).records).toMatchObject([{ hash: id, amount: 70_000_000n, fee }]);
    const { vsize } = await (await fetch(`${sandbox.url}/node/${ticker.toLowerCase()}/api/v2/tx/${id}`)).json();
    // The size comes from the node, not from the plan, so a wrong estimate of the signatures'
    // length would show here. Rounding up matters for broken rates such as 1.5.
    expect(fee).toBe(BigInt(Math.ceil(vsize * rate)));
  },
);

test.each<[string, utxos: bigint[], amount: bigint, SdkSendOptions, reason: Partial<SdkBuild>]>([
  ["the balance doesn't cover the fee", [100_000n], 100_000n, {}, { sendAll: true }],
  ['it would spend more UTXOs than allowed', [50_000n, 50_000n, 50_000n], 120_000n, { optimize: 2 }, { sendAll: true }],
  ['the fee exceeds the balance', [10_000n], 10_000n, { sendAll: true, satsPerBytes: 100 }, { code: 1 }],
  ['the fee rate is 0', [100_000n], 50_000n, { satsPerBytes: 0 }, { code: 1 }],
  ['the amount is dust', [100_000n], 545n, {}, { code: 4 }],
])("a transfer can't be built: %s", async (_, amounts, amount, options, reason) => {
  const { success, rawTX, code, sendAll } = await open('BTC', amounts).build(amount, options);
  // `toEqual` treats undefined fields as absent, so a case that expects only `sendAll` also proves
  // that there is no `code`, and the other way round.
  expect({ success, rawTX, code, sendAll }).toEqual({ success: false, rawTX: '', ...reason });
});

test('sending everything leaves nothing even if the fee has changed, but coins received since then come back as change', async () => {
  const { balance, build, send } = open('BTC', [60_000n, 40_000n]);
  const estimate = feeOf(await build(100_000n, { sendAll: true }));
  // Goes to the same address as above, because the key is the same. The wallet now holds 150,000.
  sandbox.chains.fund('BTC', open('BTC', []).from, 50_000n);
  const fee = await send(100_000n - estimate, { sendAll: true });
  expect(balance()).toBe(50_000n + estimate - fee);

  // The estimate was made at 10 per byte, but this transfer pays 20. The amount has to give way to
  // the real fee for the balance to reach exactly 0. No block has been mined, so the change from
  // before is spent unconfirmed.
  await send(balance() - estimate, { sendAll: true, satsPerBytes: 20 });
  expect(balance()).toBe(0n);
});

test('a wallet with many UTXOs sends the indexer only a few requests at the same time', async () => {
  let asked = 0;
  let waiting = 0;
  let most = 0;
  const request: JsonRequest = async (...question) => {
    // Counts a request before it starts and releases it when it settles, even on failure, so
    // `most` holds the highest number that were ever open together.
    most = Math.max(most, ++waiting);
    asked++;
    return askNode(...question).finally(() => waiting--);
  };
  const amounts = Array.from({ length: 50 }, () => 100_000n);
  const { build, chain, from } = open('DOGE', amounts, { request });
  const { success, rawTX } = await build(5_000_000n, { sendAll: true });
  expect(success).toBe(true);
  // DOGE signatures don't cover amounts, so the transaction behind each of the 50 UTXOs is
  // fetched, on top of the list itself.
  expect(asked).toBeGreaterThan(50);
  expect(most).toBeLessThan(10);
  // Looks up the source of every input again. The transfer was never submitted, so no input is
  // spent and there is no ending to report.
  expect(await chain.ending(chain.sign(rawTX, KEY), from)).toBeUndefined();
  expect(most).toBeLessThan(10);
});

test("change that is too small for the network is added to the fee, and UTXOs worth less than their fee aren't spent", async () => {
  const { balance, build, send } = open('BTC', [100_000n, 600n]);
  // Planned with a change output. The next transfer asks for 545 less than would use up the
  // 100,000, so its change would be just those 545.
  const fee = feeOf(await build(50_000n));
  const tooSmall = 545n;
  expect(await send(100_000n - fee - tooSmall)).toBe(fee + tooSmall);
  // The UTXO of 600 stays behind: at 10 per byte, an input of more than 60 bytes costs more than
  // it brings.
  expect(balance()).toBe(600n);
});

test('change can be spent at once, but UTXOs from others only when they are confirmed', async () => {
  const { balance, build, from, send } = open('LTC', [1_000_000n]);
  const other = open('LTC', []);
  await send(300_000n);
  expect(await build(500_000n)).toMatchObject({ success: true });

  sandbox.chains.fund('LTC', other.to, 2_000_000n);
  const gift = await other.chain.build({ from: other.to, to: from, amount: 900_000n, options: { satsPerBytes: 10 } });
  await other.chain.submit(other.chain.sign(gift.rawTX, OTHER_KEY));
  expect(balance()).toBeGreaterThan(1_500_000n);
  // About 700,000 of change is ready and 900,000 from the other wallet is waiting. Only both
  // together cover the amount, hence code 2 instead of the hint to send everything.
  expect(await build(1_500_000n)).toMatchObject({ success: false, code: 2 });
  sandbox.chains.mine();
  expect(await build(1_500_000n)).toMatchObject({ success: true });
});

test.each<[UtxoTicker, number, string?]>([
  ['DOGE', 1],
  ['DASH', 1],
  ['BTC', 1, olderAddress(0)],
  // With SegWit and Bitcoin Cash, each signature covers the amount of its own UTXO, so a transfer that spends a single
  // one is safe. With two UTXOs, a malicious indexer could have the transfer signed twice with different wrong amounts,
  // and combine the signatures.
  ['BTC', 2],
  ['DGB', 2],
  ['BCH', 2],
])(
  '%s, %i UTXOs: a wrong amount from the indexer is noticed before anything is signed',
  async (ticker, count, address) => {
    const request: JsonRequest = async (url, init) => {
      const answer = await askNode(url, init);
      if (!url.includes('/utxo/')) return answer;
      const [first, ...others] = answer as object[];
      // Understates the first UTXO by 30,000,000, which the transfer would otherwise lose as an
      // additional fee.
      return [{ ...first, value: '60000000' }, ...others];
    };
    // With two UTXOs the amount is 100,000,000, more than either holds, so the falsified one can't
    // be left out.
    const { build } = open(ticker, Array(count).fill(90_000_000n), { address, request });
    await expect(build(BigInt(count) * 50_000_000n, { satsPerBytes: 1000 })).rejects.toThrow("don't match");
  },
);

test("refuses to sign with another key, or bytes that aren't a transaction", async () => {
  const { chain, build } = open('BTC', [100_000n]);
  const { rawTX } = await build(50_000n);
  expect(() => chain.sign(rawTX, OTHER_KEY)).toThrow('another key');
  // In turn: nothing, a single byte, the first byte missing, one byte too many at the end, and
  // text that isn't hexadecimal.
  for (const damaged of ['', '00', rawTX.slice(2), `${rawTX}00`, 'zz']) {
    expect(() => chain.sign(damaged, KEY), damaged).toThrow();
  }
});

test("coins pegged out of Litecoin's MWEB need six confirmations, and other UTXOs can be spent meanwhile", async () => {
  const { from, build, send } = open('LTC', [30_000_000n]);
  sandbox.chains.fund('LTC', from, 50_000_000n, 'MWEB');
  // Has to come from the ordinary 30,000,000, and leaves less than 10,000,000 of change. The
  // 40,000,000 asked for below therefore need the pegged-out coins.
  await send(20_000_000n);
  // The coins start with one confirmation, so four blocks bring them to five, one short. The next
  // block makes them spendable.
  sandbox.chains.mine(4);
  expect(await build(40_000_000n)).toMatchObject({ success: false, code: 2 });
  sandbox.chains.mine(1);
  await send(40_000_000n);
});
