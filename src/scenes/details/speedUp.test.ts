/*
 * Runs the speed-up of pending transfers against simulated chains, from the first broadcast to the
 * balances after a block is mined. Most tests leave a transfer pending, prepare its replacement,
 * submit that through the transaction store and then mine. The clock stands still, so a block
 * appears only when a test asks for it. Each test gets a new wallet, but the sandbox and the
 * receiver are shared, so payments are checked as differences in the receiver's balance.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { withFastTimers } from '@/services/testing';
import type { SendContract } from '@/store/transactionStore';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * The app's modules are imported dynamically from here on, because static imports are evaluated
 * before any statement of this file and would load them before the sandbox has started.
 */
const { store } = await import('@/store/store');
const { transactionStore } = await import('@/store/transactionStore');
const { setSelectedAsset } = await import('@/store/slices/assetControl');
const { syncTransactions } = await import('@/store/slices/transactions');
const { ChainService } = await import('@/services/chains/ChainService');
const { EthereumService } = await import('@/services/chains/EthereumService');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { createNewWallet } = await import('@/wallet/testing');
const { parseTxToDetail } = await import('@/services/chains/transactionWords');
const { canSpeedUp, prepareSpeedUp, resultAfterRefusal } = await import('./speedUp');

const PIN = '482913';
const OTHER = '0x7bB0F9E8A4e0e2D9C1d9f6b7a3Da7E7c1a1B2c3d'.toLowerCase();
const USDT = '0xdac17f958d2ee523a2206206994597c13d831ec7';
/**
 * One ether in wei. Balances on the simulated chains are bigints in the smallest unit, whereas the
 * wallet works with decimal strings such as "0.1".
 */
const ETHER = 10n ** 18n;
const { chains } = sandbox;
/** The account's address on both ETH and BSC. */
let own: string;

/**
 * A function, so that each call reads the current state and not the one from before the wallet was
 * created.
 */
const account = () => store.getState().assetControl;

/** Sets the gas price of the fastest fee level, in gwei. */
const setFastest = (high: number) =>
  sandbox.steer('/graphql/swap', new Reply(200, { data: { estimatedFee: { low: 3, standard: 5, high } } }));

/** Sends a transfer that stays pending. Returns the transfer's details as the history shows them. */
async function leaveWaiting(amount: string, gasPrice: number, id = '3') {
  const family = id === '26' ? COIN.BSC : COIN.ETH;
  const asset = id === USDT ? { abbr: 'USDT', precision: 6 } : { abbr: 'ETH', precision: 18 };
  // A plain transfer of coins uses exactly 21000 gas. A token transfer calls a contract and needs
  // more room.
  const gasLimit = id === USDT ? '90000' : '21000';
  const token = { id, name: asset.abbr, ...asset };
  const { balance } = await new ChainService(family).balance(own, id);
  // The fee is gas price times gas limit, converted from gwei to coins: 5 gwei × 21000 / 1e9 =
  // 0.000105. The custom priority makes the transfer use the price that the test chose,
  // independent of the fee levels.
  const { hash } = await new ChainService(family).signAndBroadcast(
    PIN,
    {
      from: own,
      to: OTHER,
      token: { ...token, amount, value: balance },
      estimatedFee: String((gasPrice * Number(gasLimit)) / 1e9),
      customFee: { gasPrice: { value: gasPrice }, gasLimit: { value: gasLimit } },
    },
    FEES_PRIORITY.CUSTOM,
  );
  // The details are built from the synchronized record and not from the values above, so the tests
  // start with the same data as the screen.
  await store.dispatch(syncTransactions(family, own));
  const record = transactionStore.getTransaction(hash);
  const detail = parseTxToDetail(new ChainService(family).parseTransactionsToUI(record ? [record] : [], own)[0]);
  if (!detail) throw new Error('The history lacks the transfer');
  return detail;
}

/** Submits the transfer as the screen does after the user has entered the PIN. */
async function send(contract: SendContract | null, family: CoinId = COIN.ETH) {
  if (!contract) throw new Error('There is nothing to send');
  return (await transactionStore.submit(contract, PIN, family)).kind;
}

// Stops the clock, so that transfers stay pending until a test mines a block.
beforeAll(() => sandbox.clock.set(Date.now()));
beforeEach(async () => {
  own = (await createNewWallet(PIN, 'ETH', 'BSC')).ETH;
  await store.dispatch(setSelectedAsset('3', own));
  // Restores the usual level, since a test may have changed it for the shared sandbox.
  setFastest(9);
});

