/**
 * Compares what the wallet reports about payments with the ledgers of the chains, while responses are lost, late,
 * repeated or wrong.
 */

import { withoutNode } from '@sandbox/chains/blockbook';
import { DECIMALS } from '@sandbox/chains/tokens';
import { FEES } from '@sandbox/fees';
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type Ticker } from '@wallet-sdk/coins';
import { openWallet } from '@wallet-sdk/testWallet';
import { Interface } from 'ethers';
import { classicAddressToXAddress } from 'ripple-address-codec';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { speedUpTimers } from '@/services/testing';
import { sleep } from '@/utils/time';
import type { SendContract } from './transactionStore';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { outcomeOf, transactionStore } = await import('./transactionStore');
const { getSecretsController } = await import('@/wallet/secretsController');
const { walletSdk } = await import('@/wallet/sdk');
const { entrust, resumeBroadcasts } = await import('@/services/chains/broadcast');
const { callContract, callEthereum } = await import('@/services/chains/contractCall');
const { pendingTransfer } = await import('@/services/chains/pending');
const { TransactionStatus, TransactionType } = await import('@/services/chains/types');

const PIN = '482913';
const USDT = '0xdac17f958d2ee523a2206206994597c13d831ec7';
const TICKERS = Object.keys(COIN) as Ticker[];
const { chains } = sandbox;

const unitOf = (ticker: Ticker) => 10n ** BigInt(DECIMALS[ticker]);

/** Routes of each chain's node: `submission` receives the signed transactions, and `indexer` all other requests. */
const submission = (ticker: Ticker) =>
  ({
    BNB: 'POST /node/bnb/api/v1/broadcast',
    XRP: 'POST /node/xrp#submit',
    TRX: 'POST /node/tron/wallet/broadcasthex',
  })[ticker as string] ?? `POST /node/${ticker.toLowerCase()}/api/v2/sendtx`;
const indexer = (ticker: Ticker) =>
  ({ XRP: 'POST /node/xrp', TRX: 'POST /node/tron/wallet/get' })[ticker as string] ??
  `GET /node/${ticker.toLowerCase()}`;

interface Account {
  ticker: Ticker;
  from: string;
  to: string;
}

beforeAll(speedUpTimers);
// Each test has a wallet with new recovery words, so that no chain has a history of its accounts.
beforeEach(async () => {
  await (await getSecretsController()).generate(PIN);
});

/** Adds an account that sends, with 50 coins, and one that receives. */
async function openAccount(ticker: Ticker): Promise<Account> {
  const add = async (vaultNumber: number) =>
    (await walletSdk.addAccount(PIN, COIN[ticker], 0, { vaultNumber })).address;
  const account = { ticker, from: await add(0), to: await add(1) };
  // On XRP, an account exists only once it has a reserve.
  if (ticker === 'XRP') chains.fund(ticker, account.to, 20n * unitOf(ticker));
  // Two payments to the account, so that it has several outputs to spend on Bitcoin and similar chains.
  for (const amount of [30n, 20n]) chains.fund(ticker, account.from, amount * unitOf(ticker));
  await settleDown(account);
  return account;
}

const coinOf = (ticker: Ticker) => ({
  id: String(COIN[ticker]),
  name: ticker,
  abbr: ticker,
  precision: DECIMALS[ticker],
  amount: '1',
});

/** Sends 1 coin, or another asset. `standard` replaces the chain's standard fee. */
async function pay(
  { ticker, from, to }: Account,
  standard?: number,
  asset = coinOf(ticker),
): Promise<{ kind: string; hash?: string }> {
  const contract: SendContract = {
    from: { address: from },
    to: { address: to },
    tokens: [{ ...asset, value: '100' }],
    estimatedFee: '0',
    txPriority: FEES_PRIORITY.STANDARD,
    isSwap: false,
    feeLevels: { low: 0, standard: 0, high: 0, ...FEES[ticker], ...(standard && { standard }), renderPrecision: 0 },
  };
  const { kind, transaction } = await transactionStore.submit(contract, PIN, COIN[ticker]);
  return { kind, hash: transaction?.hash };
}

