/*
 * Checks what the tracker reports and records about a payment when answers are lost, late, stale
 * or contradictory. The first tests drive `createTracker` with a hand-made `Chain` and a memory
 * journal, under fake timers or a simulated block time. The others send payments through a whole
 * wallet to the sandbox, which is started anew for each test. There, `open` funds an account and
 * returns functions that read the shared `wallet` variable when they are called, so after
 * `changeDevice` the same `pay` uses the new device.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { feeOptions } from '../sandbox/fees.ts';
import { type Sandbox, startSandbox } from '../sandbox/index.ts';
import { createTracker } from './broadcast.ts';
import { type Chain, WAITING } from './chain.ts';
import { ACCOUNT_TYPE, COIN, type CoinId, type Ticker } from './coins.ts';
import { HttpError, NoAnswer } from './http.ts';
import { createMemoryJournal } from './journal.ts';
import type { WalletSdk } from './sdk.ts';
import { openWallet, PIN, WORDS } from './testWallet.ts';
import type { SdkSendOptions } from './types.ts';

const lost = new NoAnswer('No connection');
/**
 * The status decides what happens next. A 400 counts as a refusal, which ends the broadcast at
 * once if the network doesn't have the transaction. After 429 or 502, the same bytes are broadcast
 * again.
 */
const refused = new HttpError('The node', 400, '');
const tooMany = new HttpError('The node', 429, '');
const outOfOrder = new HttpError('The node', 502, '');
const garbled = new Error("The node's answer can't be read");
const taken = undefined;
/** Stands for an attempt that broadcasts nothing, and only asks whether the network has the transaction. */
const kept = null;

/**
 * One round of the tracker: a broadcast, then a search if the broadcast failed. A case can have
 * four rounds at most, the first one and one for each of the three retry delays.
 */
interface Attempt {
  /** The result of the broadcast. */
  submitted: Error | undefined | null;
  /** The network's answer to the question whether it has the transaction. Asked unless the broadcast succeeded. */
  known: boolean | Error;
}
const attempt = (submitted: Attempt['submitted'], known: Attempt['known']): Attempt => ({ submitted, known });

// A refusal is conclusive only in the first round. If an earlier broadcast got no answer, a later
// refusal may just mean that the network has the bytes already, so the result stays "unknown".
// After a refusal in the first round, the tracker only searches, which is why those cases go on
// with `kept`.
test.each<[string, Attempt[], outcome: string]>([
  ['is taken', [attempt(taken, true)], 'taken'],
  ['is refused', [attempt(refused, false)], 'refused'],
  [
    'is accepted after a rate limit rejected the first attempt',
    [attempt(tooMany, false), attempt(taken, true)],
    'taken',
  ],
  ['is refused because the network has it already', [attempt(refused, true)], 'taken'],
  ['arrived although the response was lost', [attempt(lost, true)], 'taken'],
  ["arrived although the response can't be read", [attempt(garbled, true)], 'taken'],
  [
    'is broadcast again after no server answered',
    [attempt(lost, lost), attempt(lost, false), attempt(taken, true)],
    'taken',
  ],
  ['is broadcast again after the node failed', [attempt(outOfOrder, false), attempt(taken, true)], 'taken'],
  [
    'is refused only at a later attempt, and may have arrived before',
    [attempt(lost, lost), ...Array(3).fill(attempt(refused, false))],
    'unknown',
  ],
  [
    'is refused, which is certain only after some more requests',
    [attempt(refused, lost), attempt(kept, lost), attempt(kept, false)],
    'refused',
  ],
  ['is refused, but found on the network later', [attempt(refused, lost), attempt(kept, true)], 'taken'],
  [
    'is refused, while no server says whether the network has it',
    [attempt(refused, lost), ...Array(3).fill(attempt(kept, lost))],
    'unknown',
  ],
  ['never gets an answer, and may have arrived', Array(4).fill(attempt(lost, lost)), 'unknown'],
])('the result of a broadcast: a transaction that %s', async (_, attempts, outcome) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const submit = vi.fn<Chain['submit']>();
  const find = vi.fn<Chain['find']>();
  for (const { submitted, known } of attempts) {
    // A successful broadcast is followed by no search, so `known` isn't queued here. The queues
    // have to match the requests exactly: a request beyond them gets undefined instead of a
    // promise, and the tracker's `.then` on it throws.
    if (submitted === taken) submit.mockResolvedValueOnce();
    else {
      if (submitted !== kept) submit.mockRejectedValueOnce(submitted);
      // The tracker turns a rejected search into "no server can say", and one that resolves with
      // undefined into "the network doesn't have it".
      if (known instanceof Error) find.mockRejectedValueOnce(known);
      else find.mockResolvedValueOnce(known ? WAITING : undefined);
    }
  }
  // With no `uses`, the transaction conflicts with nothing. Without `isUnused`, a search that
  // finds nothing is proof enough after a refusal.
  const chain = { transactionId: () => 'id', uses: () => [], submit, find } as Partial<Chain> as Chain;
  const account = createTracker(COIN.BTC, '', chain, createMemoryJournal());
  const handingOver = account.broadcast({ rawTX: '', signature: '' });
  await vi.runAllTimersAsync();
  expect((await handingOver).outcome).toBe(outcome);
  // The outcome alone wouldn't reveal a needless broadcast after a refusal, so the number of
  // broadcasts is checked too.
  expect(submit).toHaveBeenCalledTimes(attempts.filter(({ submitted }) => submitted !== kept).length);
});

