/*
 * Runs the staking slice against a sandbox that stands in for the staking service and the TRON
 * node. Before each test, a new wallet, a fresh Redux store and a watched account are set up. The
 * tests steer single routes to chosen replies, dispatch the slice's thunks and then read the
 * state. Time matters twice: faked timeouts let reused responses expire, and a mocked clock drives
 * the one-minute limit on loading a stake.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox();
/**
 * Static imports would be hoisted and run before the sandbox has started, so the app's modules are
 * imported dynamically after it.
 */
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { ZEL_ADDRESS } = await import('@/config/tokens');
const { configureStore } = await import('./store');
const staking = await import('./slices/staking');

const WATCHED = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const SERVICE = '/zel-staking';

let own: string;
let store = configureStore();
/**
 * Reads the variable on each call, so it follows when a test replaces the store.
 */
const state = () => store.getState().staking;
const accountOf = (id: string, address = own) => staking.selectStakingAccount(store.getState(), id, address);
const tokenOf = (id: string) => {
  const token = state().stakingTokenList.find((one) => one.id === id);
  if (!token) throw new Error(`${id} can't be staked`);
  return token;
};

/** The app reuses the last responses of the staking service for two seconds. This function lets that time pass. */
const letResponsesExpire = () => vi.advanceTimersByTime(2_000);

/** Loads the tokens as the home screen does, and waits for their totals. */
async function loadTokens() {
  await store.dispatch(staking.loadTokenList());
  await vi.waitFor(() => expect(state().isLoadingTokens).toBe(false));
}

// Date stays real here, so a test can mock it separately. The faked timeouts also advance with
// real time, without which code that waits on them would hang.
beforeAll(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true }));
afterAll(() => void vi.useRealTimers());
beforeEach(async () => {
  letResponsesExpire();
  own = (await createNewWallet('482913', 'TRX')).TRX;
  store = configureStore();
  const watched = { address: WATCHED, name: 'Savings', type: ACCOUNT_TYPE.READONLY, family: COIN.TRX, hide: false };
  // The last test expects this account at place 1, behind the wallet's own account at place 0.
  await openAccountsStore().create({ id: `1-${WATCHED}`, ...watched, showOnHome: true, createdAt: Date.now() + 1000 });
});

test('the tokens that can be staked are listed with their last known totals, which leave out watched accounts', async () => {
  // The amount is in millionths: 2,500,000 is listed as 2.5.
  sandbox.steer(`POST ${SERVICE}/wallet`, new Reply(200, { [own]: { frozen: 2_500_000 } }));
  await loadTokens();
  expect(state().stakingTokenList).toMatchObject([
    { abbr: 'TRX', apr: 4.2, totalStaking: '0.00' },
    { abbr: 'ZEL', apr: 10, totalStaking: '2.5' },
  ]);
  expect(sandbox.requests(`POST ${SERVICE}/wallet`).at(-1)?.body).toEqual({ addresses: [own] });

  // The new store starts empty, so the 2.5 expected below can't come from the earlier state.
  store = configureStore();
  sandbox.steer(`POST ${SERVICE}/wallet`, new Reply(503, ''));
  await loadTokens();
  expect(tokenOf(ZEL_ADDRESS)).toMatchObject({ totalStaking: '2.5', totalNetworkStaking: '812,345,678' });

  store = configureStore();
  sandbox.steer(`GET ${SERVICE}/status`, new Reply(503, ''));
  // Without this, the status response from the previous load could be reused and the 503 would not
  // be seen.
  letResponsesExpire();
  await loadTokens();
  expect(state().stakingTokenList).toEqual([]);
});

test('a stake is loaded at most once a minute, unless the load is forced, and a failure keeps the known amounts', async () => {
  await loadTokens();
  const token = tokenOf(ZEL_ADDRESS);
  store.dispatch(staking.loadAccounts(token.id));
  expect(accountOf(token.id)).toMatchObject({ canStaking: false, error: false });
  // Listing the accounts creates the entry but no amounts; those come with loadAccountData.
  expect(accountOf(token.id)?.stakingBalance).toBeUndefined();

  let now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
  onTestFinished(() => clock.mockRestore());
  // 1,000,000,000 millionths are 1000 tokens, and a rate of 1000 means 10%. That yields 100 a
  // year, 100 / 365 = 0.273972 a day (cut, not rounded) and 30 days of it, 8.219178, a month.
  const stake = { frozen: 1_000_000_000, currentAPR: 1000 };
  sandbox.steer(`GET ${SERVICE}/wallet`, new Reply(200, { [own]: stake }));
  const isRead = async (milliseconds: number, options = {}) => {
    now += milliseconds;
    const load = store.dispatch(staking.loadAccountData(own, token, options));
    // Must be read before the await: a load that starts raises the counter synchronously, while a
    // skipped one leaves it at 0.
    const isLoading = state().isLoadingInfo > 0;
    await load;
    expect(state()).toMatchObject({ isLoadingInfo: 0, isLoadingInfoRefresh: false });
    return isLoading;
  };
  expect(await isRead(0)).toBe(true);
  expect(accountOf(token.id)).toMatchObject({
    canStaking: true,
    stakingBalance: '1000',
    balance: '40000',
    error: false,
    dailyEarnings: '0.273972',
    monthlyEarnings: '8.219178',
    yearlyEarnings: '100.000',
    canPayFees: { staking: true, claim: true, unfreeze: true, withdraw: true },
  });
  expect(await isRead(59_999)).toBe(false);
  // One more millisecond completes the 60,000 since the last real load, so the skipped call before
  // it did not restart the minute.
  expect(await isRead(1)).toBe(true);
  expect(await isRead(0, { force: true })).toBe(true);
  store.dispatch(staking.resetFetchTimestamp(token.id, own));
  expect(await isRead(0)).toBe(true);

  sandbox.steer('/node/tron', new Reply(503, ''));
  expect(await isRead(60_000)).toBe(true);
  expect(accountOf(token.id)).toMatchObject({ error: true, canStaking: false, stakingBalance: '1000', canPayFees: {} });
  sandbox.release('/node/tron');
  // No time has passed since the failure, yet the stake is read again: a failed load doesn't start
  // the one-minute wait.
  expect(await isRead(0)).toBe(true);
  expect(accountOf(token.id)?.error).toBe(false);
});

test('the selected account stays selected until it is hidden', () => {
  const choose = (address?: string) => {
    store.dispatch(staking.loadAccounts('1'));
    // Without an address, the current choice is kept if that account is still listed; otherwise
    // the first account is taken.
    store.dispatch(staking.changeAccount('1', address));
    return { address: state().currentAddress['1'], place: state().lastSelectedAccount };
  };
  expect(choose()).toEqual({ address: own, place: 0 });
  expect(choose(WATCHED)).toEqual({ address: WATCHED, place: 1 });
  expect(choose()).toEqual({ address: WATCHED, place: 1 });
  openAccountsStore().save({ id: `1-${WATCHED}`, hide: true });
  expect(choose()).toEqual({ address: own, place: 0 });
});
