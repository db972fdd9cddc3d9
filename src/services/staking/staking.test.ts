/*
 * Runs the staking operations of `ChainService` against a simulated chain, and checks both what
 * they return and what they leave on the chain. The tests share one sandbox, its clock and a timer
 * that mines blocks, but each test works with a newly funded account. To simulate failures, a test
 * steers a route to a faulty answer and, where the operation has to go on, releases it at a chosen
 * moment. The ZEL tests also replace the staking contract or pass stored data directly to the
 * function that reads it.
 */
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, RESOURCE } from '@wallet-sdk/coins';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { withFastTimers } from '../testing';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are imported dynamically because static imports would be evaluated before the
 * lines above, and so before `navigator` is stubbed and the sandbox has started.
 */
const { ChainService } = await import('../chains/ChainService');
const { VoteError, WithdrawError, getAvaliableUnfreezeTRX, getExpireTime } = await import('./trx');
const { readZelAccount } = await import('./zel');
const { walletSdk } = await import('@/wallet/sdk');
const { ZEL_BANKING_ADDRESS, ZEL_SR_ADDRESS, ZEL_TOKEN_ADDRESS } = await import('@/config/tokens');

const PIN = '482913';
/** An account that isn't the user's. */
const FRIEND = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
/**
 * The chain counts TRX in millionths, as bigints, while the service takes and returns amounts in
 * whole TRX.
 */
const TRX = 1_000_000n;
const DAY = 86_400_000;
/**
 * The wallet polls this route to learn whether a transaction was mined. A fault here leaves the
 * transaction on the chain but hides its outcome from the wallet.
 */
const OUTCOME = '/node/tron/wallet/gettransactioninfobyid';
const BROADCAST = '/node/tron/wallet/broadcasthex';

const { chains, clock } = sandbox;
const service = new ChainService(COIN.TRX);
const representative = chains.tron.witnesses.find((witness) => witness.address !== ZEL_SR_ADDRESS)?.address ?? '';
/** The user's account on the chain. Each test gets a new one. */
let account: ReturnType<typeof chains.tron.accounts.open>;
let address: string;
/**
 * Counts up across the tests and is used as the vault number, so that no test starts with the
 * stakes or votes of another one.
 */
let accounts = 0;

/**
 * Sets the chain's clock back by four days. So TRX that are frozen now can be unfrozen as soon as a test advances it to
 * the present.
 */
clock.set(Date.now() - 4 * DAY);

/** Mines a block every 20 milliseconds, so that the tests needn't wait for confirmations. */
const miner = setInterval(() => chains.mine(), 20);