test('a broadcast without an answer ends after 45 seconds, and a later refresh finds the payment', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The broadcast fails after 30 seconds and the search that follows would fail after 60, so the
  // limit of 45 seconds falls in the middle of the search.
  const timeOver = () => new Promise<never>((_, fail) => setTimeout(() => fail(lost), 30_000));
  const submit = vi.fn<Chain['submit']>(timeOver);
  const find = vi.fn<Chain['find']>(timeOver);
  const chain = { transactionId: () => 'id', uses: () => [], ending: async () => undefined, submit, find };
  const journal = createMemoryJournal();
  const account = createTracker(COIN.BTC, '', chain as Partial<Chain> as Chain, journal);
  const started = Date.now();
  // The duration is taken as soon as the result arrives, because `runAllTimersAsync` moves the
  // clock on past 45 seconds until the abandoned search is over too.
  const handingOver = account
    .broadcast({ rawTX: '', signature: '' })
    .then(({ outcome }) => ({ outcome, duration: Date.now() - started }));
  await vi.runAllTimersAsync();
  expect(await handingOver).toEqual({ outcome: 'unknown', duration: 45_000 });
  // The search goes on in the background and fails, but the id is no longer in `submitting` by
  // then, so the loop stops before a second broadcast.
  expect(submit).toHaveBeenCalledTimes(1);

  find.mockResolvedValue(WAITING);
  await account.refresh('id');
  expect(journal.list(COIN.BTC, '')).toMatchObject([{ state: 'taken' }]);
});

test('a payment that can no longer be mined fails five minutes after it was first missing, not earlier', async () => {
  const started = Date.now();
  let minute = 0;
  const chain: Partial<Chain> = {
    transactionId: () => 'id',
    uses: () => [],
    find: async () => undefined,
    ending: async () => 'late',
    // Only the time of the chain moves on, while the device's clock almost stands still. The five
    // minutes must therefore be measured in block time.
    now: async () => started + minute * 60_000,
  };
  const journal = createMemoryJournal();
  await journal.add(COIN.TRX, '', {
    key: 'id',
    rawTX: '',
    signature: '',
    payment: '',
    state: 'unanswered',
    time: started,
    wasUnanswered: false,
    isEntrusted: false,
    isYielding: false,
    missedAt: null,
  });
  const account = createTracker(COIN.TRX, '', chain as Chain, journal);
  const found: unknown[] = [];
  // Assigns the outer `minute`, which `now` reads. The refresh at 20 sets `missedAt`, those at 21
  // and 24 find it 1 and 4 minutes old, and at 25 the limit of 5 minutes is reached.
  for (minute of [20, 21, 24, 25]) {
    await account.refresh('id');
    found.push(journal.find('id'));
  }
  expect(found).toEqual(['open', 'open', 'open', 'failed']);
});

// --- On the sandbox's chains ---

const TICKERS = Object.keys(COIN) as Ticker[];

