/** Compares the total on the home screen with the back end's own figures. */
import { startWalletSandbox } from '@sandbox/testing';
import type { Ticker } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
await startWalletSandbox();
const { getSecretsController } = await import('@/wallet/secretsController');
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { ApiClient } = await import('@/services/api/ApiClient');
const { configureStore } = await import('./store');
const { toggleHideAccount } = await import('./slices/addressbook');
const { fetchPortfolio, resetPortfolioTimer } = await import('./slices/portfolio');
const { setCurrency } = await import('./slices/globals');

const PIN = '482913';
let own: Record<Ticker, string>;
let { dispatch, getState } = configureStore();

beforeEach(async () => {
  own = await createNewWallet(PIN);
  ({ dispatch, getState } = configureStore());
});

const nothing = () => {};
/** Hides the account on ETH, or shows it again. */
const toggle = () => dispatch(toggleHideAccount({ address: own.ETH, family: 3 }));
async function addAccount() {
  const account = { accountName: 'Savings', coin: 2, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await (await getSecretsController()).addAccount(PIN, { ...account, createdAt: Date.now() });
  dispatch(resetPortfolioTimer());
}

test.each([
  ['USD', 'an account is hidden', nothing, toggle],
  ['EUR', 'an account is added', nothing, addAccount],
  ['BRL', 'an account is shown again', toggle, toggle],
])('the total in %s is right although %s while it loads', async (currency, _, prepare, change) => {
  await prepare();
  dispatch(setCurrency(currency));
  await dispatch(fetchPortfolio({ forceUpdate: true }));
  const before = getState().portfolio.total;
  const loading = dispatch(fetchPortfolio({ forceUpdate: true }));
  await change();
  await loading;
  // The home screen is refreshed in the same way when the user returns to it.
  await dispatch(fetchPortfolio());
  const figures = await ApiClient.fetchPortfolio(openAccountsStore().allPortfolioAssets().records, currency);
  const total = BigNumber.sum(...figures.map(({ totalUsd }) => totalUsd)).toNumber();
  expect(total).toBeGreaterThan(0);
  // The totals can differ slightly. The wallet calculates the value of ZEL itself, because it adds the staked ZEL, and
  // the price of ZEL is rounded.
  expect(getState().portfolio.total / total).toBeCloseTo(1, 5);
  expect(getState().portfolio.total).not.toBe(before);
});
