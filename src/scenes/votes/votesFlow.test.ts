/*
 * Runs the voting logic from loading to the signed transaction against a sandbox that plays the
 * TRON node and its indexer. Before each test, a new wallet gets an account with known votes,
 * frozen TRX and rewards. `open` then loads the screen's state, and its `sign` carries out
 * whatever was last passed on for confirmation. The tests compare the result with the sandbox's
 * account or with the store. Many of them make a server fail or lag, because a vote on TRON
 * replaces all earlier ones and must therefore start from the right list.
 */
import type { Fault, LoggedRequest } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, RESOURCE } from '@wallet-sdk/coins';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { speedUpTimers } from '@/services/testing';

vi.stubGlobal('navigator', { onLine: true });
/**
 * Has to run before the app's modules are loaded. Static imports are hoisted and would load the
 * store and the voting logic first, which is why those come from `await import` below.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { typePins } = await import('@/navigation/testing');
const { createVoting, isOutdated } = await import('./votesFlow');
const { createTronOperation } = await import('../shared/tronOperation');
const { createNewWallet } = await import('@/wallet/testing');
const { setSelectedAsset } = await import('@/store/slices/assetControl');
const { ChainService } = await import('@/services/chains/ChainService');
const { store } = await import('@/store/store');
const { transactionStore } = await import('@/store/transactionStore');

const PIN = '482913';
const DAY = 86_400_000;
const { tron, fund } = sandbox.chains;
/**
 * Copied before sorting, because `sort` changes the array in place and this one belongs to the
 * sandbox. The order is from most to fewest votes.
 */
const ranked = [...tron.witnesses].sort((one, other) => other.votes - one.votes).map(({ address }) => address);
/** Representative with the fewest votes, which is on the second page of the list. */
const last = ranked.at(-1) as string;
/**
 * A function, because each change puts a new state object into the store; a value kept from before
 * would be out of date.
 */
const vote = () => store.getState().vote;
let address: string;

beforeAll(speedUpTimers);
typePins(PIN);

/**
 * Looks the account up at each call, since `address` changes with every test. The tests change the
 * chain by writing to the returned object. The cast holds only after `beforeEach` has funded the
 * account.
 */
const account = () => tron.account(address) as NonNullable<ReturnType<typeof tron.account>>;
// TRX amounts have six decimals, so 100 TRX are frozen, which gives 100 votes: 30 are used and 70
// are free. The balance is 5 TRX and the reward 1.5 TRX. The last withdrawal was two days ago, so
// the wait of 24 hours is over.
beforeEach(async () => {
  address = (await createNewWallet(PIN, 'TRX', 'BTC')).TRX;
  await store.dispatch(setSelectedAsset(String(COIN.TRX), address));
  fund('TRX', address, 5_000_000n);
  Object.assign(account(), {
    frozen: [{ resource: 'ENERGY', amount: 100_000_000n, expires: 0 }],
    votes: [{ address: last, count: 30 }],
    earned: { amount: 1_500_000, time: sandbox.clock.now() },
    lastWithdrawal: sandbox.clock.now() - 2 * DAY,
  });
});

/**
 * Does what the screen does at opening, with a mock instead of the navigation to the confirmation.
 * `voting.open` only starts the load, so this waits until it has ended.
 */
async function open() {
  const onConfirm = vi.fn<Parameters<typeof createVoting>[0]>();
  const voting = createVoting(onConfirm);
  voting.open();
  await vi.waitFor(() => expect(vote().firstLoading).toBe(false));
  // Signs the payload of the latest `onConfirm` call. If nothing was confirmed, no operation
  // starts and the wait fails the test.
  const sign = async () => {
    const onOutcome = vi.fn();
    const payload = onConfirm.mock.lastCall?.[0];
    if (payload) createTronOperation(onOutcome).confirm(payload);
    await vi.waitFor(() => expect(onOutcome).toHaveBeenCalled());
    return onOutcome.mock.lastCall?.[0];
  };
  return { voting, onConfirm, sign };
}

const INDEXER = '/node/tron/api/v2/address';
/** The indexer's answer for an account that it doesn't know. */
const UNKNOWN_ACCOUNT = ({ path }: LoggedRequest) => new Reply(200, { address: path.split('/').at(-1), balance: '0' });
/** The node's answer for a transaction that failed in its block. */
const FAILED = ({ body }: LoggedRequest) =>
  new Reply(200, { txID: (body as { value: string }).value, ret: [{ contractRet: 'OUT_OF_TIME' }] });

