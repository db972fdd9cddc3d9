/** Compares the total on the home screen with the back end's own figures. */
import { startWalletSandbox } from '@sandbox/testing';
import { BigNumber } from 'bignumber.js';
import { beforeAll, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
await startWalletSandbox();
const { getSecretsController } = await import('@/wallet/secretsController');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { ApiClient } = await import('@/services/api/ApiClient');
const { configureStore } = await import('./store');
const { toggleHideAccount } = await import('./slices/addressbook');
const { fetchPortfolio, resetPortfolioTimer } = await import('./slices/portfolio');
const { setCurrency } = await import('./slices/globals');

const PIN = '482913';
const ETHER = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const { dispatch, getState } = configureStore();

beforeAll(async () => {
  await (await getSecretsController()).restoreDefaultAccounts(PIN, `${'abandon '.repeat(11)}about`);
});

const hide = () => dispatch(toggleHideAccount({ address: ETHER, family: 3 }));
async function addAccount() {
  const account = { accountName: 'Savings', coin: 2, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await (await getSecretsController()).addAccount(PIN, { ...account, createdAt: Date.now() });
  dispatch(resetPortfolioTimer());
}

test.each([
  ['USD', 'an account is hidden', hide],
  ['EUR', 'an account is added', addAccount],
  ['BRL', 'an account is shown again', hide],
])('the total in %s is right although %s while it loads', async (currency, _, change) => {
  dispatch(setCurrency(currency));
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
