import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeAll, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { ApiClient } = await import('@/services/api/ApiClient');
const { START_TIME_LIMIT } = await import('@/utils/time');
const { configureStore } = await import('./store');
const { setSelectedAsset } = await import('./slices/assetControl');
const { loadTokens } = await import('./slices/balanceTokens');
const { fetchPortfolio, loadPortfolio } = await import('./slices/portfolio');
const { toggleVisible } = await import('./slices/portfolioFilter');
const { savePublishedTokensWithBalance } = await import('./slices/restore');

const PIN = '482913';
const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const ETHER = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const USDT_ON_ETH = '0xdac17f958d2ee523a2206206994597c13d831ec7';
const USDT_ON_BSC = '0x55d398326f99059ff775485246999027b3197955';

const { dispatch, getState } = configureStore();
const look = () => dispatch(fetchPortfolio({ forceUpdate: true }));
const shown = (id: string) => getState().portfolio.list.find((row) => row.id === id)?.amount;
const pathsSince = (count: number) =>
  sandbox
    .requests('/wallet')
    .slice(count)
    .map(({ path }) => path.replace(/\?.*/, ''));

/** Adds a token on ETH to the published list that has the same address as USDT on BSC. */
const { fetchSearchTokens } = ApiClient;
vi.spyOn(ApiClient, 'fetchSearchTokens').mockImplementation(async (text) =>
  (await fetchSearchTokens(text)).flatMap((token) =>
    token.id_token.toLowerCase() === USDT_ON_BSC ? [{ ...token, blockchain_id: 3 }, token] : token,
  ),
);

beforeAll(async () => {
  await (await getSecretsController()).restoreDefaultAccounts(PIN, `${'abandon '.repeat(11)}about`);
});

test('a restored wallet shows its total after five seconds, even if the token list never arrives', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  sandbox.steer('/wallet/tokens', 'hang');
  dispatch(savePublishedTokensWithBalance());
  await vi.advanceTimersByTimeAsync(START_TIME_LIMIT);
  await vi.waitFor(() => expect(getState().portfolio.isTotalKnown).toBe(true), 3_000);
  await vi.advanceTimersByTimeAsync(60_000);
  vi.useRealTimers();
  sandbox.release();
});

test('tokens of a restored wallet are found later if the back end was down at first', async () => {
  sandbox.chains.fund('TRX', TRON, 3_500_000_000n, USDT);
  for (const path of ['/wallet/tokens', '/wallet/portfolio']) {
    sandbox.steer(path, new Reply(503));
    await dispatch(savePublishedTokensWithBalance());
    expect(shown(USDT)).toBeUndefined();
    sandbox.release();
  }
  await look();
  expect(shown(USDT)).toBe(3500);
});

test('a token that is received for the first time appears at the next refresh of the home screen, without additional requests', async () => {
  await look();
  const asked = sandbox.requests('/wallet').length;
  // Stores the token in the same way as the swap screen, which does so when it reads the token's balance.
  await openAccountsStore()
    .getBalancesController(ETHER, 3)
    .save({ id: USDT_ON_ETH, name: 'Tether USD', abbr: 'USDT', precision: 6, balance: '0' }, null, false, true);
  await look();
  expect(shown(USDT_ON_ETH)).toBeUndefined();
  sandbox.chains.fund('ETH', ETHER, 1_500_000_000n, USDT_ON_ETH);
  await look();
  expect(shown(USDT_ON_ETH)).toBe(1500);
  expect(pathsSince(asked)).toEqual(['/wallet/portfolio', '/wallet/portfolio']);
});

/** Deletes a token and its balances, so that the next payment is the first one that the wallet receives. */
function forget(id: string) {
  const { db } = openAccountsStore();
  const isOfToken = ({ asset }: { asset: { id: string } | null }) => asset?.id === id;
  db.write(() => {
    for (const type of ['Balance', 'Snapshot'] as const) db.delete(db.objects(type).records.filter(isOfToken));
    db.delete(db.objects('Asset').filtered('id == $0', id));
  });
}

test('a received token appears with its own chain, although another chain has a token at the same address', async () => {
  forget(USDT_ON_BSC);
  sandbox.chains.fund('BSC', ETHER, 5n * 10n ** 18n, USDT_ON_BSC);
  await look();
  expect(getState().portfolio.list.find(({ id }) => id === USDT_ON_BSC)).toMatchObject({ family: 26, amount: 5 });
});

test('a token that arrives while its chain is open is listed there and on the home screen', async () => {
  forget(USDT_ON_BSC);
  const before = Number(sandbox.chains.balance('BSC', ETHER, USDT_ON_BSC) / 10n ** 18n);
  sandbox.chains.fund('BSC', ETHER, 5n * 10n ** 18n, USDT_ON_BSC);
  await dispatch(setSelectedAsset('26', ETHER));
  await dispatch(loadTokens());
  expect(getState().balanceTokens.tokens).toMatchObject([{ id: USDT_ON_BSC, family: 26, amount: before + 5 }]);
  expect(shown(USDT_ON_BSC)).toBe(before + 5);
});

test('a token that the user has hidden stays hidden when more of it arrives or an account is added', async () => {
  await dispatch(toggleVisible(USDT, false));
  await dispatch(toggleVisible('1', false));
  const controller = await getSecretsController();
  const account = { accountName: 'Savings', coin: 1, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await controller.addAccount(PIN, { ...account, createdAt: Date.now() });
  sandbox.chains.fund('TRX', TRON, 1_000_000n, USDT);
  await look();
  expect([shown(USDT), shown('1')]).toEqual([undefined, undefined]);
  await dispatch(toggleVisible(USDT, true));
  await look();
  expect(shown(USDT)).toBe(3501);
  // The new account has a balance record of the token, so it can send what it receives.
  const { address = '' } =
    openAccountsStore()
      .filterByFamily(1)
      .records.find(({ name }) => name === 'Savings') ?? {};
  const held = openAccountsStore().currentBalances(1, address, false, false).result;
  expect(held.map(({ id }) => id)).toContain(USDT);
});

test("a new account doesn't hide what the other accounts hold, even before the first refresh of the day", async () => {
  sandbox.chains.fund('BTC', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu', 200_000_000n);
  await look();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60_000 });
  const account = { accountName: 'More', coin: 2, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await (await getSecretsController()).addAccount(PIN, { ...account, createdAt: Date.now() });
  dispatch(loadPortfolio());
  expect(shown('2')).toBe(2);
});