test.each<[string, (ticker: Ticker) => string, Fault, times: number | undefined, told: string[]]>([
  ['nothing goes wrong', submission, 'twice', 0, ['success', 'success']],
  ['one response is lost', submission, 'cut', 1, ['success', 'success']],
  ['all responses are lost', submission, 'cut', undefined, ['success', 'success']],
  ['each request arrives twice', submission, 'twice', undefined, ['success', 'success']],
  ['one request gets no response', submission, 'hang', 1, ['success', 'success']],
  ['the server is down', submission, new Reply(503), undefined, ['unconfirmed', 'failed']],
  ['one transfer is refused', submission, new Reply(400, { error: 'no' }), 1, ['failed', 'success']],
  ['accepted payments are answered with a web page', submission, { after: new Reply(200, '<p>') }, undefined, ['success', 'success']], // biome-ignore format: a row each
  ['accepted payments are reported as refused', submission, { after: new Reply(400, { error: 'no' }) }, undefined, ['success', 'success']], // biome-ignore format: a row each
  ['the indexer is behind', indexer, 'stale', undefined, ['success', 'success']],
])(
  'the wallet reports the right result of two equal payments while %s',
  { timeout: 120_000 },
  async (_, route, fault, times, told) => {
    const accounts: Account[] = [];
    for (const ticker of TICKERS) accounts.push(await openAccount(ticker));
    const receivers = accounts.map(watchReceiver);
    for (const ticker of TICKERS) if (times !== 0) sandbox.steer(route(ticker), fault, times);

    // Some servers can't find a payment until it is mined. So a block is mined every two seconds of the test's
    // accelerated time.
    let isPaying = true;
    async function mine() {
      for (; isPaying; await sleep(2_000)) chains.mine(1);
    }
    onTestFinished(() => {
      isPaying = false;
    });
    const mining = mine();
    const outcomes = await Promise.all(accounts.map((account) => Promise.all([pay(account), pay(account)])));
    isPaying = false;
    await mining;
    const byTicker = <Value>(values: Value[]) => Object.fromEntries(TICKERS.map((ticker, at) => [ticker, values[at]]));
    const kinds = outcomes.map((two) => two.map(({ kind }) => kind));
    expect(byTicker(kinds)).toEqual(byTicker(TICKERS.map(() => told)));

    // Once all servers answer again, the wallet finds out what became of the unanswered payments.
    sandbox.release();
    let looks = 0;
    await vi.waitFor(() => {
      // Some payments expire after 75 blocks. So only every tenth check mines a block, which gives the wallet time to
      // broadcast the payments again.
      if (looks++ % 10 === 0) chains.mine(1);
      const { records } = transactionStore.findBy('status == $0', TransactionStatus.UNCONFIRMED);
      expect(records.filter(({ handOver }) => handOver?.isTaken === false)).toEqual([]);
    });
    const paid = BigInt(told.filter((kind) => kind !== 'failed').length);
    expect(byTicker(receivers.map((received) => received()))).toEqual(byTicker(TICKERS.map(() => paid)));
    const hashes = outcomes.flat().flatMap(({ hash }) => hash ?? []);
    expect(new Set(hashes).size).toBe(hashes.length);
  },
);

const recordOf = (hash = '') => transactionStore.getTransaction(hash);

/** Returns a function that returns how many coins the receiver has got since this call. */
function watchReceiver({ ticker, to }: Account) {
  const before = chains.balance(ticker, to);
  return () => (chains.balance(ticker, to) - before) / unitOf(ticker);
}

/** Returns a function that returns how many requests to a route have arrived since this call. */
function watchRequests(route: string) {
  const earlier = new Set(sandbox.requests(route));
  return () => sandbox.requests(route).filter((request) => !earlier.has(request)).length;
}
const watchBroadcasts = (ticker: Ticker) => watchRequests(submission(ticker));

/** Mines all transactions, and refreshes the history. */
async function settleDown({ ticker, from }: Account) {
  chains.mine();
  await transactionStore.fetchTransactions(COIN[ticker], from, null, 1);
}

/**
 * Simulates that the app is closed: pending transactions aren't refreshed. Call the returned function to open the app
 * again.
 */
function closeApp() {
  const look = vi.spyOn(walletSdk, 'refreshTransaction').mockResolvedValue();
  onTestFinished(() => look.mockRestore());
  return () => look.mockRestore();
}

/** Simulates that a payment was made this many minutes ago. The chain's clock advances by the same time. */
function letPass(hash: string | undefined, minutes: number) {
  transactionStore.save({ hash, timestamp: Date.now() - minutes * 60_000 });
  sandbox.clock.advance(minutes * 60_000);
}

