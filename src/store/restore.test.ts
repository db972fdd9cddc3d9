/*
 * Restores a wallet whose TRX account holds a token that the database doesn't know yet, and lets
 * the search for such tokens fail before it succeeds. The status flag `areTokensOutstanding`
 * carries the unfinished work from one attempt to the next.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { afterAll, expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { statusStore } = await import('@/wallet/status/statusStore');
const { configureStore } = await import('./store');
const { findOutstandingTokens, savePublishedTokensWithBalance } = await import('./slices/restore');

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

afterAll(() => sandbox.close());

test('held tokens that nobody could look for after a restore are found later', async () => {
  const controller = await getSecretsController();
  await controller.restoreDefaultAccounts('482913', `${'abandon '.repeat(11)}about`);
  statusStore.change({ isActive: true, areTokensOutstanding: true });
  sandbox.chains.fund('TRX', TRON, 3_500_000_000n, USDT);
  const { dispatch } = configureStore();
  const isKnown = () => openAccountsStore().getAsset(USDT) !== null;

  // The search needs both answers, so each path fails once while the other works. The flag has to
  // stay true both times, or nobody would look for the token again.
  for (const path of ['/wallet/tokens', '/wallet/portfolio']) {
    sandbox.steer(path, new Reply(503));
    await dispatch(savePublishedTokensWithBalance());
    expect([isKnown(), statusStore.current.areTokensOutstanding]).toEqual([false, true]);
    sandbox.release();
  }
  await dispatch(findOutstandingTokens());
  expect([isKnown(), statusStore.current.areTokensOutstanding]).toEqual([true, false]);
  // With the flag cleared, another call must return without a request, so the count stays the
  // same.
  const asked = sandbox.requests().length;
  await dispatch(findOutstandingTokens());
  expect(sandbox.requests().length).toBe(asked);
});
