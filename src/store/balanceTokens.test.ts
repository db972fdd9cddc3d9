import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { configureStore } = await import('./store');
const { setSelectedAsset, changeCurrentAddress } = await import('./slices/assetControl');
const { loadTokens } = await import('./slices/balanceTokens');
const { fetchPortfolio } = await import('./slices/portfolio');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { RUX_ADDRESS, TETHER_TOKEN_ADDRESS, ZBTC_ADDRESS } = await import('@/config/tokens');

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const SAVINGS = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

test('the tokens of a TRON account show its own balances, and never those of the account that was selected before', async () => {
  const controller = await getSecretsController();
  await controller.restoreDefaultAccounts('482913', `${'abandon '.repeat(11)}about`);
  const savings = {
    accountName: 'Savings',
    coin: 1,
    type: 'create',
    vaultNumber: 1,
    showOnHome: true,
    createdAt: 2,
  } as const;
  await controller.addAccount('482913', savings);
  sandbox.chains.fund('TRX', TRON, 5_000_000n, RUX_ADDRESS);
  sandbox.chains.fund('TRX', TRON, 20_000_000n, ZBTC_ADDRESS);

  const row = (id: string, precision: number) => ({ id, family: 1, precision, price: 2, abbr: id });
  const { portfolio } = configureStore().getState();
  const list = [row(RUX_ADDRESS, 6), row(ZBTC_ADDRESS, 8)] as unknown as typeof portfolio.list;
  const { dispatch, getState } = configureStore({ portfolio: { ...portfolio, list } });
  const shown = () => getState().balanceTokens.tokens.map(({ displayBalance }) => displayBalance);

  await dispatch(setSelectedAsset('1', TRON));
  await dispatch(loadTokens());
  expect(shown()).toEqual(['5.00', '0.2']);

  await dispatch(changeCurrentAddress(SAVINGS, 1));
  const loading = dispatch(loadTokens());
  expect(shown()).toEqual([]);
  await loading;
  expect(shown()).toEqual(['0.00', '0.00']);

  sandbox.steer('/node/tron', new Reply(503, ''));
  await dispatch(loadTokens({ isQuiet: true }));
  expect(getState().balanceTokens).toMatchObject({ error: false, loading: false });
  expect(shown(), 'a failed automatic refresh changes nothing').toEqual(['0.00', '0.00']);
  await dispatch(loadTokens());
  expect(getState().balanceTokens).toMatchObject({ error: true, loading: false });
  expect(shown(), 'unknown amounts').toEqual(['-.--', '-.--']);
});

test("an account that isn't on the home screen lists the first USDT that it receives, and can send it", async () => {
  const account = { accountName: 'Aside', coin: 1, type: 'create', vaultNumber: 2, showOnHome: false } as const;
  await (await getSecretsController()).addAccount('482913', { ...account, createdAt: 3 });
  const store = openAccountsStore();
  const { address = '' } = store.filterByFamily(1, false).records[0] ?? {};
  const { dispatch, getState } = configureStore();
  await dispatch(fetchPortfolio());
  sandbox.chains.fund('TRX', address, 5_000_000n, TETHER_TOKEN_ADDRESS);
  await dispatch(setSelectedAsset('1', address));
  await dispatch(loadTokens());
  const shown = (rows: readonly { id: string; displayBalance: string }[]) =>
    rows.find(({ id }) => id === TETHER_TOKEN_ADDRESS)?.displayBalance;
  expect([shown(getState().balanceTokens.tokens), shown(getState().portfolio.list)]).toEqual(['5.00', '0.00']);
  const held = store.currentBalances(1, address, false, false).result;
  expect(held.map(({ id }) => id)).toContain(TETHER_TOKEN_ADDRESS);
});