test.each<[Ticker, string, (account: Account) => Promise<void> | void]>([
  ['TRX', 'it has expired', () => sandbox.clock.advance(6 * 60_000)],
  ['XRP', 'its last valid ledger has passed', () => chains.mine(80)],
  ['ETH', 'another payment has used its nonce', payFromOtherDevice],
  ['BTC', 'another payment has spent its coins', payFromOtherDevice],
  ['BNB', 'another payment has used its sequence number', payFromOtherDevice],
])('%s: an unanswered payment counts as failed when %s, and not earlier', async (ticker, _, end) => {
  const account = await openAccount(ticker);
  sandbox.steer(submission(ticker), new Reply(503));
  const { kind, hash } = await pay(account);
  expect(kind).toBe('unconfirmed');
  const broadcasts = watchBroadcasts(ticker);
  await vi.waitFor(() => expect(broadcasts()).toBeGreaterThan(0));
  expect(recordOf(hash)?.status).toBe(TransactionStatus.UNCONFIRMED);

  await end(account);
  if (ticker !== 'ETH' && ticker !== 'BTC') {
    // On TRON, XRP and BNB, the wallet has no proof that the payment failed. It only sees that the payment has expired
    // or that its nonce is used, and that the server doesn't find the payment. The server may be behind, so the payment
    // only counts as failed if it is still missing five minutes later.
    await vi.waitFor(() => expect(recordOf(hash)?.handOver?.missedAt).toBeGreaterThan(0));
    const isPending = () => recordOf(hash)?.status === TransactionStatus.UNCONFIRMED;
    const looks = watchRequests(indexer(ticker));
    await vi.waitFor(() => isPending() && expect(looks()).toBeGreaterThan(5));
    expect(isPending()).toBe(true);
    // The wallet measures these five minutes by the chain's clock, because the user may change the phone's clock. The
    // old timestamp simulates a changed phone clock, which must make no difference.
    transactionStore.save({ hash, timestamp: Date.now() - 100 * 24 * 3_600_000 });
    sandbox.clock.advance(5 * 60_000);
  }
  await vi.waitFor(() => expect(recordOf(hash)?.status).toBe(TransactionStatus.FAILED));
  expect(chains.record(ticker, hash ?? '')).toBeUndefined();
});

/** Sends most of the account's balance from another device with the same recovery words. */
async function payFromOtherDevice({ ticker, from, to }: Account) {
  const coin = COIN[ticker];
  const other = openWallet({ url: sandbox.url });
  await other.generateKeyStore(PIN, (await walletSdk.getKeyStore(PIN)).mnemonic);
  await other.addAccount(PIN, coin, 0, { vaultNumber: 0 });
  const amount = String((chains.balance(ticker, from) * 9n) / 10n);
  const jsonOptions = { satsPerBytes: 20, gasPrice: '9000000000', gasLimit: '21000' };
  const { rawTX, signature } = await other.signTransaction(
    PIN,
    await other.send({ from, to, amount, coin, jsonOptions }),
  );
  chains.submit(ticker, rawTX, signature as string);
  chains.mine();
}

test.each(['BTC', 'ETH', 'XRP', 'BNB', 'TRX'] as const)(
  '%s: a user who repeats an unanswered payment after ten minutes pays only once, even if both reach the network',
  async (ticker) => {
    const account = await openAccount(ticker);
    const received = watchReceiver(account);
    sandbox.steer(submission(ticker), 'hang');
    const first = await pay(account);
    expect(first.kind).toBe('unconfirmed');
    expect((await pay(account)).kind).toBe('failed');
    const { rawTX = '', signature = '' } = recordOf(first.hash)?.handOver ?? {};

    // While the app is closed, it doesn't broadcast the first payment again. Otherwise that payment would succeed, and
    // the second one would be refused.
    const openApp = closeApp();
    letPass(first.hash, 11);
    // The account receives a large output. The second payment must not use only this output, because it would then not
    // replace the first one, and both would be mined.
    chains.fund(ticker, account.from, 500n * unitOf(ticker));
    chains.mine();
    sandbox.release();
    expect((await pay(account)).kind).toBe('success');
    openApp();
    // The first payment reaches the network after all.
    await Promise.resolve()
      .then(() => chains.submit(ticker, rawTX, signature))
      .catch(() => {});
    chains.mine();
    expect(received()).toBe(1n);
  },
);