let sandbox: Sandbox;
let wallet: WalletSdk;
beforeEach(async () => {
  // With a fixed time, the sandbox mines blocks only when a test asks for them, however slow the machine is.
  sandbox = await startSandbox({ startingCoins: false, now: Date.now() });
  wallet = openWallet({ url: sandbox.url });
  await wallet.generateKeyStore(PIN, WORDS);
});
afterEach(() => sandbox.close());

/** Opens the same wallet on another device, which doesn't know the transactions sent before. */
async function changeDevice(coin: CoinId, fetch?: typeof globalThis.fetch) {
  wallet = openWallet({ url: sandbox.url, fetch });
  await wallet.generateKeyStore(PIN, WORDS);
  // Adds the same two vault numbers as `open`, so that the new wallet has the accounts under the
  // same addresses.
  for (const vaultNumber of [0, 1]) await wallet.addAccount(PIN, coin, ACCOUNT_TYPE.MNEMONIC, { vaultNumber });
}

/** Creates an account that holds 40 coins (60 XRP) in a single UTXO, and a second account to pay. */
async function open(ticker: Ticker) {
  const coin = COIN[ticker];
  const add = async (vaultNumber: number) =>
    (await wallet.addAccount(PIN, coin, ACCOUNT_TYPE.MNEMONIC, { vaultNumber })).address;
  const from = await add(0);
  const to = await add(1);
  const unit = 10n ** BigInt(DECIMALS[ticker]);
  sandbox.chains.fund(ticker, from, (ticker === 'XRP' ? 60n : 40n) * unit);
  if (ticker === 'XRP') sandbox.chains.fund(ticker, to, 20n * unit);
  sandbox.chains.mine();
  // Read after the funding is mined, so that `received` leaves out the 20 XRP that the receiver
  // starts with.
  const before = sandbox.chains.balance(ticker, to);
  const build = (amount: bigint, jsonOptions = feeOptions(ticker)) =>
    wallet.send({ from, to, amount: String(amount), coin, jsonOptions });
  return {
    coin,
    from,
    to,
    unit,
    build,
    // "refused" can also mean that the wallet built no transaction, in which case nothing was
    // broadcast. Calls don't queue up by themselves: that takes `inTurn`.
    async pay(amount: bigint, jsonOptions?: SdkSendOptions) {
      const built = await build(amount, jsonOptions);
      // If pending transactions have reserved a part of the amount, the result contains a fee but no transaction to
      // sign.
      if (!built.success || !built.rawTX) return 'refused';
      return (await wallet.broadcast(coin, await wallet.signTransaction(PIN, built))).outcome;
    },
    received: () => sandbox.chains.balance(ticker, to) - before,
  };
}

/** The sandbox's endpoints that return balances and transactions. A test makes them return old data. */
const INDEXERS: Partial<Record<Ticker, string>> = { TRX: 'POST /node/tron/wallet/get', XRP: 'POST /node/xrp' };
const indexerOf = (ticker: Ticker) => INDEXERS[ticker] ?? `GET /node/${ticker.toLowerCase()}`;

test.each(TICKERS)(
  '%s: two equal payments in a row both arrive, even if the indexer shows neither yet',
  async (ticker) => {
    const { unit, pay, received } = await open(ticker);
    sandbox.steer(indexerOf(ticker), 'stale');
    expect(await pay(unit), 'the first payment').toBe('taken');
    // The second payment has to build on the first from the wallet's own journal. Built on the
    // stale data alone, it could use the same nonce or UTXO and would be reported as pending.
    expect(await pay(unit), 'the second payment').toBe('taken');
    sandbox.release();
    sandbox.chains.mine();
    expect(received()).toBe(2n * unit);
  },
);

test.each(TICKERS)(
  '%s: of two payments made at the same time, exactly those reported as taken arrive',
  async (ticker) => {
    const { coin, from, unit, pay, received } = await open(ticker);
    // Both may be built on the same state and then conflict, so the number of taken payments isn't
    // fixed. It only has to match what arrives: one "taken" and one "pending" must bring exactly
    // one unit.
    const outcomes = await Promise.all([pay(unit), pay(unit)]);
    sandbox.chains.mine();
    expect(received()).toBe(BigInt(outcomes.filter((outcome) => outcome === 'taken').length) * unit);

    const inTurn = [1, 2].map(() => wallet.inTurn(coin, from, () => pay(unit)));
    expect(await Promise.all(inTurn)).toEqual(['taken', 'taken']);
  },
);

