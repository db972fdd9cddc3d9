/*
 * Checks the staking flow against a simulated TRON node: how often it broadcasts, which outcome it
 * reports and whether it asks to return to the account. Every test starts with a new, funded
 * wallet, whose address the helpers and orders share through one variable. The withdrawal tests
 * first put frozen amounts on the chain, then confirm an order through `withdraw`. Steered replies
 * leave broadcasts unanswered, and broadcasts are counted relative to an earlier count.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { speedUpTimers } from '@/services/testing';
import type { StakingToken } from '@/store/slices/staking';

vi.stubGlobal('navigator', { onLine: true });
/**
 * The modules below are imported dynamically because static imports run before any statement here.
 * Imported statically, they would load before `navigator` is stubbed and the sandbox has started.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { typePins } = await import('@/navigation/testing');
const { createStaking } = await import('./stakingFlow');
const { createNewWallet } = await import('@/wallet/testing');
const { store } = await import('@/store/store');

const PIN = '482913';
const TRX = 1_000_000n;
const BROADCAST = '/node/tron/wallet/broadcasthex';
const { chains } = sandbox;
const token = { id: String(COIN.TRX), family: COIN.TRX, abbr: 'TRX', precision: 6 } as StakingToken;
let address: string;

beforeAll(speedUpTimers);
typePins(PIN);
beforeEach(async () => {
  address = (await createNewWallet(PIN, 'TRX')).TRX;
  chains.fund('TRX', address, 1000n * TRX);
});

const broadcasts = () => sandbox.requests(BROADCAST).length;

/** Freezes these amounts, in TRX, for the two resources. Their lock time is over, so they can be withdrawn. */
function freeze(energy: bigint, bandwidth: bigint) {
  const account = chains.tron.account(address);
  if (!account) throw new Error('The account is not on the chain');
  const entry = { expires: sandbox.clock.now() - 1 };
  account.frozen = [
    { ...entry, resource: 'ENERGY', amount: energy * TRX },
    { ...entry, resource: 'BANDWIDTH', amount: bandwidth * TRX },
  ];
  // This is the chain's own object, so a test sees in `account.frozen` what a later withdrawal has
  // removed.
  return account;
}

/**
 * Confirms the withdrawal three times: twice at the start, and once after the result has arrived. The withdrawal must
 * still be sent only once.
 */
async function withdraw(...entries: ['ENERGY' | 'BANDWIDTH', string][]) {
  const onOutcome = vi.fn();
  const onReturn = vi.fn();
  const staking = createStaking({ dispatch: store.dispatch, onOutcome, onReturn });
  const close = staking.open();
  const common = { delegateTo: address, address, time: 0 };
  const toUnfreezeList = entries.map(([resource, amount]) => ({ ...common, resource, amount }));
  const order = {
    token,
    address,
    operation: 'stakingWithdraw',
    request: { especificInfo: { toUnfreezeList } },
  } as const;
  const before = broadcasts();
  staking.confirm(order);
  staking.confirm(order);
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalled());
  await staking.confirm(order);
  return {
    staking,
    close,
    onReturn,
    outcome: onOutcome.mock.lastCall?.[0],
    // Counts at the moment of the call, so a repeated broadcast that follows the outcome is still
    // noticed.
    sent: () => broadcasts() - before,
    onOutcome,
  };
}

test("a withdrawal that is confirmed several times is sent once, and then the account's screen comes back", async () => {
  const account = freeze(20n, 30n);
  const { staking, onReturn, onOutcome, outcome, sent } = await withdraw(['ENERGY', '20']);
  expect(outcome).toMatchObject({ total: 1, totalFailed: 0, isUnconfirmed: false });
  await vi.waitFor(() => expect(onReturn).toHaveBeenCalled());
  expect(account.frozen).toMatchObject([{ resource: 'BANDWIDTH' }]);
  expect(sent()).toBe(1);
  expect(onOutcome).toHaveBeenCalledOnce();
  expect(staking.get()).toBe('sending');
});

test('a withdrawal of which one part fails reports the missing amount, and is not sent again', async () => {
  const account = freeze(20n, 30n);
  // The chain now has no frozen energy, but the order still asks for it. Requested are 20 + 30 =
  // 50 TRX and 30 are sent, so 20 are reported missing and 2 - 1 = 1 part as failed.
  account.frozen = account.frozen.slice(1);
  const { staking, close, onReturn, outcome, sent } = await withdraw(['ENERGY', '20'], ['BANDWIDTH', '30']);
  close();
  expect(outcome).toMatchObject({ total: 2, totalFailed: 1, message: expect.stringMatching(/^20 TRX/) });
  // Longer than the 2000 ms after which the flow would call `onReturn`. Otherwise the last check
  // could pass merely because the timer is still waiting.
  await vi.advanceTimersByTimeAsync(3000);
  expect(sent(), 'each part of the withdrawal was sent once').toBe(2);
  expect(staking.get()).toBe('failed');
  // The user has left the screen, so the app must not navigate any more.
  expect(onReturn).not.toHaveBeenCalled();
});

test.each<[string, ['ENERGY' | 'BANDWIDTH', string][], object]>([
  [
    'a withdrawal whose broadcast gets no answer is shown as unconfirmed, not as failed',
    [['ENERGY', '20']],
    { totalFailed: 0 },
  ],
  [
    'while one part of a withdrawal is unconfirmed, the next part is not sent, and the user sees that',
    [
      ['ENERGY', '20'],
      ['BANDWIDTH', '30'],
    ],
    { totalFailed: 1, message: expect.stringMatching(/^30 TRX/) },
  ],
])('%s', async (_name, entries, told) => {
  const account = freeze(20n, 30n);
  sandbox.steer(BROADCAST, new Reply(503));
  const { outcome } = await withdraw(...entries);
  expect(outcome).toMatchObject({ isUnconfirmed: true, ...told });
  sandbox.release();
  // Once released, the unanswered withdrawal takes effect on the chain after all. The bandwidth
  // stays in both cases: the first doesn't request it, and the second doesn't send it.
  await vi.waitFor(() => expect(account.frozen).toMatchObject([{ resource: 'BANDWIDTH' }]));
});

test.each([
  ['if the freeze gets no answer, the result does not say that the TRX are frozen', 0, undefined],
  ['if only the vote gets no answer, the result says that the TRX are frozen', 1, expect.stringMatching(/are frozen/)],
])('staking: %s', async (_name, answered, reason) => {
  const before = broadcasts();
  // With `answered` = 0, the first broadcast makes 1 > 0 and gets the 503. With 1, the freeze
  // passes because 1 > 1 is false, and the vote gets the 503 because 2 > 1.
  sandbox.steer(BROADCAST, () => (broadcasts() - before > answered ? new Reply(503) : undefined));
  const onOutcome = vi.fn();
  const staking = createStaking({ dispatch: store.dispatch, onOutcome, onReturn: vi.fn() });
  staking.confirm({ token, address, operation: 'staking', request: { amount: '40' } });
  await vi.waitFor(() => expect(broadcasts()).toBeGreaterThan(before));
  // The vote is sent only after the TRX are frozen, so the freeze has to be mined before the flow
  // can go on.
  chains.mine();
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalled());
  expect(onOutcome.mock.lastCall?.[0]).toMatchObject({ isUnconfirmed: true, reason });
});
