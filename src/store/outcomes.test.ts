/** What the wallet tells of payments, compared with the ledgers, while answers are lost, late, twice or wrong. */
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type Ticker } from '@wallet-sdk/coins';
import { openWallet } from '@wallet-sdk/testWallet';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { quicken } from '@/services/testing';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { transactionStore } = await import('./transactionStore');
const { walletSdk } = await import('@/wallet/sdk');
const { TransactionStatus } = await import('@/services/chains/types');
const { keepRecord, resumeHandOvers } = await import('@/services/chains/handOver');
const { pendingTransfer } = await import('@/services/chains/pending');

const PIN = '482913';
const TICKERS = Object.keys(COIN) as Ticker[];
const { chains } = sandbox;

const PRECISION: Partial<Record<Ticker, number>> = { ETH: 18, BSC: 18, XRP: 6, TRX: 6 };
const unitOf = (ticker: Ticker) => 10n ** BigInt(PRECISION[ticker] ?? 8);
/** Base units for a byte, or gwei. */
const FEES: Partial<Record<Ticker, number>> = { DGB: 300, DOGE: 2000, ETH: 5, BSC: 5 };

/** Where signed transactions go, and where everything else is read. */
const submission = (ticker: Ticker) =>
  ({
    BNB: 'POST /node/bnb/api/v1/broadcast',
    XRP: 'POST /node/xrp#submit',
    TRX: 'POST /node/tron/wallet/broadcasthex',
  })[ticker as string] ?? `POST /node/${ticker.toLowerCase()}/api/v2/sendtx`;
const indexer = (ticker: Ticker) =>
  ({ XRP: 'POST /node/xrp', TRX: 'POST /node/tron/wallet/get' })[ticker as string] ??
  `GET /node/${ticker.toLowerCase()}`;

let accounts: { ticker: Ticker; from: string; to: string }[];
let slowDown = () => {};

beforeAll(async () => {
  await walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
  const add = async (ticker: Ticker, vaultNumber: number) =>
    (await walletSdk.addAccount(PIN, COIN[ticker], 0, { vaultNumber })).address;
  accounts = [];
  for (const ticker of TICKERS) accounts.push({ ticker, from: await add(ticker, 0), to: await add(ticker, 1) });
  for (const { to, ticker } of accounts) if (ticker === 'XRP') chains.fund('XRP', to, 20_000_000n);
  slowDown = quicken();
});
afterEach(() => sandbox.release());
afterAll(async () => {
  slowDown();
  await sandbox.close();
});

function pay({ ticker, from, to }: (typeof accounts)[number]): Promise<{ kind: string; hash?: string }> {
  const fee = FEES[ticker] ?? 12;
  const token = { id: String(COIN[ticker]), name: ticker, abbr: ticker, precision: PRECISION[ticker] ?? 8 };
  const contract = {
    ...{ from: { address: from }, to: { address: to }, tokens: [{ ...token, amount: '1', value: '100' }] },
    ...{ estimatedFee: '0', txPriority: FEES_PRIORITY.STANDARD, isSwap: false },
    feeLevels: { low: fee, standard: fee, high: fee, renderPrecision: 0 },
  };
  const job = transactionStore.service.create(contract, PIN, COIN[ticker]);
  return new Promise((resolve) => {
    const hearing = transactionStore.service.notification('transaction', (kind, { transaction }, jobId) => {
      if (jobId !== job) return;
      hearing?.remove();
      resolve({ kind, hash: transaction?.hash });
    });
  });
}