test('a repeated payment is stopped if the unanswered first one has been found on the network since', async () => {
  const account = await openAccount('ETH');
  const received = watchReceiver(account);
  sandbox.steer(submission('ETH'), new Reply(503));
  const first = await pay(account);
  expect(first.kind).toBe('unconfirmed');
  sandbox.release();
  await vi.waitFor(() => expect(recordOf(first.hash)?.handOver?.isTaken).toBe(true));
  expect((await pay(account)).kind).toBe('failed');
  await settleDown(account);
  expect(received()).toBe(1n);
});

/** Sends 5 USDT on Ethereum, as a web page in the wallet's browser does. */
async function payOnWebPage({ from, to }: Account, gasLimit = '90000') {
  chains.fund('ETH', from, 5_000_000n, USDT);
  const data = new Interface(['function transfer(address,uint256)']).encodeFunctionData('transfer', [to, 5_000_000]);
  const call = { from, to: USDT, wei: 0n, data, gasPrice: '30000000000', gasLimit };
  return callEthereum(PIN, call).then(
    (transaction) => ({ kind: outcomeOf(transaction), hash: transaction.hash }),
    () => ({ kind: 'failed', hash: undefined }),
  );
}

/** Sends the same tokens to the same receiver, but in Send. */
function payTokens(account: Account) {
  chains.fund('ETH', account.from, 5_000_000n, USDT);
  return pay(account, undefined, { ...coinOf('ETH'), id: USDT, precision: 6, amount: '5' });
}

const payToXAddress = (account: Account) => pay({ ...account, to: classicAddressToXAddress(account.to, 7, false) });

/** Makes a payment that gets no answer. Resolves when the history has shown it as pending. */
async function payUnanswered(account: Account, makePayment: (account: Account) => ReturnType<typeof pay>) {
  const { ticker, from } = account;
  sandbox.steer(submission(ticker), new Reply(503));
  const first = await makePayment(account);
  expect(first.kind).toBe('unconfirmed');
  sandbox.release();
  await vi.waitFor(() => expect(recordOf(first.hash)?.handOver?.isTaken).toBe(true));
  const { list } = await transactionStore.fetchTransactions(COIN[ticker], from, null, 1);
  expect(list).toContainEqual(expect.objectContaining({ id: first.hash, confirmed: false }));
}

// The server describes some payments differently than the wallet: it writes the receiver in another form, or shows a
// contract call as a transfer of tokens.
test.each<[string, Ticker, typeof payTokens, typeof payTokens]>([
  ['payment of BCH', 'BCH', pay, pay],
  ['payment to an X-address of XRP', 'XRP', payToXAddress, payToXAddress],
  ['payment to an X-address of XRP, now to the classic address,', 'XRP', payToXAddress, pay],
  ['payment of tokens on a web page', 'ETH', payOnWebPage, payOnWebPage],
  ['payment of tokens on a web page, now in Send,', 'ETH', payOnWebPage, payTokens],
])(
  'a repeated %s is stopped if the history has shown the unanswered first one as pending since',
  async (_, ticker, makePayment, repeatPayment) => {
    const account = await openAccount(ticker);
    await payUnanswered(account, makePayment);
    const broadcasts = watchBroadcasts(ticker);
    expect((await repeatPayment(account)).kind).toBe('failed');
    expect(broadcasts()).toBe(0);
  },
);

test('tokens can be paid in Send at once if the payment on a web page has failed in its block', async () => {
  const account = await openAccount('ETH');
  await payUnanswered(account, (from) => payOnWebPage(from, '23000'));
  chains.mine();
  await resumeBroadcasts();
  expect((await payTokens(account)).kind).toBe('success');
});

test("another call of a contract isn't taken for the unanswered stake, although the server describes both alike", async () => {
  const account = await openAccount('TRX');
  const call = async (record = {}) => {
    const transaction = await callContract(PIN, {
      from: account.from,
      contract: ZEL_TOKEN_ADDRESS,
      method: 'approve(address,uint256)',
      parameters: [{ address: account.to }, { uint256: '5' }],
      record,
    });
    return { kind: outcomeOf(transaction), hash: transaction.hash };
  };
  await payUnanswered(account, () => call({ type: TransactionType.FREEZE, amount: 5, toAddress: account.from }));
  expect((await call()).kind).toBe('success');
});