// With 21000 gas, the rows work out as follows. For 5 gwei, 15 % more is 5.75, so the fastest
// level of 9 suffices: 9 × 21000 gwei = 0.000189 ETH. For 21 gwei, 24.15 is rounded up to 25,
// which gives 0.000525. For 20 gwei, the minimum is 23, above the fastest level of 22, which gives
// 0.000483.
test.each<[string, oldPrice: number, fastest: number, priority: number, fee: string]>([
  ['that of the fastest level, if it is at least 15 % higher than the old fee', 5, 9, FEES_PRIORITY.HIGH, '0.000189'],
  [
    '15 % higher than the old fee, rounded up to whole gwei, if the fastest level is lower',
    21,
    9,
    FEES_PRIORITY.CUSTOM,
    '0.000525',
  ],
  [
    '15 % higher than the old fee, even if the fastest level is only 10 % higher',
    20,
    22,
    FEES_PRIORITY.CUSTOM,
    '0.000483',
  ],
])('the fee for speeding up a pending transfer is %s', async (_name, oldPrice, fastest, priority, fee) => {
  setFastest(fastest);
  chains.fund('ETH', own, ETHER);
  // Read before the transfer, because the receiver keeps the coins from earlier tests.
  const received = chains.balance('ETH', OTHER);
  const detail = await leaveWaiting('0.1', oldPrice);
  expect(canSpeedUp(detail, account())).toBe(true);
  const { contract, ...shown } = await store.dispatch(prepareSpeedUp(detail, 3, own));
  expect(shown).toEqual({ willReceive: '0.1 ETH', networkFee: `${fee} ETH`, errorMessage: '' });
  expect(contract?.txPriority).toBe(priority);

  expect(await send(contract)).toBe('success');
  chains.mine();
  expect(chains.balance('ETH', OTHER) - received).toBe(ETHER / 10n);
  // The newest record must be the replacement: its fee is the higher one. The chain reports it in
  // wei, and the comparison allows for the rounding of floating-point numbers.
  const [latest] = chains.history('ETH', own).records;
  expect(Number(latest?.fee) / 1e18).toBeCloseTo(Number(fee), 12);
  await store.dispatch(syncTransactions(3, own));
  // Looks up the original transfer by its own hash, to check that its status changes once the
  // replacement is mined.
  expect(transactionStore.getTransaction(detail.id)?.status).toBe(3);
});

test('a transfer is not sped up while the balance is unknown, because the fee could be taken from what the receiver gets', async () => {
  chains.fund('ETH', own, ETHER);
  const detail = await leaveWaiting('0.1', 5);
  // Makes the saved balance 0, so that the real balance can only come from the service, which
  // fails on the next line.
  await openAccountsStore().saveAssetBalance(own, '3', { balance: '0' });
  // Only the first call fails. The second attempt reaches the real method and succeeds, which
  // shows that the refusal is temporary.
  const balance = vi.spyOn(EthereumService.prototype, 'balance').mockRejectedValueOnce(new Error('not now'));
  onTestFinished(() => balance.mockRestore());
  expect(await store.dispatch(prepareSpeedUp(detail, 3, own))).toMatchObject({ contract: null });
  expect(await store.dispatch(prepareSpeedUp(detail, 3, own))).toMatchObject({ willReceive: '0.1 ETH' });
});

// The first fault answers in place of the node, so the transfer never arrives. The second replaces
// the answer after the node has handled the request, so the transfer is pending although the
// wallet saw an error.
test.each([
  ['ETH', 'did not reach the network', new Reply(503)],
  ['BSC', 'reached the network', { after: new Reply(503) }],
] as const)(
  '%s: a transfer whose broadcast got no answer can be sped up at once and is paid only once, if it %s',
  async (ticker, _, fault) => {
    const family = COIN[ticker];
    const indexer = `/node/${ticker.toLowerCase()}/api/v2`;
    chains.fund(ticker, own, ETHER);
    const received = chains.balance(ticker, OTHER);
    sandbox.steer(`${indexer}/sendtx`, fault);
    // Looking up the transfer fails as well, so the wallet can't find out whether the broadcast
    // arrived.
    sandbox.steer(`${indexer}/tx/`, new Reply(503));
    const detail = await withFastTimers(() => leaveWaiting('0.1', 5, String(family)));
    const { contract, errorMessage } = await store.dispatch(prepareSpeedUp(detail, family, own));
    expect(errorMessage).toBe('');
    sandbox.release(`${indexer}/sendtx`);
    sandbox.release(`${indexer}/tx/`);
    expect(await send(contract, family)).toBe('success');
    chains.mine();
    // If the original and the speed-up were both paid, the difference would be 0.2 instead of 0.1.
    expect(chains.balance(ticker, OTHER) - received).toBe(ETHER / 10n);
  },
);