test('if another chain is selected, the main TRON account votes, and the other representatives keep their votes', async () => {
  await store.dispatch(setSelectedAsset(String(COIN.BTC)));
  const { voting, onConfirm, sign } = await open();
  await vi.waitFor(() => expect(store.getState().assetControl.currentAddress).toBe(address));
  // No representative is chosen yet, so `accept` returns at once and `isChanged` stays false.
  // Neither call of `confirm` may pass anything on.
  voting.confirm();
  voting.accept(5);
  voting.confirm();
  expect(onConfirm).not.toHaveBeenCalled();

  const [first] = vote().voteList;
  if (first) voting.choose(first);
  voting.accept(70);
  voting.confirm();
  // The total is 100 because the payload also contains the 30 votes that weren't touched, besides
  // the 70 new ones.
  expect(onConfirm.mock.lastCall).toMatchObject([{ address, totalVotes: 100 }]);
  expect(await sign()).toMatchObject({ totalFailed: 0, transaction: { type: 4, amount: 100 } });
  expect(account().votes).toEqual([
    { address: last, count: 30 },
    { address: first?.address, count: 70 },
  ]);
});

interface Case {
  /** What happens to the broadcast of the first votes. */
  broadcast?: Fault;
  /** Whether a web page then replaces the first votes. */
  isReplaced?: boolean;
  /** How long ago the first votes were sent. */
  minutes?: number;
  /** By how much the phone's clock was wrong when the first votes were sent, in milliseconds. */
  clockError?: number;
  /** Whether the account unfreezes 5 TRX after the first votes. */
  isUnfreezing?: boolean;
  /** Whether the node still reports the votes from before the first ones, as the indexer does. */
  isNodeBehind?: boolean;
  /** A route and what it answers after the first votes. */
  later?: [string, Parameters<typeof sandbox.steer>[1]];
}

// Every case votes twice with 20 votes each. The second vote has to include the first, although
// the indexer doesn't report it, so all cases end with the same three entries: 30, 20 and 20.
test.each<[string, Case]>([
  ['that were just sent', {}],
  ['that arrived although no server could say so', { broadcast: 'cut' }],
  ['that were sent eight minutes ago, because they may have been mined much later', { minutes: 8 }],
  ["that were sent while the phone's clock was an hour behind", { clockError: -60 * 60_000 }],
  ['that were sent before the account unfroze other TRX', { isUnfreezing: true }],
  ["that a new account has sent, although the indexer doesn't know it yet", { later: [INDEXER, UNKNOWN_ACCOUNT] }],
  ['that were mined seconds ago, although a node is behind, too', { minutes: 0.5, isNodeBehind: true }],
  ['that a web page sent after those of the wallet', { minutes: 2, isReplaced: true }],
  [
    'that a web page sent after those of the wallet had failed in their block',
    { minutes: 0.5, isReplaced: true, later: ['/node/tron/wallet/gettransactionbyid', FAILED] },
  ],
  [
    'that a web page sent after those of the wallet had expired',
    { broadcast: new Reply(503), minutes: 11, isReplaced: true },
  ],
])('if the indexer is behind, the next vote keeps those %s', async (_name, given) => {
  const { broadcast, isReplaced, minutes = 0, clockError = 0, isUnfreezing, isNodeBehind, later } = given;
  // Set before the first vote, so the indexer goes on reporting just the 30 votes for `last`.
  sandbox.steer(INDEXER, 'stale');
  if (isNodeBehind) sandbox.steer('/node/tron/wallet/getaccount', 'stale');
  const [first, second, third] = ranked as [string, string, string];
  // Opens the screen anew each time, so the second vote depends on what the load and the wallet's
  // stored transactions tell about the first. A representative that isn't on the loaded page would
  // leave nothing to confirm, and `sign` would fail.
  const voteFor = async (address: string) => {
    const { voting, sign } = await open();
    const row = vote().voteList.find((candidate) => candidate.address === address);
    if (row) voting.choose(row);
    voting.accept(20);
    voting.confirm();
    return sign();
  };
  // With the lookup failing too, the wallet can't find out whether the broadcast succeeded, so the
  // outcome has to be reported as unconfirmed.
  if (broadcast) {
    sandbox.steer('/node/tron/wallet/broadcasthex', broadcast);
    sandbox.steer('/node/tron/wallet/gettransaction', new Reply(503));
  }
  // If a web page replaces the votes, the wallet's own go to `third` and those of the page to
  // `first`. Should the wallet then trust its own record, `third` would turn up in the final list.
  const sentFirst = await voteFor(isReplaced ? third : first);
  expect(sentFirst).toMatchObject({ totalFailed: 0, isUnconfirmed: broadcast !== undefined });
  sandbox.release('/node/tron/wallet/broadcasthex');
  sandbox.release('/node/tron/wallet/gettransaction');
  sandbox.clock.advance(minutes * 60_000);
  // Written directly into the sandbox's account, so the wallet has no record of this vote, just as
  // if another program had sent it.
  if (isReplaced) {
    account().votes = [
      { address: last, count: 30 },
      { address: first, count: 20 },
    ];
  }
  // Shifts the stored times as if the clock had been wrong at sending: a `clockError` of
  // -3,600,000 makes them an hour earlier. With 0 they stay the same.
  const sent = transactionStore.findAll().records;
  transactionStore.save(sent.map(({ hash, timestamp }) => ({ hash, timestamp: timestamp + clockError })));
  // Adds 5 TRX that can be unfrozen at once and unfreezes just those. The 100 TRX frozen for
  // energy remain, so the votes must remain, too.
  if (isUnfreezing) {
    account().frozen.push({ resource: 'BANDWIDTH', amount: 5_000_000n, expires: 0 });
    await new ChainService(COIN.TRX).submitUnfreeze(PIN, { address, amount: '5', resource: RESOURCE.BANDWIDTH });
  }
  if (later) sandbox.steer(...later);
  expect(await voteFor(second)).toMatchObject({ totalFailed: 0, isUnconfirmed: false });
  sandbox.release();
  expect(account().votes).toEqual([
    { address: last, count: 30 },
    { address: first, count: 20 },
    { address: second, count: 20 },
  ]);
});

