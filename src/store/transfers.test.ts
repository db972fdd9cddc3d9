/*
 * Drives the transaction store and the transactions slice against simulated chains and a simulated
 * history server, and checks the outcomes of transfers, the stored records and the rows of the
 * list. A test either sends a transfer with `create` or saves invented records, then determines
 * with `sandbox.steer` what the server lists, and finally compares the records or the rows. The
 * Redux store and the transaction store are shared by the whole run, while the wallet and the
 * outcomes heard are new for each test. That's why tests of the list begin by selecting an asset.
 * The later tests are about paging while payments arrive, vanish or are mined.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type CoinId, type Ticker } from '@wallet-sdk/coins';
import { Interface, Wallet } from 'ethers';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { SendContract } from './transactionStore';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * The static import of `./transactionStore` above is for a type and is erased, so the module first
 * runs here. It opens its database while it loads, which must not happen before the sandbox has
 * started.
 */
const { transactionStore } = await import('./transactionStore');
const { createNewWallet } = await import('@/wallet/testing');
const { store } = await import('./store');
const { setSelectedAsset } = await import('./slices/assetControl');
const {
  historyState,
  loadMoreTx,
  loadTransactionsRealm,
  renameRows,
  syncTransactions,
  updatePendingRows,
  updateUIList,
} = await import('./slices/transactions');
const { callEthereum } = await import('@/services/chains/contractCall');
const { FEES_PRIORITY } = await import('@/config/constants');
const { TransactionStatus, TransactionType } = await import('@/services/chains/types');
const { saveContact } = await import('@/wallet/saveContact');

const PIN = '482913';
const RECEIVER = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const USDT_ETHEREUM = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
/** The wallet's address for each coin. */
let own: Record<Ticker, string>;

interface Outcome {
  kind: string;
  /**
   * Undefined for a failed transfer, because its notification holds at most a reason and no
   * transaction.
   */
  amount: number | null | undefined;
  jobId: string;
}
/** The outcomes that screens have heard of during the current test. */
let heard: Outcome[] = [];
/**
 * Both are arrow functions stored in fields of the class, so they keep their `this` when they are
 * taken out of the object like here.
 */
const { create, notification } = transactionStore.service;

/**
 * A transfer of TRX from the current wallet. It reads `own` when it is called, so it can't be used
 * before `beforeEach` has created a wallet.
 */
const trx = (amount: string): SendContract => ({
  to: { address: RECEIVER },
  from: { address: own.TRX },
  tokens: [{ id: '1', name: 'Tron', abbr: 'TRX', amount, precision: 6, value: '900' }],
  estimatedFee: '0',
  txPriority: FEES_PRIORITY.STANDARD,
  isSwap: false,
});

beforeAll(() => {
  sandbox.chains.fund('TRX', RECEIVER, 1_000_000n);
  // This listener is registered first on purpose. The store calls listeners in the order of
  // registration and catches the error of each one separately. If it didn't, the listener below
  // would hear of nothing, and each test that waits for an outcome would time out.
  notification('transaction', () => {
    throw new Error('A screen that breaks must not keep the others from hearing');
  });
  notification('transaction', (kind, { transaction }, jobId) =>
    heard.push({ kind, amount: transaction?.amount, jobId }),
  );
});
beforeEach(async () => {
  // The listener pushes to whatever array `heard` refers to at that moment. Without a new array,
  // outcomes of earlier tests would spoil the count in `hear`.
  heard = [];
  own = await createNewWallet(PIN);
  // TRX has 6 decimals, so this is 900 TRX: enough for the transfers of 12.5 below, but not for
  // the one of 5000.
  sandbox.chains.fund('TRX', own.TRX, 900_000_000n);
});

/** Waits for the outcome of each of these transfers. */
const hear = (...outcomes: Partial<Outcome>[]) =>
  vi.waitFor(() => {
    // `waitFor` repeats both checks until they pass or time runs out. The length shows that there
    // is no outcome too many, and `arrayContaining` ignores the order, because simultaneous
    // transfers can finish in either order.
    expect(heard).toHaveLength(outcomes.length);
    expect(heard).toEqual(expect.arrayContaining(outcomes.map((outcome) => expect.objectContaining(outcome))));
  });

test('each of two simultaneous transfers gets its own result, and only the sent one is stored', async () => {
  const sent = create(trx('12.5'), PIN, 1);
  // More than the 900 TRX in the account, so this transfer fails while the other one is still
  // running. The outcomes can be told apart by the ids alone.
  const refused = create(trx('5000'), PIN, 1);
  await hear({ kind: 'success', amount: 12.5, jobId: sent }, { kind: 'failed', amount: undefined, jobId: refused });
  const { result } = transactionStore.getAssetTransactions(own.TRX, '1', 1, 20);
  // `toMatchObject` also compares the length of an array, so a record of the refused transfer
  // would make this fail. Nothing has been mined yet, hence the status.
  expect(result).toMatchObject([{ amount: 12.5, toAddress: RECEIVER, status: TransactionStatus.UNCONFIRMED }]);
});

