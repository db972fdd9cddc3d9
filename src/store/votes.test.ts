/*
 * Runs the vote slice in a real store against a sandboxed TRON chain, and checks the state that
 * its actions leave behind. The sandbox is started once and shared, while the store and the
 * account's chain data are set anew before each test. A test loads the account, dispatches votes,
 * page loads or searches, and reads the result through `state()`.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are imported dynamically because static imports would run before the `navigator`
 * stub and the sandbox are in place.
 */
const { ZEL_SR_ADDRESS } = await import('@/config/tokens');
const vote = await import('./slices/vote');
const { configureStore } = await import('./store');

const ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const TRX = 1;
const DAY = 86_400_000;
const { tron } = sandbox.chains;
/**
 * Sorted from most to fewest votes, on a copy because `sort` reorders an array in place.
 */
const ranked = [...tron.witnesses].sort((one, other) => other.votes - one.votes).map(({ address }) => address);
const [first, second] = ranked as [string, string];
/** A representative on the second page of the list. */
const last = ranked.at(-1) as string;

let store = configureStore();
/**
 * Looks up `store` at each call, so it reaches the one that `beforeEach` has just created.
 */
const dispatch = ((action: never) => store.dispatch(action)) as typeof store.dispatch;
const state = () => store.getState().vote;
const load = (address = ADDRESS) => dispatch(vote.syncVote(address, TRX));
const votesFor = (address: string) => state().completeVoteList.find((row) => row.address === address)?.votesCount;

/**
 * Before each test, the account has frozen 100.5 TRX for itself and 20 TRX for another account. It has given 30 votes
 * to the last representative.
 */
beforeEach(() => {
  store = configureStore();
  sandbox.chains.fund('TRX', ADDRESS, 1n);
  // The last withdrawal lies one minute less than a day back, just inside the limit that
  // `lessThan24Hours` checks.
  Object.assign(tron.account(ADDRESS) as object, {
    frozen: [
      { resource: 'BANDWIDTH', amount: 100_500_000n, expires: 0 },
      { resource: 'ENERGY', amount: 20_000_000n, expires: 0, receiver: first },
    ],
    votes: [{ address: last, count: 30 }],
    earned: { amount: 1_500_000, time: sandbox.clock.now() },
    lastWithdrawal: sandbox.clock.now() - DAY + 60_000,
  });
});

test('an account can give as many votes as it has frozen TRX, minus the votes that it has already given', async () => {
  await load();
  // TRX frozen for another account counts too: 100.5 + 20 - 30 = 90.5.
  expect(state()).toMatchObject({
    currentVotes: [{ voteAddress: last, value: 30 }],
    totalRemaining: 90.5,
    withdrawDisabled: false,
    firstLoading: false,
    currentPage: 1,
    totalPages: 2,
  });
  expect(vote.lessThan24Hours(state())).toBe(true);
  expect(state().allowance).toBeCloseTo(1.5, 3);
  expect(state().peloraVote).toMatchObject({ address: ZEL_SR_ADDRESS, name: 'Pelora', official: true });

  // Asking for 200 votes with 90.5 left must stop at zero, not go negative.
  dispatch(vote.addVote(first, 200));
  expect(state().totalRemaining).toBe(0);
  // Zero votes remove the entry instead of leaving one with the value 0.
  dispatch(vote.addVote(first, 0));
  expect(state().currentVotes).toEqual([{ voteAddress: last, value: 30 }]);
});

test('changed votes are kept when another page or a running load arrives, and are reset by a refresh', async () => {
  await load();
  dispatch(vote.addVote(second, 5));
  // Not awaited, so that the next vote lands while the page is still loading.
  const more = dispatch(vote.loadMoreSr(TRX, ADDRESS));
  dispatch(vote.addVote(last, 7));
  await more;
  expect(state().completeVoteList.map(({ address }) => address)).toEqual(ranked);
  expect(votesFor(second)).toBe(5);
  expect(votesFor(last)).toBe(7);
  expect(state().currentPage).toBe(2);

  const loading = load();
  dispatch(vote.addVote(first, 1));
  await loading;
  expect(state().currentVotes.map(({ value }) => value)).toEqual([7, 5, 1]);
  // No vote changes during this load, so the chain's 30 votes replace the edits and the list
  // shrinks to its first page.
  await load();
  expect(state().currentVotes).toEqual([{ voteAddress: last, value: 30 }]);
  expect(state().completeVoteList).toHaveLength(30);
  expect(state().currentPage).toBe(1);
});

test.each([
  ['/node/tron/wallet', new Reply(503)],
  ['/node/tron/api', new Reply(200, { balance: '7', details: {} })],
])('if %s fails, the votes stay as they were, and no reward can be withdrawn', async (route, fault) => {
  await load();
  const before = state();
  sandbox.steer(route, fault);
  await load();
  // Compares the whole state, so a failed load must also restore its loading flags.
  expect(state()).toEqual({ ...before, withdrawDisabled: true });
});

test("an account that isn't on the chain yet can see the representatives", async () => {
  await load('TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2');
  expect(state()).toMatchObject({ currentVotes: [], totalRemaining: 0, allowance: 0, lastWithdraw: 0 });
  expect(state().voteList).toHaveLength(30);
});

test('a search first suggests the official representative and those that the user votes for, finds others by name, and lists all when it ends', async () => {
  await load();
  dispatch(vote.addVote(first, 3));
  dispatch(vote.onSearch());
  // The set drops the duplicate if the official representative is also the first.
  expect(state().voteList.map(({ address }) => address)).toEqual([...new Set([ZEL_SR_ADDRESS, first])]);
  // Part of a name is enough, in capitals or not.
  await dispatch(vote.onSearching('PELO'));
  expect(state()).toMatchObject({ searchPreview: 'Results: 1', voteList: [{ address: ZEL_SR_ADDRESS }] });
  dispatch(vote.onSearch());
  expect(state().voteList).toHaveLength(30);
});