// The stored vote is dated a day ahead, so it looks newer than the unfreezing that follows it.
// Comparing times alone would bring the 40 votes back. The first check shows that they are there
// before all 100 TRX are unfrozen.
test("votes that were deleted by unfreezing don't come back, even if the phone's clock was a day ahead", async () => {
  const service = new ChainService(COIN.TRX);
  const { hash } = await service.submitVotes(PIN, { address, votes: [{ [last]: 40 }] });
  transactionStore.save([{ hash, timestamp: Date.now() + DAY }]);
  await open();
  expect(vote().currentVotes).toEqual([{ voteAddress: last, value: 40 }]);
  await service.submitUnfreeze(PIN, { address, amount: '100', resource: RESOURCE.ENERGY });
  await open();
  expect(vote().currentVotes).toEqual([]);
});

// The first load succeeds and just the refresh fails. Choosing and entering still work and set
// `isChanged`, so it is `isOutdated` that has to stop `confirm`.
test("no vote is sent while the account's current votes are unknown", async () => {
  const { voting, onConfirm } = await open();
  sandbox.steer('/node/tron/wallet/getaccount', new Reply(503));
  voting.refresh();
  await vi.waitFor(() => expect(vote().refreshing).toBe(false));
  const [first] = vote().voteList;
  if (first) voting.choose(first);
  voting.accept(70);
  voting.confirm();
  expect(onConfirm).not.toHaveBeenCalled();
  expect(isOutdated(vote())).toBe(true);
});

// `refresh` resets `isChanged`, so `confirm` does nothing even though 70 votes were accepted
// before.
test('a refresh discards votes that were entered but not submitted', async () => {
  const { voting, onConfirm } = await open();
  const [first] = vote().voteList;
  if (first) voting.choose(first);
  voting.accept(70);
  voting.refresh();
  await vi.waitFor(() => expect(vote().refreshing).toBe(false));
  voting.confirm();
  expect(onConfirm).not.toHaveBeenCalled();
});

// The refresh in between is needed because `canWithdraw` judges by the store, which must first
// learn of the withdrawal. The second `withdraw` then must not reach `onConfirm`.
test('rewards are withdrawn once a day', async () => {
  const { voting, onConfirm, sign } = await open();
  voting.withdraw();
  expect(await sign()).toMatchObject({ totalFailed: 0, transaction: { type: 13 } });
  voting.refresh();
  await vi.waitFor(() => expect(vote().refreshing).toBe(false));
  voting.withdraw();
  expect(onConfirm).toHaveBeenCalledOnce();
});