test('a wrong PIN sends nothing', async () => {
  const jobId = create(trx('1'), '000000', 1);
  await hear({ kind: 'failed', amount: undefined, jobId });
});

test("a transfer that can't be stored isn't sent, because its result would be unknown later", async () => {
  const before = sandbox.chains.balance('TRX', RECEIVER);
  const write = vi.spyOn(transactionStore.db, 'write').mockImplementation(() => {
    throw new Error('The disk is full');
  });
  // Restores `write` even if an expectation below fails. Otherwise the later tests couldn't store
  // their records.
  onTestFinished(() => write.mockRestore());
  const jobId = create(trx('3'), PIN, 1);
  await hear({ kind: 'failed', amount: undefined, jobId });
  // The outcome alone would also be "failed" if the payment had been broadcast before the error.
  // The unchanged balance shows that the record has to be written first.
  expect(sandbox.chains.balance('TRX', RECEIVER)).toBe(before);
});

/**
 * A pending transfer of 1 ETH from the current wallet, used both as a stored record and as a row
 * of a server's answer. `changes` comes last and replaces whole properties: `{ eth: null }`
 * removes the nonce together with the gas values.
 */
const transfer = (hash: string, nonce: number | null, changes = {}) => ({
  hash,
  assetId: '3',
  assetName: 'ETH',
  type: TransactionType.TRANSFER,
  block: null,
  amount: 1,
  status: TransactionStatus.UNCONFIRMED,
  toAddress: '0x01',
  fromAddress: own.ETH,
  timestamp: Date.now(),
  confirmations: 0,
  smartContract: null,
  family: 3 as const,
  swap: null,
  eth: { nonce, gasLimit: 21_000, gasUsed: 0, gasPrice: 1, fee: 0 },
  ...changes,
});

/**
 * Looks at the records of all addresses and chains. The hashes are sorted so that the order in
 * which they were stored doesn't matter.
 */
const failed = () =>
  transactionStore
    .findBy('status == $0', TransactionStatus.FAILED)
    .records.map(({ hash }) => hash)
    .sort();

test('a pending transfer fails when another one with the same nonce, chain and sender is mined', async () => {
  // Each of the other four differs from "replaced" in one respect that must protect it: nonce 6,
  // no nonce, another chain, or already mined in block 9.
  transactionStore.save([
    transfer('replaced', 0),
    transfer('other nonce', 6),
    transfer('no nonce', null),
    transfer('other chain', 0, { family: 26, eth: null, bsc: transfer('', 0).eth }),
    transfer('done', 0, { status: TransactionStatus.SUCCEED, block: 9 }),
  ]);
  sandbox.chains.fund('ETH', own.ETH, 10n ** 18n);
  // The nonce is set by hand to 0, the one that "replaced" already uses. A nonce chosen by the
  // wallet might be another one, and then nothing would be replaced.
  const customFee = { gasPrice: { value: 20 }, gasLimit: { value: 21_000 }, nonce: { value: 0 } };
  const token = { id: '3', name: 'Ethereum', abbr: 'ETH', amount: '0.5', precision: 18, value: '1' };
  const parties = { from: { address: own.ETH }, to: { address: `0x${'ab'.repeat(20)}` } };
  create({ ...trx('1'), ...parties, tokens: [token], txPriority: FEES_PRIORITY.CUSTOM, customFee }, PIN, 3);
  await hear({ kind: 'success' });
  // Both transfers have the same nonce, so only one of them can be mined. Neither has failed until then.
  expect(failed()).toEqual([]);
  // Mining alone doesn't change the stored records. The wallet learns of the mined transfer when
  // it fetches page 1, which is compared with what is stored.
  sandbox.chains.mine();
  await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  expect(failed()).toEqual(['replaced']);

  // Makes the record pending again, whatever the first fetch made of it. This time its nonce is
  // used by a transaction that the wallet didn't send itself and knows from the server's answer
  // alone.
  transactionStore.save(transfer('other nonce', 6));
  const mined = { ...transfer('mined elsewhere', 6), block: 12, status: TransactionStatus.SUCCEED, confirmations: 1 };
  sandbox.steer('/wallet/transactions', new Reply(200, { transactions: [mined], currentPage: 1, totalPages: 1 }));
  await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  expect(failed()).toEqual(['other nonce', 'replaced']);
});

test('a pending incoming payment disappears when its sender has replaced it', async () => {
  // An incoming payment without `eth`, so there is no nonce by which a replacement could be
  // recognized.
  const sent = { fromAddress: '0x01', toAddress: own.ETH, eth: null };
  const waiting = transfer('replaced by its sender', null, sent);
  const tell = (...transactions: object[]) =>
    sandbox.steer('/wallet/transactions', new Reply(200, { transactions, currentPage: 0, totalPages: 1 }));
  const shown = () => store.getState().transactions.transactions.map(({ id }) => id);
  await store.dispatch(setSelectedAsset('3', own.ETH));
  tell(waiting);
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(shown()).toContain('replaced by its sender');

  // This answer no longer lists the waiting payment, and that is the sole sign that it was
  // replaced.
  tell(transfer('the real one', null, { ...sent, block: 14, confirmations: 1, status: TransactionStatus.SUCCEED }));
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(shown()).toContain('the real one');
  expect(shown()).not.toContain('replaced by its sender');
});