test("a payment is broadcast only once at a time, and a rate limit of the server doesn't count as a refusal", async () => {
  const account = await openAccount('BTC');
  const { from, to } = account;
  const received = watchReceiver(account);
  const broadcasts = watchBroadcasts('BTC');
  let count = 0;
  sandbox.steer(submission('BTC'), () => ({ wait: 2_000, fault: new Reply(count++ === 0 ? 429 : 503) }));
  const paying = pay(account).then(({ kind }) => ({ kind, broadcasts: broadcasts() }));
  await vi.waitFor(() => expect(broadcasts()).toBeGreaterThan(0));
  // Fee estimates, refreshes of the history and a start of the app all refresh pending transactions. None of them may
  // broadcast the payment while it is being broadcast already.
  const estimate = { from, to, amount: '1000000', coin: COIN.BTC, jsonOptions: { satsPerBytes: 12 } };
  for (let look = 0; look < 10; look++) {
    await Promise.all([resumeBroadcasts(), walletSdk.send(estimate), settleDown(account)]);
  }
  expect(await paying).toEqual({ kind: 'unconfirmed', broadcasts: 4 });
  sandbox.release();
  await vi.waitFor(() => expect(received()).toBe(1n));
});

test.each(['BTC', 'BSC'] as const)(
  "%s: an indexer that can't reach its node doesn't count as a refusal",
  async (ticker) => {
    const account = await openAccount(ticker);
    const received = watchReceiver(account);
    sandbox.steer(submission(ticker), withoutNode);
    sandbox.steer(`${indexer(ticker)}/api/v2/tx/`, withoutNode);
    const { kind, hash } = await pay(account);
    expect(kind).toBe('unconfirmed');
    sandbox.release();
    await vi.waitFor(() => expect(recordOf(hash)?.handOver?.isTaken).toBe(true));
    await settleDown(account);
    expect(received()).toBe(1n);
  },
);

test('an unanswered payment that the network refuses later is replaced by the next one', async () => {
  const account = await openAccount('ETH');
  const received = watchReceiver(account);
  sandbox.steer(submission('ETH'), new Reply(503));
  const first = await pay(account, 0.5);
  expect(first.kind).toBe('unconfirmed');
  // The server answers again. The network refuses the payment, because its fee is too low.
  const broadcasts = watchBroadcasts('ETH');
  sandbox.release();
  await vi.waitFor(() => expect(broadcasts()).toBeGreaterThan(1));
  expect((await pay(account)).kind).toBe('failed');

  letPass(first.hash, 11);
  expect((await pay(account)).kind).toBe('success');
  await settleDown(account);
  expect(received()).toBe(1n);
  expect(recordOf(first.hash)?.status).toBe(TransactionStatus.FAILED);
  expect((await pay(account)).kind).toBe('success');
  await settleDown(account);
  expect(received()).toBe(2n);
});

test.each(['BTC', 'ETH'] as const)(
  "%s: an unanswered payment isn't broadcast again when the app is opened a week later",
  async (ticker) => {
    const account = await openAccount(ticker);
    const received = watchReceiver(account);
    sandbox.steer(submission(ticker), new Reply(503));
    const { kind, hash } = await pay(account);
    expect(kind).toBe('unconfirmed');
    letPass(hash, 7 * 24 * 60);
    sandbox.release();
    const looks = watchRequests(indexer(ticker));
    await resumeBroadcasts();
    await vi.waitFor(() => expect(looks()).toBeGreaterThan(3));
    chains.mine();
    expect(received()).toBe(0n);

    expect((await pay(account)).kind).toBe('success');
    await settleDown(account);
    expect(received()).toBe(1n);
  },
);

test("a mined payment is confirmed although the first page of the history doesn't contain it, and isn't broadcast again", async () => {
  const account = await openAccount('ETH');
  const { kind, hash } = await pay(account);
  expect(kind).toBe('success');
  const openApp = closeApp();
  chains.mine();
  for (let payment = 0; payment < 25; payment++) chains.fund('ETH', account.from, 1n);
  const { list } = await transactionStore.fetchTransactions(COIN.ETH, account.from, null, 1);
  expect(list.map(({ id }) => id)).not.toContain(hash);
  const broadcasts = watchBroadcasts('ETH');
  openApp();
  await resumeBroadcasts();
  // On a slow machine, the first response may arrive after the timeout, because the test's time is accelerated. Then a
  // later refresh confirms the payment.
  await expect.poll(() => recordOf(hash)).toMatchObject({ status: TransactionStatus.SUCCEED, confirmations: 1 });
  expect(broadcasts()).toBe(0);
});