test.each([
  ['was accepted', true],
  ['got no answer', false],
])(
  'after a transfer of the whole balance whose broadcast %s, a speed-up deducts the higher fee from the amount',
  async (_, isAnswered) => {
    // Uses all 18 decimals, more than a floating-point number can hold, so that imprecise
    // arithmetic on the whole balance can show up.
    chains.fund('ETH', own, 1_234_567_890_123_456_789n);
    const { balance } = await new ChainService(3).balance(own, '3');
    if (!isAnswered) sandbox.steer('/node/eth/api/v2/sendtx', new Reply(503));
    const detail = await withFastTimers(() => leaveWaiting(balance, 5));
    const { contract } = await store.dispatch(prepareSpeedUp(detail, 3, own));
    sandbox.release('/node/eth/api/v2/sendtx');
    // Nothing is left to pay a higher fee from, so the new amount is the balance minus the whole
    // new fee of 9 gwei × 21000 = 0.000189 ETH.
    expect(Number(contract?.tokens[0]?.amount)).toBeCloseTo(Number(balance) - 0.000189, 12);
    expect(await send(contract)).toBe('success');
    chains.mine();
    // Allows a remainder of less than 10,000 wei, which is 0.00000000000001 ETH.
    expect(Number(chains.balance('ETH', own))).toBeLessThan(10_000);
  },
);

// The account has 0.001 ETH and 50 USDT. The first fee, 5 gwei × 90000 = 0.00045 ETH, is covered.
// At 90 gwei the fee is 0.0081 ETH, which is not, however many tokens there are.
test('a token transfer is only sped up if there are enough coins for the higher fee', async () => {
  chains.fund('ETH', own, ETHER / 1000n);
  chains.fund('ETH', own, 50_000_000n, USDT);
  const detail = await leaveWaiting('50', 5, USDT);
  setFastest(90);
  const { contract, ...shown } = await store.dispatch(prepareSpeedUp(detail, 3, own));
  expect(contract).toBeNull();
  expect(shown.errorMessage).toBe('You need at least 0.0081 ETH to pay the network fee');
});

// The second column happens between preparing and submitting the replacement. In the first row the
// original is mined, so its nonce is used up; in the second the node refuses the replacement once,
// and the original stays pending.
test.each<[string, () => unknown, object]>([
  ['was mined meanwhile', () => chains.mine(), { totalFailed: 0, isUnconfirmed: false }],
  [
    'is still pending',
    () => sandbox.steer('POST /node/eth/api/v2/sendtx', new Reply(400, { error: 'transaction underpriced' }), 1),
    { totalFailed: 0, isUnconfirmed: true, reason: 'Your transfer is still pending.' },
  ],
])('after a refused speed-up, the user sees the result of the transfer itself, which %s', async (_, happen, told) => {
  chains.fund('ETH', own, ETHER);
  const received = chains.balance('ETH', OTHER);
  const detail = await leaveWaiting('0.1', 5);
  const { contract } = await store.dispatch(prepareSpeedUp(detail, 3, own));
  await happen();
  expect(await send(contract)).toBe('failed');
  expect(await resultAfterRefusal(detail, 3)).toMatchObject(told);
  chains.mine();
  // Whichever way the replacement was refused, the receiver ends up with exactly one payment.
  expect(chains.balance('ETH', OTHER) - received).toBe(ETHER / 10n);
});

test('only pending transfers that were sent from the current account can be sped up', async () => {
  chains.fund('ETH', own, ETHER);
  const detail = await leaveWaiting('0.1', 5);
  // Each row changes one thing about a transfer that could otherwise be sped up: first the changes
  // to its details, then those to the account. The names of rows that are wrongly offered appear
  // in the failed comparison.
  const others: [string, object, object][] = [
    ['sent from a watch-only account', {}, { currentMode: 5 }],
    ['received', { from: [OTHER] }, {}],
    ['confirmed', { status: 1 }, {}],
    ['without a nonce', { nonce: null }, {}],
    ['a contract call', { type: 'Smart Contract' }, {}],
    ['another chain', {}, { family: 2 }],
  ];
  const offered = others.filter(([, changes, who]) => canSpeedUp({ ...detail, ...changes }, { ...account(), ...who }));
  expect(offered).toEqual([]);
  // A nonce of 0 is valid but falsy, so a check for mere truthiness would exclude the first
  // transfer of an account. The last expectation also proves that the unchanged transfer
  // qualifies; without it, the empty list above could have any cause.
  expect(detail.nonce, "the nonce of an account's first transfer").toBe(0);
  expect(canSpeedUp(detail, account()), "an account's first transfer").toBe(true);
});