test('a mined swap replaces its pending record, and a swap without a deposit fails after an hour', async () => {
  // Until the deposit is known, the hash of a pending swap is its `broadcastId`. `pending`
  // therefore passes its hash on to this function.
  const swap = (broadcastId: string, status: 1 | 2 = 2) => ({
    base: 'ETH',
    quote: 'TRX',
    broadcastId,
    status,
    startedTime: Date.now(),
    finishedTime: null,
  });
  // `age` is in minutes.
  const pending = (hash: string, age: number, confirmations = 0) =>
    transfer(hash, null, {
      type: TransactionType.SWAP,
      swap: swap(hash),
      confirmations,
      timestamp: Date.now() - age * 60_000,
    });
  // As old as "swap 3", but with one confirmation. That must keep it from failing after the hour.
  const withDeposit = pending('swap 4', 61, 1);
  transactionStore.save([pending('swap 1', 1), pending('swap 2', 59), pending('swap 3', 61), withDeposit]);
  // The deposit has a hash of its own and refers to the pending record by the `broadcastId` "swap
  // 1".
  const arrived = { ...pending('0xdeposit', 1), swap: swap('swap 1', 1), block: 13, confirmations: 1 };
  sandbox.steer('/wallet/transactions', new Reply(200, { transactions: [arrived], currentPage: 1, totalPages: 1 }));
  await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  const { records } = transactionStore.findBy('type == $0', TransactionType.SWAP);
  // "swap 1" is missing, because the deposit has taken its place. After 59 minutes "swap 2" still
  // waits, after 61 minutes "swap 3" has failed and has block -1, and "swap 4" is saved by its
  // confirmation.
  expect(Object.fromEntries(records.map(({ hash, status, block }) => [hash, { status, block }]))).toEqual({
    '0xdeposit': { status: TransactionStatus.UNCONFIRMED, block: 13 },
    'swap 2': { status: TransactionStatus.UNCONFIRMED, block: null },
    'swap 3': { status: TransactionStatus.FAILED, block: -1 },
    'swap 4': { status: TransactionStatus.UNCONFIRMED, block: null },
  });
});

test("a record that can't be stored hides no other, and doesn't delete the pending swap that it belongs to", async () => {
  const running = { base: 'ETH', quote: 'TRX', status: 2, startedTime: Date.now(), finishedTime: null } as const;
  const pendingSwap = {
    type: TransactionType.SWAP,
    swap: { ...running, broadcastId: 'swap 5' },
    timestamp: Date.now(),
  };
  transactionStore.save([transfer('swap 5', null, pendingSwap)]);
  // Without `startedTime` the swap can't be stored. It still carries the `broadcastId` "swap 5",
  // so it would replace the pending record if that were deleted before the new one is known to be
  // valid.
  const { startedTime: _, ...broken } = pendingSwap.swap;
  const transactions = [
    { ...transfer('0xbroken', null), swap: broken, block: 14 },
    { ...transfer('0xwhole', null), block: 14 },
  ];
  sandbox.steer('/wallet/transactions', new Reply(200, { transactions, currentPage: 1, totalPages: 1 }));
  const { list } = await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  expect(list.map(({ id }) => id)).toEqual(['0xwhole']);
  expect(transactionStore.getTransaction('0xwhole')).not.toBeNull();
  expect(transactionStore.getTransaction('0xbroken')).toBeNull();
  expect(transactionStore.getTransaction('swap 5')).not.toBeNull();
});

test("a mined payment doesn't become pending again because a server is behind", async () => {
  const waiting = transfer('0xahead', null);
  const mined = { block: 99, status: TransactionStatus.SUCCEED, confirmations: 1 };
  // The first answer lists the payment as mined in block 99. The second one comes from a server
  // that has got no further than block 98 and still lists the payment as pending. The stored
  // record must keep all three values of `mined`.
  for (const transactions of [
    [{ ...waiting, ...mined }],
    [waiting, { ...transfer('0xbefore', null), ...mined, block: 98 }],
  ]) {
    sandbox.steer('/wallet/transactions', new Reply(200, { transactions, currentPage: 1, totalPages: 1 }));
    await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  }
  expect(transactionStore.getTransaction('0xahead')).toMatchObject(mined);
});

