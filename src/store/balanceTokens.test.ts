import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { afterAll, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { configureStore } = await import('./store');
const { setSelectedAsset, changeCurrentAddress } = await import('./slices/assetControl');
const { loadTokens } = await import('./slices/balanceTokens');
const { RUX_ADDRESS, ZBTC_ADDRESS } = await import('@/config/tokens');

const [TRON, SAVINGS] = ['TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE', 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2'];

afterAll(() => sandbox.close());

test("TRON's tokens with and without a contract show what the account holds, and never another account's amounts", async () => {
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
  await dispatch(loadTokens());
  expect(getState().balanceTokens).toMatchObject({ error: true, loading: false });
  expect(shown(), 'nobody knows').toEqual(['-.--', '-.--']);
});