test.each<[string, (ticker: Ticker) => string, Fault, times: number | undefined, told: string[]]>([
  ['nothing goes wrong', submission, 'twice', 0, ['success', 'success']],
  ['one answer is lost', submission, 'cut', 1, ['success', 'success']],
  ['no answer ever comes', submission, 'cut', undefined, ['success', 'success']],
  ['requests come twice', submission, 'twice', undefined, ['success', 'success']],
  ['one request is lost', submission, 'hang', 1, ['success', 'success']],
  ['every request is lost', submission, 'hang', undefined, ['unconfirmed', 'failed']],
  ['the server is down', submission, new Reply(503), undefined, ['unconfirmed', 'failed']],
  ['one transfer is refused', submission, new Reply(400, { error: 'no' }), 1, ['failed', 'success']],
  ['what is taken is answered with a page', submission, { after: new Reply(200, '<p>') }, undefined, ['success', 'success']], // biome-ignore format: a row each
  ['what is taken is called refused', submission, { after: new Reply(400, { error: 'no' }) }, undefined, ['success', 'success']], // biome-ignore format: a row each
  ['the indexer is behind', indexer, 'stale', undefined, ['success', 'success']],
])('two equal payments while %s', { timeout: 120_000 }, async (_, route, fault, times, told) => {
  for (const { ticker, from } of accounts) chains.fund(ticker, from, 50n * unitOf(ticker));
  chains.mine();
  const received = () => accounts.map(({ ticker, to }) => chains.balance(ticker, to));
  const before = received();
  for (const { ticker } of accounts) if (times !== 0) sandbox.steer(route(ticker), fault, times);

  // Some servers know a payment only when it is in a block. A few come, as fast as the wallet's pauses pass here.
  let blocks = 0;
  const miner = setInterval(() => blocks++ < 20 && chains.mine(1), 100);
  const outcomes = await Promise.all(accounts.map((account) => Promise.all([pay(account), pay(account)])));
  clearInterval(miner);
  const kinds = outcomes.map((two) => two.map(({ kind }) => kind));
  expect(Object.fromEntries(kinds.map((two, place) => [TICKERS[place], two]))).toEqual(
    Object.fromEntries(TICKERS.map((ticker) => [ticker, told])),
  );

  // Whatever was left open is found out once everybody answers again.
  sandbox.release();
  await vi.waitUntil(() => {
    chains.mine(1);
    const { records } = transactionStore.findBy('status == $0', TransactionStatus.UNCONFIRMED);
    return records.every(({ handOver }) => handOver?.isTaken !== false);
  });
  const paid = kinds.map((two) => BigInt(two.filter((kind) => kind !== 'failed').length));
  expect(received().map((balance, place) => (balance - (before[place] ?? 0n)) / unitOf(TICKERS[place] as Ticker))).toEqual(paid); // biome-ignore format: a row each
  const hashes = outcomes.flat().flatMap(({ hash }) => hash ?? []);
  expect(new Set(hashes).size).toBe(hashes.length);
  chains.mine();
});

const recordOf = (hash = '') => transactionStore.getTransaction(hash);

test.each<[Ticker, string, (account: (typeof accounts)[number]) => Promise<void> | void]>([
  ['TRX', 'its time is over', () => sandbox.clock.advance(6 * 60_000)],
  ['XRP', 'its last ledger is past', () => chains.mine(80)],
  ['ETH', 'another has used its number', payFromOtherDevice],
  ['BTC', 'another has spent its coins', payFromOtherDevice],
  ['BNB', 'another has used its number', payFromOtherDevice],
])('%s: a payment that nobody answered for has failed when %s, and not before', async (ticker, _, end) => {
  const account = accounts.find((one) => one.ticker === ticker) as (typeof accounts)[number];
  chains.fund(ticker, account.from, 50n * unitOf(ticker));
  chains.mine();
  sandbox.steer(submission(ticker), new Reply(503));
  const { kind, hash } = await pay(account);
  expect(kind).toBe('unconfirmed');
  // As if some minutes had passed.
  transactionStore.save({ hash, timestamp: Date.now() - 5 * 60_000 });
  const asked = sandbox.requests(submission(ticker)).length;
  await vi.waitUntil(() => sandbox.requests(submission(ticker)).length > asked);
  expect(recordOf(hash)?.status).toBe(TransactionStatus.UNCONFIRMED);

  await end(account);
  await vi.waitUntil(() => recordOf(hash)?.status === TransactionStatus.FAILED);
  expect(chains.record(ticker, hash ?? '')).toBeUndefined();
});