test('a pending vote keeps its votes, although the server lists none before the vote is mined', async () => {
  const voteList = [{ voteAddress: RECEIVER, amount: 7 }];
  const costs = { freeze: null, bandwidth: 0, energyUsed: 0, trxBurned: 0 };
  const vote = { family: COIN.TRX, assetId: '1', type: TransactionType.VOTE, fromAddress: own.TRX, eth: null };
  const pending = transfer('vote', null, vote);
  const handOver = { address: own.TRX, rawTX: '00', signature: '00', isTaken: true };
  // The stored record has the votes, while the server's version below has the same `trx` without
  // `voteList`. Replacing `trx` as a whole would lose them.
  transactionStore.save({ ...pending, trx: { ...costs, voteList }, handOver });
  sandbox.steer(
    '/wallet/transactions',
    new Reply(200, { transactions: [{ ...pending, trx: costs }], currentPage: 1, totalPages: 1 }),
  );
  await transactionStore.fetchTransactions(COIN.TRX, own.TRX, null, 1);
  expect(transactionStore.getTransaction('vote')?.trx?.voteList).toEqual(voteList);
});

test('fake transfers of 0 tokens are hidden, but those sent from this wallet and calls of contracts are shown', async () => {
  const token = new Interface([
    'function transferFrom(address, address, uint256)',
    'function transfer(address, uint256)',
    'function approve(address, uint256)',
  ]);
  const thief = new Wallet(`0x${'07'.repeat(32)}`);
  const likeness = '0x7f3a0000000000000000000000000000000bd94c';
  for (const address of [thief.address, own.ETH]) sandbox.chains.fund('ETH', address, 10n ** 18n);
  // Anyone can call `transferFrom` for someone else's address if the amount is 0, because that
  // needs no allowance. The history then shows a transfer from this wallet that its owner never
  // signed. The nonces must follow each other without a gap, so the calls below pass 0 to 3.
  const fake = async (nonce: number) => {
    const data = token.encodeFunctionData('transferFrom', [own.ETH, likeness, 0]);
    const gas = { type: 0, gasPrice: 30_000_000_000n, gasLimit: 90_000 };
    const body = await thief.signTransaction({ chainId: 1, nonce, to: USDT_ETHEREUM, data, ...gas });
    const response = await fetch(`${sandbox.url}/node/eth/api/v2/sendtx/`, { method: 'POST', body });
    return (await response.json()).result as string;
  };
  // Sends a call of the token contract from this wallet and mines it at once, so that the calls
  // are in different blocks and have a fixed order.
  const call = async (data: string) => {
    const gas = { gasPrice: '30000000000', gasLimit: '90000' };
    const { hash } = await callEthereum(PIN, { from: own.ETH, to: USDT_ETHEREUM, wei: 0n, data, ...gas });
    sandbox.chains.mine();
    return hash;
  };
  const fakes = [await fake(0)];
  const ownTransfer = await call(token.encodeFunctionData('transfer', [likeness, 0]));
  const approval = await call(token.encodeFunctionData('approve', [likeness, 5]));

  const listed = async (pageSize: number, page = 1) => {
    const { list } = await transactionStore.fetchTransactions(3, own.ETH, null, page, pageSize);
    return list.map(({ id }) => id);
  };
  expect(await listed(20)).toEqual(expect.arrayContaining([ownTransfer, approval]));
  // Adds three more fake transfers, so that the first page contains nothing else if it has two rows.
  for (let nonce = 1; nonce < 4; nonce++) fakes.push(await fake(nonce));
  sandbox.chains.mine();
  // From new to old, the history is now three fakes, the approval, the own transfer and the first
  // fake. Page 1 holds two fakes, so page 2 is fetched as well, and it holds the third fake and
  // the approval.
  expect(await listed(2)).toEqual([approval]);
  expect(await listed(20)).toContain(ownTransfer);
  expect((await listed(20)).filter((hash) => fakes.includes(hash))).toEqual([]);
  // Earlier versions of the app stored fake transfers. These must be hidden, too.
  transactionStore.save([{ ...transfer(fakes[0] as string, null), type: TransactionType.TRANSFER_ASSSET, amount: 0 }]);
  // Fakes are removed when records are read, after the limit was applied, so the result can be
  // shorter than the limit.
  const { result } = transactionStore.getAssetTransactions(own.ETH, null, 3, 50);
  expect(result.map(({ hash }) => hash)).toEqual(expect.arrayContaining([ownTransfer, approval]));
  expect(result.map(({ hash }) => hash)).not.toContain(fakes[0]);
});

test('the list shows stored transactions at once, then those of the chain, with a new transfer at the top', async () => {
  create(trx('12.5'), PIN, 1);
  await hear({ kind: 'success' });
  await store.dispatch(setSelectedAsset('1', own.TRX));
  store.dispatch(loadTransactionsRealm(1, own.TRX));
  const rows = () => store.getState().transactions.transactions;
  // The 900 TRX that the account received are on the chain but not among the stored records, so
  // they don't appear before the synchronization.
  expect(rows().map(({ amount }) => amount)).toEqual([12.5]);
  sandbox.chains.mine();
  await store.dispatch(syncTransactions(1, own.TRX));
  expect(rows()).toContainEqual(expect.objectContaining({ amount: 12.5, confirmed: true }));

  const transaction = { ...transfer('fresh', null), family: 1 as const, assetId: '1', fromAddress: own.TRX };
  store.dispatch(updateUIList({ family: 1, transaction }, own.TRX));
  // The list shows TRX at this moment, so a transfer of ETH must not get into it.
  store.dispatch(updateUIList({ family: 3, transaction: transfer('elsewhere', 1) }, own.ETH));
  expect(rows()[0]?.id).toBe('fresh');
  expect(rows().map(({ id }) => id)).not.toContain('elsewhere');
});