beforeAll(() => walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`));
beforeEach(async () => {
  ({ address } = await walletSdk.addAccount(PIN, COIN.TRX, 0, { vaultNumber: accounts++ }));
  chains.fund('TRX', address, 1000n * TRX);
  account = chains.tron.accounts.open(address);
});
afterAll(() => clearInterval(miner));

/**
 * Tests compare this count before and after an operation to prove that no transaction was sent.
 */
const broadcasts = () => sandbox.requests(BROADCAST).length;

test('staked TRX vote for the representative, and the votes for others stay', async () => {
  await service.submitFreeze(PIN, { address, amount: '50', resource: RESOURCE.BANDWIDTH });
  await service.submitVotes(PIN, { address, votes: [{ [representative]: 50 }] });
  const request = { address, tokenID: '1', resource: RESOURCE.ENERGY };

  const sent = broadcasts();
  // One vote stands for one whole TRX, so a fraction has to be refused before anything is
  // broadcast.
  await expect(service.staking(PIN, { ...request, amount: '20.5' })).rejects.toThrow('round numbers');
  expect(broadcasts()).toBe(sent);

  const record = await service.staking(PIN, { ...request, amount: '20' });
  expect(record).toMatchObject({ type: 11, amount: 20, toAddress: address, assetId: '1', status: 2 });
  // The 50 earlier votes have to be sent again together with the 20 new ones, since a vote on TRON
  // replaces all votes that the account cast before.
  expect(account.votes).toEqual([
    { address: ZEL_SR_ADDRESS, count: 20 },
    { address: representative, count: 50 },
  ]);
  // If the node fails for a moment, staking has to continue. Otherwise the TRX would stay frozen without a vote.
  const before = broadcasts();
  const refuse = vi.fn(() => new Reply(502));
  // The route fails only once the new freeze has been broadcast. The fault is released after the
  // first refusal, so the wait doesn't reach the ten failures in a row that would end it.
  sandbox.steer(OUTCOME, () => (broadcasts() > before ? refuse() : undefined));
  const staked = service.staking(PIN, { ...request, amount: '5' });
  await vi.waitFor(() => expect(refuse).toHaveBeenCalled());
  sandbox.release();
  // The amount is the new total of votes for the wallet's representative, 20 + 5 = 25, and not
  // just the 5 TRX that were added.
  expect(await staked).toMatchObject({ amount: 25 });
  expect(await service.stakingBalance([address, FRIEND], '1')).toEqual([
    { address, stakingBalance: '25' },
    { address: FRIEND, stakingBalance: '0' },
  ]);
  // This account cast 25 + 50 = 75 votes, so a greater total shows that the votes of others are
  // included.
  expect(await service.totalNetworkStaking('1')).toBeGreaterThan(75);
});

// The two faults end the wait in different ways. The 502 answers throw at the tenth failure in a
// row. The empty answers count as successful requests without an id, so all 101 attempts are used
// up. With pauses of 500 ms that would take about 50 seconds, hence the fast timers.
test.each<[string, Fault]>([
  ['the node fails while the wallet waits for the freeze to be mined', new Reply(502)],
  ['the node never reports that the freeze was mined', new Reply(200, {})],
])('staking ends with a VoteError, because the TRX are frozen without a vote, if %s', async (_name, fault) => {
  sandbox.steer(OUTCOME, fault);
  const failure = await withFastTimers(() =>
    service.staking(PIN, { address, tokenID: '1', amount: '3' }).catch((error) => error),
  );
  expect(failure).toBeInstanceOf(VoteError);
  // The error carries the record of the freeze, so that the caller still knows about the
  // transaction that did succeed.
  expect(failure.frozen).toMatchObject({ amount: 3, status: 2 });
  expect(account.frozen).toMatchObject([{ amount: 3n * TRX }]);
});

// The votes have to be known before the freeze, because frozen TRX can't be released at once. In
// the last row only the node's account request fails, and staking still stops: the indexer's votes
// alone are not enough to build a new vote on.
test.each<[string, string, () => Fault]>([
  ['can not be fetched', 'GET /node/tron/api', () => new Reply(502)],
  // This answer doesn't contain the votes for other representatives. A new vote would replace them, so they would be
  // lost.
  ['are missing from the answer', 'GET /node/tron/api', () => new Reply(200, { address, balance: '7' })],
  ['are only known to the indexer', '/node/tron/wallet/getaccount', () => new Reply(502)],
])('nothing is frozen if the current votes %s', async (_name, route, answer) => {
  const sent = broadcasts();
  sandbox.steer(route, answer());
  const staked = withFastTimers(() => service.staking(PIN, { address, tokenID: '1', amount: '3' }));
  await expect(staked).rejects.toThrow('Could not update');
  expect(broadcasts()).toBe(sent);
});

test('staking ends with a VoteError if the votes can’t be read after the TRX were frozen', async () => {
  // The order of the faults matters. Blocking the outcome first holds the operation in its wait
  // after the freeze. Only then is the route for the votes broken, and the outcome released. If
  // the votes failed from the start, nothing would be frozen and the test would check another
  // case.
  sandbox.steer(OUTCOME, new Reply(502));
  // The handler is attached at once because the promise is awaited only later, and a rejection in
  // between would count as unhandled.
  const failure = service.staking(PIN, { address, tokenID: '1', amount: '3' }).catch((error) => error);
  await vi.waitFor(() => expect(account.frozen).toHaveLength(1));
  sandbox.steer('GET /node/tron/api', new Reply(502));
  sandbox.release(OUTCOME);
  expect(await withFastTimers(() => failure)).toBeInstanceOf(VoteError);
});

test('TRX that were frozen without a vote can still vote, and nothing more is frozen', async () => {
  // Asks the service anew each time. The value is the frozen TRX minus all votes, whoever they are
  // for: 3, then 3 - 1 = 2, and finally 3 - 3 = 0.
  const unused = async () => (await service.stakingInfo([address], '1'))[0]?.frozenWithoutVote;
  await service.submitFreeze(PIN, { address, amount: '3', resource: RESOURCE.ENERGY });
  expect(await unused()).toBe('3');
  await service.submitVotes(PIN, { address, votes: [{ [representative]: 1 }] });
  expect(await unused()).toBe('2');

  // A copy is needed, since the same array would equal itself even if the service had changed it.
  const frozen = structuredClone(account.frozen);
  const vote = { address, tokenID: '1', amount: '2', isFrozen: true };
  expect(await service.staking(PIN, vote)).toMatchObject({ type: 11, amount: 2 });
  const all = [
    { address: ZEL_SR_ADDRESS, count: 2 },
    { address: representative, count: 1 },
  ];
  expect(account).toMatchObject({ frozen, votes: all });
  expect(await unused()).toBe('0');
  // The user presses the button again on a screen that doesn't show the new vote yet.
  expect(await service.staking(PIN, vote)).toMatchObject({ amount: 2 });
  // All 3 frozen TRX already vote, so the repeated request must neither add votes nor freeze more
  // to make up for them.
  expect(account).toMatchObject({ frozen, votes: all });

  // Missing votes must not be read as zero votes. Otherwise all 3 TRX would be reported as frozen
  // without a vote.
  sandbox.steer('GET /node/tron/api', new Reply(200, { address, balance: '7' }));
  await expect(service.stakingInfo([address], '1')).rejects.toThrow('votes are missing');
});

test.each<[string, Fault]>([
  ['fails', new Reply(503)],
  ['hangs', 'hang'],
])('the stakes of all accounts are shown while every node %s', async (_name, fault) => {
  await service.submitFreeze(PIN, { address, amount: '3', resource: RESOURCE.ENERGY });
  await service.submitVotes(PIN, { address, votes: [{ [ZEL_SR_ADDRESS]: 2 }] });
  // The stake has to be set up before this line, because broadcasts go through the same path and
  // would fail as well.
  sandbox.steer('/node/tron/wallet', fault);
  const stakes = await withFastTimers(() => service.stakingBalance([address, FRIEND], '1'));
  expect(stakes.map(({ stakingBalance }) => stakingBalance)).toEqual(['2', '0']);
  const [info] = await withFastTimers(() => service.stakingInfo([address], '1'));
  expect(info).toMatchObject({ stakingBalance: '2', frozenWithoutVote: '1' });
});

test('a withdrawal that fails in part reports the transactions that were sent', async () => {
  await service.submitFreeze(PIN, { address, amount: '50', resource: RESOURCE.BANDWIDTH });
  await service.staking(PIN, { address, amount: '25', tokenID: '1', resource: RESOURCE.ENERGY });
  // The chain's clock started four days in the past, so this brings it to the present, where both
  // freezes have expired.
  clock.advance(4 * DAY);
  const [info] = await service.stakingInfo([address], '1');
  // Both freezes can be withdrawn, 50 + 25 = 75, but only the 25 TRX that vote for the wallet's
  // representative count as the stake.
  expect(info).toMatchObject({ canWithdraw: true, availableWithdraw: '75', stakingBalance: '25' });
  const [bandwidth, energy] = info?.especificInfo?.toUnfreezeList ?? [];
  if (!bandwidth || !energy) throw new Error('There is nothing to unfreeze');
  const withdraw = (...toUnfreezeList: (typeof energy)[]) =>
    service.stakingWithdraw(PIN, { address, tokenID: '1', especificInfo: { toUnfreezeList } });

  // Nothing was frozen for `FRIEND`, so the chain refuses the first entry. The second one is sent
  // nevertheless, and the error lists it in `sent`.
  const failure = await withdraw({ ...energy, delegateTo: FRIEND }, bandwidth).catch((error) => error);
  expect(failure).toBeInstanceOf(WithdrawError);
  expect(failure.message).toContain('no frozenBalance(ENERGY)');
  expect(failure.sent).toMatchObject([{ type: 12, amount: 50, toAddress: '' }]);

  // The refused entry changed nothing on the chain, so the energy can still be withdrawn with the
  // right receiver. After that nothing is left.
  expect(await withdraw(energy)).toMatchObject([{ amount: 25 }]);
  expect((await service.stakingInfo([address], '1'))[0]).toMatchObject({ canWithdraw: false, canWithdrawTimestamp: 0 });
});

test.each(['stakingClaim', 'stakingUnfreeze', 'stakingWithdraw'] as const)(
  'ZEL: a %s that the contract would refuse is never sent, so it costs nothing',
  async (operation) => {
    const sent = broadcasts();
    // The new account has no ZEL stake, so the contract has nothing to claim, unfreeze or withdraw
    // for it. The refusal has to be noticed before the broadcast, as a failed call on the chain
    // can still cost fees.
    const refusal = service[operation](PIN, { address, tokenID: ZEL_TOKEN_ADDRESS });
    await expect(refusal).rejects.toThrow('The staking contract refuses');
    expect(broadcasts()).toBe(sent);
  },
);

test('frozen TRX can be withdrawn after their time, including those frozen for other accounts', () => {
  const past = Date.now() - 5000;
  const later = Date.now() + DAY;
  const list = [
    { type: 'ENERGY', amount: 5_000_000, freezeExpire: past + 1 },
    { type: 'BANDWIDTH', amount: 9_000_000, freezeExpire: later },
    { type: 'BANDWIDTH', amount: 2_000_000, freezeExpire: past, delegateTo: FRIEND },
    { type: 'POWER', amount: 1, freezeExpire: 1 },
  ];
  // The amounts are converted from millionths, and 5 + 2 = 7 TRX are available. The timestamp is
  // the earliest among the listed entries. The POWER entry is ignored, or its time of 1 would be
  // the earliest.
  expect(getAvaliableUnfreezeTRX(list, address)).toEqual({
    toUnfreezeList: [
      { resource: 'ENERGY', amount: '5', delegateTo: address, address, time: past + 1 },
      { resource: 'BANDWIDTH', amount: '2', delegateTo: FRIEND, address, time: past },
    ],
    availableWithdraw: '7',
    canWithdrawTimestamp: past,
  });
});

test('a TRX stake has to be loaded again when more of it can be withdrawn', async () => {
  const later = Date.now() + DAY;
  // The stakes are written straight to the chain's account so that the test can choose when they
  // expire. The first has expired long ago, so the next change is the expiry of the second.
  account.frozen = [
    { resource: 'ENERGY', amount: 5n * TRX, expires: 1 },
    { resource: 'BANDWIDTH', amount: 9n * TRX, expires: later },
  ];
  const [info] = await service.stakingInfo([address], '1');
  expect(info).toMatchObject({ availableWithdraw: '5', nextChangeTimestamp: later });
});

// A plain minimum would return 0 for 0 and 5, which would hide the only real time.
test.each([
  [0, 5, 5],
  [7, 5, 5],
  [3, 5, 3],
  [3, 0, 3],
])('the earlier one of the times %i and %i is %i, because 0 means that there is no time', (one, other, earlier) => {
  expect(getExpireTime(one, other)).toBe(earlier);
});

/**
 * Installs a staking contract that accepts every call, until the end of the test. Returns a list to which the calls are
 * added.
 */
function openContract() {
  const calls: string[] = [];
  const original = chains.tron.contracts.get(ZEL_BANKING_ADDRESS);
  if (!original) throw new Error('The chain has no staking contract');
  // Registered before the contract is replaced, so that the original comes back even if the test
  // fails.
  onTestFinished(() => void chains.tron.contracts.set(ZEL_BANKING_ADDRESS, original));
  chains.tron.contracts.set(ZEL_BANKING_ADDRESS, {
    name: 'Staking',
    // Only `apply` adds to the list. Evaluating a call without applying it leaves no trace there.
    call: ({ data }) => ({
      output: '0x',
      transfers: [],
      gas: 1000,
      method: data,
      values: [],
      apply: () => void calls.push(data),
    }),
  });
  return calls;
}

const stakeZel = () =>
  withFastTimers(() => service.staking(PIN, { address, tokenID: ZEL_TOKEN_ADDRESS, amount: '1.2345675' }));

test('ZEL is not frozen if the approval failed', async () => {
  const calls = openContract();
  // The id and the receipt make this a complete answer, so the wait ends at once with "failed".
  // The empty list of calls then shows that the staking contract was never reached.
  sandbox.steer(OUTCOME, new Reply(200, { id: 'x', receipt: { result: 'REVERT' } }));
  await expect(stakeZel()).rejects.toThrow('Aprove error');
  expect(calls).toEqual([]);
});

// Without a steered outcome, the approval is mined normally. With empty answers its outcome stays
// unknown, and staking goes on, because the approval may still be mined. Only a failure that was
// reported stops it.
test.each([
  ['after the approval was mined', undefined],
  ['even if the node never reports that the approval was mined', new Reply(200, {})],
])('ZEL is frozen %s', async (_name, outcome) => {
  const calls = openContract();
  if (outcome) sandbox.steer(OUTCOME, outcome);
  // The record keeps the amount as it was entered. What the contract received is read from the
  // last 64 hex digits of the call, which hold one 32-byte number.
  expect(await stakeZel()).toMatchObject({ assetName: 'ZEL', type: 11, amount: 1.2345675, toAddress: address });
  // The amount has seven decimals, but ZEL has only six. So the amount is rounded, in this case up.
  expect(calls.map((data) => Number.parseInt(data.slice(-64), 16))).toEqual([1_234_568]);
});

const NOW = 1_900_000_000_000;
/**
 * Stored times are in seconds, but the results are in milliseconds: `second + 5` becomes `NOW +
 * 5000`.
 */
const second = NOW / 1000;

// Each row overrides parts of a base account and names only the fields that matter to it. `apr` is
// the rate offered now, in percent, while the stored 1500 stands for 15, so 20 makes the account's
// rate an old one. In the row with unfrozen ZEL, 1 + 2_500_000 millionths give 2.500001.
test.each<[string, { changes?: object; apr?: number; expected: object }]>([
  [
    "the result contains the stake, the rewards and the account's interest rate",
    {
      expected: { stakingBalance: '100', currentInterest: '2.5', addressApr: 15 },
    },
  ],
  [
    'before anything is due, the user can stake more, but not claim or unfreeze',
    {
      expected: { isOldApr: false, canStaking: true, canClaim: false, canUnfreeze: false },
    },
  ],
  [
    'an account whose stake earns an older rate can not stake more',
    {
      apr: 20,
      expected: { isOldApr: true, canStaking: false },
    },
  ],
  [
    'an account without a stake can stake, whatever its last rate was',
    {
      changes: { frozen: 0 },
      apr: 20,
      expected: { isOldApr: false, canStaking: true },
    },
  ],
  [
    'rewards can be claimed when they are due',
    {
      changes: { claimAvailableOn: second - 1 },
      expected: { canClaim: true, availableClaim: '2.5' },
    },
  ],
  [
    'if unfrozen ZEL can be withdrawn, the rewards are withdrawn with them instead of being claimed',
    {
      changes: { claimAvailableOn: second - 1, unfrozen: 1, availableOn: second },
      expected: {
        canClaim: false,
        nextClaimTimestamp: 0,
        canStaking: false,
        canWithdraw: true,
        availableWithdraw: '2.500001',
      },
    },
  ],
  [
    'the stake has to be loaded again at the first time that is still to come',
    {
      changes: { claimAvailableOn: second - 1, availableOn: second + 9, unfreezeAvailableOn: second + 5 },
      expected: { nextChangeTimestamp: NOW + 5000 },
    },
  ],
  [
    'a time in the far future means that there is nothing to withdraw',
    {
      changes: { availableOn: 2_000_000_000 },
      expected: { canWithdraw: false, canWithdrawTimestamp: 0 },
    },
  ],
])('ZEL: %s', (_name, { changes, apr = 15, expected }) => {
  // `changes` is spread last so that it wins over the base values. Amounts are in millionths, so
  // 100_000_000 is a stake of 100 ZEL.
  const stored = { frozen: 100_000_000, unfrozen: 0, interest: 2_500_000, currentAPR: 1500, ...changes };
  expect(readZelAccount(stored, apr, NOW)).toMatchObject(expected);
});

test('a failed request for ZEL stakes is repeated once, and an unreadable answer is an error instead of an empty stake', async () => {
  // The `&` in the second address checks that addresses are encoded in the query. Otherwise it
  // would split the parameter.
  const ask = () => service.stakingInfo([address, 'a&b'], ZEL_TOKEN_ADDRESS);
  const before = sandbox.requests('/zel-staking').length;
  sandbox.steer('/zel-staking', new Reply(200, 'busy'));
  const asked = ask();
  // Waits for the first request to be made before the answer is replaced, so that it is the
  // repeated request that gets the readable one.
  await vi.waitFor(() => expect(sandbox.requests('/zel-staking')).toHaveLength(before + 1));
  sandbox.steer('/zel-staking', new Reply(200, { [address]: { frozen: 3_000_000 } }));
  expect((await asked).map(({ stakingBalance }) => stakingBalance)).toEqual(['3', '0']);
  expect(sandbox.requests('/zel-staking').at(-1)?.query.getAll('addr')).toEqual([address, 'a&b']);
  // An address that the answer doesn't contain is left out here, whereas `stakingInfo` above
  // reports it with a stake of 0.
  expect(await service.stakingBalance([address, FRIEND], ZEL_TOKEN_ADDRESS)).toEqual([
    { address, stakingBalance: '3' },
  ]);
  // This answer stays in place, so the repeated request fails too and the error reaches the
  // caller.
  sandbox.steer('/zel-staking', new Reply(200, 'busy'));
  await expect(withFastTimers(ask)).rejects.toThrow("can't be read");
});

test('staking refuses other tokens, and operations that TRX doesn’t support', async () => {
  // TRX can be staked but has no rewards to claim through this operation, so the token is refused
  // here although other operations accept it.
  await expect(service.stakingClaim(PIN, { address, tokenID: '1' })).rejects.toThrow('unsupported token: 1');
  await expect(service.stakingInfo([address], '1002000')).rejects.toThrow('unsupported token: 1002000');
});
