/*
 * Runs the wallet's store against a simulated backend and checks which tokens the portfolio lists,
 * and with what amounts. Every test starts with a freshly loaded app and a new wallet, while the
 * one sandbox is shared by the whole file. A typical test funds an address in the sandbox,
 * refreshes with `look`, and reads the amount from the state with `shown`. Tests of failures steer
 * a request path before the app uses it.
 */
import { resetApp, startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import type { Ticker } from '@wallet-sdk/coins';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const PIN = '482913';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const USDT_ON_ETH = '0xdac17f958d2ee523a2206206994597c13d831ec7';
/**
 * Keep this in lower case: `startApp` compares it with a lower-cased id, and `shown` needs an
 * exact match.
 */
const USDT_ON_BSC = '0x55d398326f99059ff775485246999027b3197955';

/** The wallet's address for each coin. */
let own: Record<Ticker, string>;
let app: Awaited<ReturnType<typeof startApp>>;

/** Starts the app anew, because it requests the list of published tokens only once after each start. */
async function startApp() {
  // The reset must precede the imports. They are dynamic so that they run at each start; static
  // ones would be evaluated once, ahead of the reset.
  await resetApp();
  const { ApiClient } = await import('@/services/api/ApiClient');
  // Taken before the spy replaces it, or else the mock would call itself endlessly. The mock puts
  // the ETH copy ahead of the BSC token, so a lookup by address alone would find the wrong chain
  // first.
  const { fetchSearchTokens } = ApiClient;
  // Adds a token on ETH to the published list that has the same address as USDT on BSC. A reply may lack the list.
  vi.spyOn(ApiClient, 'fetchSearchTokens').mockImplementation(async (text) =>
    (await fetchSearchTokens(text))?.flatMap((token) =>
      token.id_token.toLowerCase() === USDT_ON_BSC ? [{ ...token, blockchain_id: 3 }, token] : token,
    ),
  );
  return {
    ...(await import('./store')).configureStore(),
    ...(await import('./slices/assetControl')),
    ...(await import('./slices/balanceTokens')),
    ...(await import('./slices/portfolio')),
    ...(await import('./slices/portfolioFilter')),
    ...(await import('./slices/restore')),
    ...(await import('@/wallet/accountsStore')),
    ...(await import('@/wallet/secretsController')),
    ...(await import('@/wallet/testing')),
  };
}
const look = () => app.dispatch(app.fetchPortfolio({ forceUpdate: true }));
/**
 * Gives undefined if no row has the id. The chain isn't compared, so tests that depend on it check
 * `family` too.
 */
const shown = (id: string) => app.getState().portfolio.list.find((row) => row.id === id)?.amount;
const pathsSince = (count: number) =>
  sandbox
    .requests('/wallet')
    .slice(count)
    .map(({ path }) => path.replace(/\?.*/, ''));

beforeEach(async () => {
  app = await startApp();
  own = await app.createNewWallet(PIN);
});

test('a restored wallet shows its total after five seconds, even if the token list never arrives', async () => {
  // Only the timeouts are faked, and they also advance with real time, so that other waiting code
  // isn't stuck.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  sandbox.steer('/wallet/tokens', 'hang');
  // Not awaited, because the token list request hangs.
  app.dispatch(app.savePublishedTokensWithBalance());
  await vi.advanceTimersByTimeAsync(5_000);
  await vi.waitFor(() => expect(app.getState().portfolio.isTotalKnown).toBe(true), 10_000);
  // Timers due within the next minute fire here, before the real ones are restored.
  await vi.advanceTimersByTimeAsync(60_000);
});

test.each([
  ['/wallet/tokens', 'an error', new Reply(503)],
  ['/wallet/tokens', 'a reply without a list', new Reply(200, {})],
  ['/wallet/portfolio', 'an error', new Reply(503)],
])('tokens of a restored wallet are found later if %s returned %s at first', async (path, _, reply) => {
  sandbox.chains.fund('TRX', own.TRX, 3_500_000_000n, USDT);
  sandbox.steer(path, reply);
  await app.dispatch(app.savePublishedTokensWithBalance());
  // Proves that the steered reply took effect; otherwise the last check would say nothing about
  // recovery.
  expect(shown(USDT)).toBeUndefined();
  sandbox.release();
  await look();
  expect(shown(USDT)).toBe(3500);
});

test('a token that is received for the first time appears at the next refresh of the home screen, without additional requests', async () => {
  await look();
  // Counted after the first refresh, so that the requests of the start are left out. The two later
  // refreshes may add one portfolio request each and nothing else.
  const asked = sandbox.requests('/wallet').length;
  // Stores the token in the same way as the swap screen, which does so when it reads the token's balance.
  await app
    .openAccountsStore()
    .getBalancesController(own.ETH, 3)
    .save({ id: USDT_ON_ETH, name: 'Tether USD', abbr: 'USDT', precision: 6, balance: '0' }, null, false, true);
  await look();
  expect(shown(USDT_ON_ETH)).toBeUndefined();
  sandbox.chains.fund('ETH', own.ETH, 1_500_000_000n, USDT_ON_ETH);
  await look();
  expect(shown(USDT_ON_ETH)).toBe(1500);
  expect(pathsSince(asked)).toEqual(['/wallet/portfolio', '/wallet/portfolio']);
});

test('a received token appears with its own chain, although another chain has a token at the same address', async () => {
  // The ETH address also receives on BSC. With 18 decimals, 5 * 10^18 units are 5 USDT.
  sandbox.chains.fund('BSC', own.ETH, 5n * 10n ** 18n, USDT_ON_BSC);
  await look();
  expect(app.getState().portfolio.list.find(({ id }) => id === USDT_ON_BSC)).toMatchObject({ family: 26, amount: 5 });
});

test('a token that arrives while its chain is open is listed there and on the home screen', async () => {
  sandbox.chains.fund('BSC', own.ETH, 5n * 10n ** 18n, USDT_ON_BSC);
  await app.dispatch(app.setSelectedAsset('26', own.ETH));
  // There is no `look` here: the portfolio row has to appear without a separate refresh.
  await app.dispatch(app.loadTokens());
  expect(app.getState().balanceTokens.tokens).toMatchObject([{ id: USDT_ON_BSC, family: 26, amount: 5 }]);
  expect(shown(USDT_ON_BSC)).toBe(5);
});

test('a token that the user has hidden stays hidden when more of it arrives or an account is added', async () => {
  sandbox.chains.fund('TRX', own.TRX, 3_500_000_000n, USDT);
  await look();
  expect(shown(USDT)).toBe(3500);
  await app.dispatch(app.toggleVisible(USDT, false));
  await app.dispatch(app.toggleVisible('1', false));
  const controller = await app.getSecretsController();
  const account = { accountName: 'Savings', coin: 1, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await controller.addAccount(PIN, { ...account, createdAt: Date.now() });
  sandbox.chains.fund('TRX', own.TRX, 1_000_000n, USDT);
  await look();
  expect(shown(USDT)).toBeUndefined();
  expect(shown('1')).toBeUndefined();
  await app.dispatch(app.toggleVisible(USDT, true));
  await look();
  // 3,500,000,000 + 1,000,000 units with 6 decimals make 3501, so what arrived while the token was
  // hidden counts too.
  expect(shown(USDT)).toBe(3501);
  // The new account has a balance record of the token, so it can send what it receives.
  const { address = '' } =
    app
      .openAccountsStore()
      .filterByFamily(1)
      .records.find(({ name }) => name === 'Savings') ?? {};
  const held = app.openAccountsStore().currentBalances(1, address, false, false).result;
  expect(held.map(({ id }) => id)).toContain(USDT);
});

test("a new account doesn't hide what the other accounts hold, even before the first refresh of the day", async () => {
  sandbox.chains.fund('BTC', own.BTC, 200_000_000n);
  await look();
  // Moves the date ahead by one day but leaves timers real, so that adding the account can still
  // wait on them.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  const account = { accountName: 'More', coin: 2, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await (await app.getSecretsController()).addAccount(PIN, { ...account, createdAt: Date.now() });
  // Not awaited: the state is read right after the dispatch, so the 2 BTC (200,000,000 / 10^8)
  // must be there before any reply can arrive.
  app.dispatch(app.loadPortfolio());
  expect(shown('2')).toBe(2);
});