test('the user can load more of the history after a transfer, and after a failure', async () => {
  // With the first 900 TRX these are 26 payments, more than the 20 rows of a page, so there is a
  // second page to load.
  for (let payment = 0; payment < 25; payment++) sandbox.chains.fund('TRX', own.TRX, 1_000_000n);
  await store.dispatch(setSelectedAsset('1', own.TRX));
  store.dispatch(loadTransactionsRealm(1, own.TRX));
  await store.dispatch(syncTransactions(1, own.TRX));
  const count = () => store.getState().transactions.transactions.length;
  const transaction = { ...transfer('another', null), family: 1 as const, assetId: '1', fromAddress: own.TRX };
  store.dispatch(updateUIList({ family: 1, transaction }, own.TRX));
  const before = count();

  sandbox.steer('/wallet/transactions', new Reply(503));
  expect(await store.dispatch(loadMoreTx(1, own.TRX))).toBe(false);
  expect(count()).toBe(before);
  // A failure must not look like the end of the history, or the user couldn't try again.
  expect(store.getState().transactions.loadMore).toBe(true);
  sandbox.release();
  expect(await store.dispatch(loadMoreTx(1, own.TRX))).toBe(true);
  expect(count()).toBeGreaterThan(before);
});

test('an empty list only counts as an empty history if it was read successfully', async () => {
  const state = () => historyState(store.getState());
  await store.dispatch(setSelectedAsset('3', own.ETH));
  // The store still holds the state of the tests before. Selecting an asset has to reset it, even
  // though nothing has been requested yet.
  expect(state()).toBe('loading');
  sandbox.steer('/wallet/transactions', new Reply(503));
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(state()).toBe('failed');
  sandbox.release();
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(state()).toBe('read');
  await store.dispatch(setSelectedAsset('1', own.TRX));
  expect(state()).toBe('loading');
});

test('a page of the history is ignored if another asset was selected since, even if the address is the same', async () => {
  await store.dispatch(setSelectedAsset('1', own.TRX));
  // Not awaited, so the answer arrives when ETH is already selected.
  const late = store.dispatch(syncTransactions(1, own.TRX));
  await store.dispatch(setSelectedAsset('3', own.ETH));
  store.dispatch(loadTransactionsRealm(3, own.ETH));
  const shown = store.getState().transactions.transactions;
  await late;
  // The late page changes no row, but it must not leave the list in its loading state either.
  expect(store.getState().transactions).toMatchObject({ transactions: shown, loadingTransactions: false });
});

test('a row shows the new name of its sender at once', async () => {
  const address = own.BTC;
  sandbox.chains.fund('BTC', address, 5000n);
  sandbox.chains.mine();
  await store.dispatch(setSelectedAsset('2', address));
  await store.dispatch(syncTransactions(2, address));
  const [row] = store.getState().transactions.transactions;
  // The contact gets the address of the row's sender. No history is fetched after this, so
  // `renameRows` has to find the new name itself, and it shows the alias, not the name.
  await saveContact({ name: 'Ana', address: row?.addresses[0] ?? '', alias: '@ana', family: 2 });
  store.dispatch(renameRows());
  expect(store.getState().transactions.transactions[0]?.from).toEqual(['@ana']);
});

test('the first page replaces the transactions that it covers, but keeps older ones that were mined late', async () => {
  const mined = { block: 2006, status: TransactionStatus.SUCCEED, confirmations: 1 };
  // The page below reaches from 2,007,000 back to 2,005,000. "taken back" lies within this span
  // but isn't listed, so it is deleted. "taken late" is older than the span and stays, although
  // its block 2006 is between the two listed blocks.
  transactionStore.save([
    transfer('taken back', null, { ...mined, timestamp: 2_005_500 }),
    transfer('taken late', null, { ...mined, timestamp: 1_000_000 }),
  ]);
  const transactions = [2007, 2005].map((block) =>
    transfer(`in block ${block}`, null, { ...mined, block, timestamp: block * 1000 }),
  );
  // With three pages in total, this page isn't the whole history, so the absence of an older
  // record proves nothing.
  sandbox.steer('/wallet/transactions', new Reply(200, { transactions, currentPage: 1, totalPages: 3 }));
  await transactionStore.fetchTransactions(3, own.ETH, null, 1);
  expect(transactionStore.getTransaction('taken back')).toBeNull();
  expect(transactionStore.getTransaction('taken late')).not.toBeNull();
});

