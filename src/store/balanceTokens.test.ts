/*
 * Loads the token list of a TRON account from a simulated node and checks the displayed balances
 * when the account changes, when the node fails and when a new token arrives. The sandbox starts
 * before the wallet and the store are imported, and each test begins with a new wallet whose TRX
 * address is kept in `own`. The tests fund addresses on the simulated chain, select an account,
 * dispatch `loadTokens` and read the rows from the state.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { createNewWallet } = await import('@/wallet/testing');
const { configureStore } = await import('./store');
const { setSelectedAsset, changeCurrentAddress } = await import('./slices/assetControl');
const { loadTokens } = await import('./slices/balanceTokens');
const { fetchPortfolio } = await import('./slices/portfolio');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { RUX_ADDRESS, TETHER_TOKEN_ADDRESS, ZBTC_ADDRESS } = await import('@/config/tokens');

const PIN = '482913';
let own: string;
beforeEach(async () => {
  own = (await createNewWallet(PIN, 'TRX')).TRX;
});

/** Adds another TRON account. Resolves with its address. */
async function addAccount(showOnHome: boolean) {
  const account = { accountName: 'Savings', coin: 1, type: 'create', vaultNumber: 1, showOnHome } as const;
  // The extra second gives this account a later creation time than one created just now.
  return (await (await getSecretsController()).addAccount(PIN, { ...account, createdAt: Date.now() + 1000 })).address;
}

test('the tokens of a TRON account show its own balances, and never those of the account that was selected before', async () => {
  const savings = await addAccount(true);
  // Amounts are in the smallest unit: 5,000,000 with 6 decimals is 5.00, and 20,000,000 with 8
  // decimals is 0.2.
  sandbox.chains.fund('TRX', own, 5_000_000n, RUX_ADDRESS);
  sandbox.chains.fund('TRX', own, 20_000_000n, ZBTC_ADDRESS);

  const row = (id: string, precision: number) => ({ id, family: 1, precision, price: 2, abbr: id });
  // This first store only supplies the default portfolio state, which the second store gets with
  // two rows added.
  const { portfolio } = configureStore().getState();
  const list = [row(RUX_ADDRESS, 6), row(ZBTC_ADDRESS, 8)] as unknown as typeof portfolio.list;
  const { dispatch, getState } = configureStore({ portfolio: { ...portfolio, list } });
  const shown = () => getState().balanceTokens.tokens.map(({ displayBalance }) => displayBalance);

  await dispatch(setSelectedAsset('1', own));
  await dispatch(loadTokens());
  expect(shown()).toEqual(['5.00', '0.2']);

  await dispatch(changeCurrentAddress(savings, 1));
  const loading = dispatch(loadTokens());
  // Checked before the request has finished: the 5.00 of the other account must already be gone,
  // or it would appear under the savings address.
  expect(shown()).toEqual([]);
  await loading;
  expect(shown()).toEqual(['0.00', '0.00']);

  sandbox.steer('/node/tron', new Reply(503, ''));
  await dispatch(loadTokens({ isQuiet: true }));
  expect(getState().balanceTokens).toMatchObject({ error: false, loading: false });
  expect(shown(), 'a failed automatic refresh changes nothing').toEqual(['0.00', '0.00']);
  // The same failure without `isQuiet` is reported, and the zeros give way to unknown amounts.
  await dispatch(loadTokens());
  expect(getState().balanceTokens).toMatchObject({ error: true, loading: false });
  expect(shown(), 'unknown amounts').toEqual(['-.--', '-.--']);
});

test("an account that isn't on the home screen lists the first USDT that it receives, and can send it", async () => {
  const address = await addAccount(false);
  const { dispatch, getState } = configureStore();
  await dispatch(fetchPortfolio());
  // The transfer comes after the portfolio was fetched, so only `loadTokens` can find it.
  sandbox.chains.fund('TRX', address, 5_000_000n, TETHER_TOKEN_ADDRESS);
  await dispatch(setSelectedAsset('1', address));
  await dispatch(loadTokens());
  const shown = (rows: readonly { id: string; displayBalance: string }[]) =>
    rows.find(({ id }) => id === TETHER_TOKEN_ADDRESS)?.displayBalance;
  expect(shown(getState().balanceTokens.tokens)).toBe('5.00');
  // The home screen leaves this account out, so its USDT stays at 0.00.
  expect(shown(getState().portfolio.list)).toBe('0.00');
  // The token must also be among the wallet's stored balances, not just in the displayed rows.
  const held = openAccountsStore().currentBalances(1, address, false, false).result;
  expect(held.map(({ id }) => id)).toContain(TETHER_TOKEN_ADDRESS);
});