test.each([
  ['pending', () => {}],
  ['mined', () => chains.mine()],
])("a %s payment stays in the history if a page lacks it, so that the user doesn't pay again", async (_, happen) => {
  const account = await openAccount('ETH');
  const { from } = account;
  const { hash } = await pay(account);
  happen();
  await resumeBroadcasts();
  const isInBlock = recordOf(hash)?.status === TransactionStatus.SUCCEED;
  expect(isInBlock).toBe(chains.isMined('ETH', hash ?? ''));
  // The phone's clock may be wrong. By its time, the payment belongs on the page.
  transactionStore.save({ hash, timestamp: sandbox.clock.now() });
  // Adds a newer transaction, and simulates a page that leaves out the payment although it contains transactions from
  // before and after it.
  chains.fund('ETH', from, 1n);
  const answer = await (await fetch(`${sandbox.url}/wallet/transactions/ETH/${from}?size=20`)).json();
  const transactions = answer.transactions.filter((record: { hash: string }) => record.hash !== hash);
  expect(transactions).toHaveLength(answer.transactions.length - 1);
  sandbox.steer('/wallet/transactions', new Reply(200, { ...answer, transactions, totalPages: 9 }));
  await transactionStore.fetchTransactions(COIN.ETH, from, null, 1);
  expect(recordOf(hash)).toMatchObject({ handOver: { isTaken: true } });
});

/** Starts a swap of 5 BTC. The deposit is signed and stored, but the exchange doesn't have it yet. */
async function startSwap({ from, to }: Account) {
  const request = { from, to, amount: String(5n * unitOf('BTC')), coin: COIN.BTC, jsonOptions: { satsPerBytes: 12 } };
  const deposit = await walletSdk.signTransaction(PIN, await walletSdk.send(request));
  const token = { id: '2', name: 'BTC', abbr: 'BTC', amount: '5', precision: 8, value: '50' };
  const describe = (hash: string, broadcastId = '') =>
    pendingTransfer(
      hash,
      COIN.BTC,
      { from, to, token, swap: { isSwap: true, base: 'BTC', quote: 'TRX', broadcastId } },
      {},
    );
  const hash = walletSdk.transactionID(COIN.BTC, deposit);
  const { rename } = await entrust(deposit, describe(hash));
  return {
    hash,
    /** Simulates that the exchange accepts the swap and gives it an id. */
    take: (id: string) => rename(describe(id, id)),
    /** Broadcasts the deposit, as the exchange does. */
    submit: () => chains.submit('BTC', deposit.rawTX, deposit.signature as string),
  };
}

test("a swap that the exchange never got blocks other payments for an hour at most, and can't be paid after that", async () => {
  const account = await openAccount('BTC');
  const received = watchReceiver(account);
  const { hash, submit } = await startSwap(account);
  expect((await pay(account)).kind).toBe('failed');

  // Simulates that the swap started 61 minutes ago and that no server has reported it since.
  letPass(hash, 61);
  await settleDown(account);
  expect(recordOf(hash)?.status).toBe(TransactionStatus.FAILED);
  expect((await pay(account)).kind).toBe('success');
  expect(submit).toThrow();
  await settleDown(account);
  expect(received()).toBe(1n);
});

test("a swap that is shown as failed after an hour isn't paid twice if the exchange broadcasts the deposit later", async () => {
  const account = await openAccount('BTC');
  const received = watchReceiver(account);
  const swap = await startSwap(account);
  swap.take('swap-1');
  letPass('swap-1', 61);
  await settleDown(account);
  expect(recordOf('swap-1')?.status).toBe(TransactionStatus.FAILED);

  swap.submit();
  await expect(startSwap(account)).rejects.toThrow();
  await settleDown(account);
  expect(received()).toBe(5n);
});

test('a transaction that was sent without a description for the history is stored, too, and the next payment can spend its change', async () => {
  const account = await openAccount('BTC');
  const received = watchReceiver(account);
  const { from, to } = account;
  const request = { from, to, amount: String(unitOf('BTC')), coin: COIN.BTC, jsonOptions: { satsPerBytes: 12 } };
  const answer = await walletSdk.signAndBroadcast(await walletSdk.send(request), { pin: PIN });
  expect(answer).toMatchObject({ outcome: 'taken' });
  expect(recordOf((answer as { txID: string }).txID)).toMatchObject({ fromAddress: from, handOver: { isTaken: true } });
  expect((await pay(account)).kind).toBe('success');
  await settleDown(account);
  expect(received()).toBe(2n);
});