test('the list has no gaps, even if a server is far behind', async () => {
  const answer = (currentPage: number, totalPages: number, ...blocks: number[]) => {
    const transactions = blocks.map((block) =>
      transfer(`in block ${block}`, null, { block, status: TransactionStatus.SUCCEED, timestamp: block * 1000 }),
    );
    sandbox.steer('/wallet/transactions', new Reply(200, { transactions, currentPage, totalPages }));
  };
  // Rows with other ids give `NaN`, which `|| []` turns into nothing.
  const blocks = () =>
    store.getState().transactions.transactions.flatMap(({ id }) => Number(id.split('in block ')[1]) || []);
  await store.dispatch(setSelectedAsset('3', own.ETH));
  store.dispatch(loadTransactionsRealm(3, own.ETH));
  // This first page is also stored. The wallet later takes blocks 1002 and 1001 from there.
  answer(1, 2, 1003, 1002, 1001);
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(blocks()).toEqual([1003, 1002, 1001]);

  // There are so many new transactions that the first page contains none of those in the list. So the list starts again
  // with this page.
  answer(1, 4, 1007, 1006, 1005);
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(blocks()).toEqual([1007, 1006, 1005]);
  answer(2, 4, 1004, 1003);
  await store.dispatch(loadMoreTx(3, own.ETH));
  expect(blocks()).toEqual([1007, 1006, 1005, 1004, 1003]);
  // The third page comes from a server that is behind. On this server, blocks 1002 and 1001 are on the second page,
  // which isn't fetched again. So the wallet adds them from its stored transactions.
  answer(3, 3, 1000);
  await store.dispatch(loadMoreTx(3, own.ETH));
  expect(blocks()).toEqual([1007, 1006, 1005, 1004, 1003, 1002, 1001, 1000]);
  // New transactions on the first page don't remove the older ones from the list.
  answer(1, 4, 1008, 1007, 1006);
  await store.dispatch(syncTransactions(3, own.ETH));
  expect(blocks()).toEqual([1008, 1007, 1006, 1005, 1004, 1003, 1002, 1001, 1000]);
});

/** Creates a history of 100 payments, each in its own block, and shows the first three pages. */
async function readThreePages() {
  const address = own.LTC;
  const receive = (count: number) => {
    for (let payment = 0; payment < count; payment++) {
      // Moves the sandbox's clock on before each payment, so that no two of them have the same
      // time.
      sandbox.clock.advance(3000);
      sandbox.chains.fund('LTC', address, 1000n);
    }
  };
  receive(100);
  await store.dispatch(setSelectedAsset(String(COIN.LTC), address));
  store.dispatch(loadTransactionsRealm(COIN.LTC, address));
  const refresh = () => store.dispatch(syncTransactions(COIN.LTC, address));
  const showMore = () => store.dispatch(loadMoreTx(COIN.LTC, address));
  await refresh();
  await showMore();
  await showMore();
  const shown = () => store.getState().transactions.transactions.map(({ id }) => id);
  /** Returns the ids of the newest transactions on the chain, as many as the list has rows. */
  const newest = () =>
    sandbox.chains.history('LTC', address, { limit: shown().length }).records.map(({ hash }) => hash);
  return { receive, refresh, showMore, shown, newest };
}

test("a refresh keeps the user's place in a long history", async () => {
  const { receive, refresh, showMore, shown, newest } = await readThreePages();
  expect(shown()).toHaveLength(60);
  // Shifts all pages by five rows, so the page that comes next no longer begins where the list
  // ends.
  receive(5);
  await refresh();
  const asked = sandbox.requests('/wallet/transactions').length;
  await showMore();
  expect(sandbox.requests('/wallet/transactions').length - asked).toBe(1);
  // The refresh makes 65 rows of the 60. Page 4 has rows 61 to 80, of which five are already
  // shown, so a single request leads to 80.
  expect(shown()).toHaveLength(80);
  expect(shown()).toEqual(newest());
});

/** Adds a pending payment to the wallet's records and to the list, as if the user had just sent it. */
function send(hash: string, family: CoinId, fromAddress: string) {
  // Uses the sandbox's clock, which `receive` moves ahead of the real one, so that the payment is
  // newer than those on the chain.
  const changes = { assetId: String(family), fromAddress, eth: null, timestamp: sandbox.clock.now() };
  const transaction = { ...transfer(hash, null, changes), family };
  const handOver = { address: fromAddress, rawTX: '00', signature: '00', isTaken: true };
  transactionStore.save({ ...transaction, handOver });
  store.dispatch(updateUIList({ family, transaction }, fromAddress));
  return transaction;
}