test.each<[Ticker, lookUps: string[]]>([
  ['TRX', ['POST /node/tron/wallet/gettransaction']],
  ['BTC', ['GET /node/btc/api/v2/tx/']],
  ['ETH', ['GET /node/eth/api/v2/tx/']],
  ['XRP', ['POST /node/xrp#tx', 'POST /node/xrp#account_info']],
  ['BNB', ['GET /node/bnb/api/v1/tx/', 'GET /node/bnb/api/v1/account/']],
])(
  '%s: a refused payment has failed once somebody tells that it is nowhere, is never handed over again, and holds up none',
  async (ticker, lookUps) => {
    const account = accounts.find((one) => one.ticker === ticker) as (typeof accounts)[number];
    chains.fund(ticker, account.from, 50n * unitOf(ticker));
    chains.mine();
    const before = chains.balance(ticker, account.to);
    // The sandbox forgets the oldest requests: their number alone tells nothing.
    const earlier = new Set(sandbox.requests(submission(ticker)));
    // The connection breaks with the refusal.
    const refusal = {
      toJSON() {
        for (const route of lookUps) sandbox.steer(route, 'cut');
        return { error: 'no' };
      },
    };
    sandbox.steer(submission(ticker), new Reply(400, refusal), 1);
    const { kind, hash } = await pay(account);
    expect([kind, recordOf(hash)?.status]).toEqual(['unconfirmed', TransactionStatus.UNCONFIRMED]);

    sandbox.release();
    await vi.waitUntil(() => recordOf(hash)?.status === TransactionStatus.FAILED);
    expect(sandbox.requests(submission(ticker)).filter((request) => !earlier.has(request))).toHaveLength(1);
    expect(chains.balance(ticker, account.to)).toBe(before);
    expect((await pay(account)).kind).toBe('success');
    chains.mine();
    expect(chains.balance(ticker, account.to) - before).toBe(unitOf(ticker));
  },
);

/** With the same words, and everything that is there. */
async function payFromOtherDevice({ ticker, from, to }: (typeof accounts)[number]) {
  const coin = COIN[ticker];
  const other = openWallet({ url: sandbox.url });
  await other.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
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

test.each(['TRX', 'ETH', 'BTC'] as const)('%s: a payment is made when the app died before it was', async (ticker) => {
  const { from, to } = accounts.find((one) => one.ticker === ticker) as (typeof accounts)[number];
  const coin = COIN[ticker];
  chains.fund(ticker, from, 50n * unitOf(ticker));
  chains.mine();
  const before = chains.balance(ticker, to);
  const jsonOptions = { satsPerBytes: 20, gasPrice: '9000000000', gasLimit: '21000' };
  const built = await walletSdk.send({
    from,
    to,
    amount: String(unitOf(ticker)),
    coin,
    jsonOptions: ticker === 'TRX' ? undefined : jsonOptions,
  });
  const signed = await walletSdk.signTransaction(PIN, built);
  const hash = walletSdk.transactionID(coin, signed);
  const token = { id: String(coin), name: ticker, abbr: ticker, amount: '1', precision: 8, value: '50' };
  await keepRecord(pendingTransfer(hash, coin, { from, to, token }, {}), signed);

  resumeHandOvers();
  await vi.waitUntil(() => recordOf(hash)?.handOver?.isTaken);
  chains.mine();
  await transactionStore.fetchTransactions(coin, from, null, 1);
  expect(recordOf(hash)).toMatchObject({ status: TransactionStatus.SUCCEED, handOver: null });
  expect(chains.balance(ticker, to) - before).toBe(unitOf(ticker));
});