test("UTXO: 25 pending transfers can spend one another's change, and the next one has to wait", async () => {
  const { unit, pay, build, received } = await open('LTC');
  // Stops the sandbox's clock, so that no block is mined between the transfers.
  sandbox.clock.set(Date.now());
  // The account starts with a single UTXO, so each transfer spends the change of the one before.
  // Nodes derived from Bitcoin Core by default accept at most 25 unconfirmed transactions in such
  // a chain.
  for (let sent = 1; sent <= 25; sent++) expect(await pay(unit), `transfer ${sent}`).toBe('taken');
  expect(await build(unit)).toMatchObject({ success: false, code: 2 });
  sandbox.chains.mine();
  expect(await pay(unit)).toBe('taken');
  expect(received()).toBe(26n * unit);
});

test('UTXO: change can be spent even if it is mined while the wallet reads its UTXOs', async () => {
  const { coin, unit, pay } = await open('LTC');
  expect(await pay(unit)).toBe('taken');
  // Mines a block just before each address request is answered, so the change turns from pending
  // to mined between the wallet's requests. The new device has no journal entry to fall back on.
  await changeDevice(coin, (address, init) => {
    if (String(address).includes('/address/')) sandbox.chains.mine();
    return fetch(address, init);
  });
  expect(await pay(unit)).toBe('taken');
});

test('XRP: payments that are queued while the ledger is busy keep their sequence numbers', async () => {
  const { coin, unit, pay, received } = await open('XRP');
  sandbox.chains.xrp.setBusy(true);
  expect(await pay(unit, { fee: 12 })).toBe('taken');
  // The other device has to use the next sequence number. With the same one, this payment would replace the first,
  // because its fee is higher.
  await changeDevice(coin);
  expect(await pay(unit, { fee: 100 })).toBe('taken');
  expect(received()).toBe(0n);
  sandbox.chains.xrp.setBusy(false);
  // Without a call of `mine`, the end of the busy phase is enough to apply both payments. If the
  // second had replaced the first, only one unit would arrive.
  expect(received()).toBe(2n * unit);
});

// Each function turns the sandbox's answer into that of one kind of indexer. With one payment
// pending on a new account, `nonce` is 1 and `confirmedNonce` is 0, so the last kind reports 0
// although that nonce is taken.
test.each<[string, (account: Record<string, unknown>) => object]>([
  ['returns the nonce after the last mined transaction', (account) => account],
  ['is older and includes pending transactions in the nonce', ({ confirmedNonce, ...account }) => account],
  [
    'is older and counts only mined transactions for the nonce',
    ({ confirmedNonce, ...account }) => ({ ...account, nonce: confirmedNonce }),
  ],
])(
  'ETH: pending payments count as spent, and the next one gets a free nonce, when the indexer %s',
  async (_, answer) => {
    const { coin, from, unit, pay } = await open('ETH');
    const older: typeof fetch = async (address, init) => {
      const response = await fetch(address, init);
      if (!String(address).includes('/address/')) return response;
      return new Response(JSON.stringify(answer(await response.json())));
    };
    expect(await pay(30n * unit)).toBe('taken');
    await changeDevice(coin, older);
    // Only 10 of the 40 coins are left beside the pending 30, so 20 must be refused although the
    // new device didn't send the first payment itself. The 5 coins after that still fit.
    expect(await pay(20n * unit)).toBe('refused');
    expect(await pay(5n * unit)).toBe('taken');
    // The reported balance still includes the 35 pending coins, so it can't be used as the amount
    // left to spend.
    expect(await wallet.getNetworkAccount(coin, from)).toMatchObject({
      balance: String(40n * unit),
      unconfirmedTxs: 2,
    });
    sandbox.chains.mine();
    expect(await pay(4n * unit)).toBe('taken');
    // Newest first: the three payments used the nonces 0, 1 and 2 without a gap or a repeat. The
    // oldest record is the funding, whose nonce doesn't matter.
    expect(sandbox.chains.history('ETH', from).records.map(({ gas }) => gas?.nonce)).toEqual([
      2,
      1,
      0,
      expect.anything(),
    ]);
  },
);