test("a refresh keeps the user's place while the user's own payment is pending and the server doesn't list it", async () => {
  const { refresh, showMore, shown, newest } = await readThreePages();
  send('unlisted', COIN.LTC, own.LTC);
  await showMore();
  expect(shown()).toHaveLength(81);
  await refresh();
  const asked = sandbox.requests('/wallet/transactions').length;
  await showMore();
  expect(sandbox.requests('/wallet/transactions').length - asked).toBe(1);
  // The pending payment is on no page and mustn't be counted when the next page is chosen: of the
  // 81 rows, 80 come from four pages, so page 5 is next and brings the last 20.
  expect(shown()).toEqual(['unlisted', ...newest().slice(0, 100)]);
});

test('a later page leaves no gap if a refresh has started the list again before it arrives', async () => {
  const { receive, refresh, showMore, shown, newest } = await readThreePages();
  const { url } = sandbox;
  // Page 4 as it is before the new payments. It is handed out 300 ms late, while requests for
  // other pages get their usual answer.
  const page = await (await fetch(`${url}/wallet/transactions/LTC/${own.LTC}?page=4&limit=20`)).json();
  sandbox.steer('/wallet/transactions', ({ query }) =>
    query.get('page') === '4' ? { wait: 300, fault: new Reply(200, page) } : undefined,
  );
  const late = showMore();
  // More than a page of 20, so the refresh finds no row that the list already has and starts the
  // list again. Rows 61 to 80 of the old history don't follow on from it.
  receive(30);
  await refresh();
  await late;
  expect(shown()).toEqual(newest());
});

test('an old first page leaves no gap if it arrives after a newer one', async () => {
  const { receive, refresh, shown, newest } = await readThreePages();
  const page = await (await fetch(`${sandbox.url}/wallet/transactions/LTC/${own.LTC}?page=1&limit=20`)).json();
  sandbox.steer('/wallet/transactions', { wait: 300, fault: new Reply(200, page) }, 1);
  const late = refresh();
  // Waits until the request of the first refresh has arrived, so that this one gets the delayed
  // old page and not the second refresh. The last request before it was for page 3, so a "1" can't
  // be left over.
  await vi.waitFor(() => expect(sandbox.requests('/wallet/transactions').at(-1)?.query.get('page')).toBe('1'));
  receive(30);
  await refresh();
  await late;
  expect(shown()).toEqual(newest());
});

test('showing more leaves no gap if more payments than the list has rows have arrived since the last refresh', async () => {
  const { receive, showMore, shown, newest } = await readThreePages();
  // Page 4 now consists entirely of payments that are newer than all 60 rows of the list, so it
  // can't simply be appended.
  receive(90);
  await showMore();
  expect(shown()).toEqual(newest());
  await showMore();
  // The list has started again: 20 rows after the first call, 40 after the second.
  expect(shown()).toHaveLength(40);
  expect(shown()).toEqual(newest());
});

/** Shows the first pages of a history of 13 payments. The newest one is pending and can be dropped. */
async function readPages(count = 2, paymentsInBlock = 1) {
  const mined = { status: TransactionStatus.SUCCEED, confirmations: 1 };
  // With one payment per block the blocks run from 3012 down to 3001. With 12 they are all in
  // block 3012, and the timestamps alone give the order.
  const history = Array.from({ length: 12 }, (_, place) =>
    transfer(`payment ${place}`, null, {
      ...mined,
      block: 3012 - Math.floor(place / paymentsInBlock),
      timestamp: (3012 - place) * 1000,
    }),
  );
  // The pending payment takes the first row, so page 1 has payments 0 and 1, and page 2 has
  // payments 2 to 4.
  history.unshift(transfer('dropped', null, { fromAddress: '0x01', toAddress: own.ETH, eth: null }));
  const answer = (page: string | null) => {
    const currentPage = Number(page);
    const transactions = history.slice(3 * currentPage - 3, 3 * currentPage);
    return new Reply(200, { transactions, currentPage, totalPages: Math.ceil(history.length / 3) });
  };
  // The page is cut from `history` when the request arrives, so a call of `drop` affects the very
  // next answer.
  sandbox.steer('/wallet/transactions', ({ query }) => answer(query.get('page')));
  await store.dispatch(setSelectedAsset('3', own.ETH));
  store.dispatch(loadTransactionsRealm(3, own.ETH));
  const refresh = () => store.dispatch(syncTransactions(3, own.ETH));
  const showMore = () => store.dispatch(loadMoreTx(3, own.ETH));
  await refresh();
  for (let page = 2; page <= count; page++) await showMore();
  return {
    refresh,
    showMore,
    // Removes the payment on the server alone. The wallet has to find out by itself.
    drop: () => history.shift(),
    answer,
    shown: () =>
      store
        .getState()
        .transactions.transactions.map(({ id }) => id)
        .filter((id) => id.startsWith('payment')),
    // Call this after `drop`, because until then "dropped" is the first entry, which `shown`
    // leaves out.
    newest: (count: number) => history.slice(0, count).map(({ hash }) => hash),
  };
}

test('a dropped pending payment leaves no gap in the list, although it shifts all pages', async () => {
  const { refresh, showMore, drop, shown, newest } = await readPages();
  drop();
  await refresh();
  await showMore();
  // Payments 0 to 4 were shown. After the drop, page 3 starts with payment 6, so asking for it
  // would skip payment 5. Page 2 with payments 3 to 5 has to be read again.
  expect(shown()).toEqual(newest(6));
});

/** Answers the request for this page late, with what the page contains now. */
function delay(number: number, answer: (page: string | null) => Reply) {
  // Taken right away and not when the request arrives, so it still has the old position of the
  // rows if `drop` is called afterwards.
  const page = answer(String(number));
  sandbox.steer('/wallet/transactions', ({ query }) =>
    query.get('page') === String(number) ? { wait: 300, fault: page } : answer(query.get('page')),
  );
}

test.each([
  ['a dropped payment', 2, 1],
  ['a dropped payment, and all others are in the same block', 1, 12],
])('a later page leaves no gap if a refresh notices %s, before the page arrives', async (_name, count, inBlock) => {
  const { refresh, showMore, drop, answer, shown, newest } = await readPages(count, inBlock);
  delay(count + 1, answer);
  const late = showMore();
  drop();
  await refresh();
  await late;
  sandbox.steer('/wallet/transactions', ({ query }) => answer(query.get('page')));
  // With two pages read, payments 0 to 5 must be shown now, and with one page payments 0 to 2. The
  // late page was cut before the drop, so its number no longer says where its rows belong.
  expect(shown()).toEqual(newest(3 * count));
  await showMore();
  expect(shown()).toEqual(newest(3 * count + 3));
});

test.each([1, 2])('a payment that fails while page %i is the last one leaves no gap in the list', async (count) => {
  const { showMore, drop, answer, shown, newest } = await readPages(count);
  delay(count + 1, answer);
  const late = showMore();
  // Here the wallet itself learns of the failure, without a refresh. `updatePendingRows` brings
  // the stored status into the list while the next page is still on its way.
  transactionStore.save({ hash: 'dropped', status: TransactionStatus.FAILED });
  store.dispatch(updatePendingRows());
  drop();
  await late;
  sandbox.steer('/wallet/transactions', ({ query }) => answer(query.get('page')));
  await showMore();
  // With one page read, the late page brings payments 2 to 4 after 0 and 1. Page 2 now has
  // payments 3 to 5, which makes six.
  expect(shown()).toEqual(newest(3 * count + 3));
});

test.each([
  ['it is mined before the next refresh', 4009, ['mine', 'receive', 'refresh']],
  ['the server still lists it as pending after it was mined', 4009, ['mine', 'refresh', 'receive', 'refresh']],
  ['the user shows more before the next refresh', 4010, ['refresh', 'mine', 'receive', 'showMore']],
] as const)("the user's own payment leaves no gap among many others if %s", async (_name, newestBlock, steps) => {
  const mined = (block: number) =>
    transfer(`in block ${block}`, null, { block, status: TransactionStatus.SUCCEED, timestamp: block * 1000 });
  let history: { hash: string }[] = [4003, 4002, 4001, 4000].map(mined);
  sandbox.steer('/wallet/transactions', ({ query }) => {
    const currentPage = Number(query.get('page'));
    const transactions = history.slice(3 * currentPage - 3, 3 * currentPage);
    return new Reply(200, { transactions, currentPage, totalPages: Math.ceil(history.length / 3) });
  });
  const run = {
    refresh: () => store.dispatch(syncTransactions(3, own.ETH)),
    showMore: () => store.dispatch(loadMoreTx(3, own.ETH)),
    // The wallet learns that its payment was mined, while the server's history stays as it is
    // until `receive`.
    mine() {
      transactionStore.save({
        hash: 'in block 4007',
        block: 4007,
        status: TransactionStatus.SUCCEED,
        confirmations: 1,
      });
      store.dispatch(updatePendingRows());
    },
    receive() {
      // Eleven blocks without a gap. From 4009, page 1 is 4009 to 4007 and ends with the user's
      // own payment. The list knows this one, but not 4006 to 4004 below it, so one common row
      // doesn't prove that page and list join. From 4010, the payment is the first row of page 2,
      // and 4010 to 4008 are missing above it.
      history = Array.from({ length: 11 }, (_, place) => mined(newestBlock - place));
    },
  };
  await store.dispatch(setSelectedAsset('3', own.ETH));
  store.dispatch(loadTransactionsRealm(3, own.ETH));
  await run.refresh();
  // The server lists the payment as pending at first, so it is in both the list and the history.
  history.unshift(send('in block 4007', 3, own.ETH));
  // One step after the other, because each depends on what the previous one has left in the list
  // and in `history`.
  for (const step of steps) await run[step]();

  const shown = () => store.getState().transactions.transactions.map(({ id }) => id);
  // Takes as many entries as the list has rows, so a row missing in the middle makes the
  // comparison fail, whatever the length of the list.
  const newest = () => history.slice(0, shown().length).map(({ hash }) => hash);
  expect(shown()).toEqual(newest());
  await run.showMore();
  expect(shown()).toEqual(newest());
});
