import { startWalletSandbox } from '@sandbox/testing';
import { COIN } from '@wallet-sdk/coins';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { store } = await import('@/store/store');
const { transactionStore } = await import('@/store/transactionStore');
const { ChainService } = await import('@/services/chains/ChainService');
const { parseTxToDetail } = await import('@/services/chains/transactionWords');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { getSecretsController } = await import('@/wallet/secretsController');
const { prepareSpeedUp } = await import('./speedUp');

const PIN = '482913';
const OTHER = '0x7bb0f9e8a4e0e2d9c1d9f6b7a3da7e7c1a1b2c3d';
const USDT = '0x55d398326f99059ff775485246999027b3197955';
const { chains } = sandbox;

beforeAll(async () => {
  await (await getSecretsController()).restoreDefaultAccounts(PIN, `${'abandon '.repeat(11)}about`);
});
afterAll(() => sandbox.close());

test('a token whose decimals have changed since it was sent is not sped up: it could be a hundred times as much', async () => {
  const records = openAccountsStore();
  const service = new ChainService(COIN.BSC);
  const from = records.mainAddress(COIN.BSC) as string;
  chains.fund('BSC', from, 10n ** 18n);
  chains.fund('BSC', from, 10n ** 22n, USDT);
  const held = { ...(await service.balance(from, USDT)), id: USDT, name: 'USDT' };
  await records.getBalancesController(from, COIN.BSC).save(held, null, false, true);
  const token = { id: USDT, name: 'USDT', abbr: 'USDT', amount: '10', value: '10000', precision: 18 };
  const feeLevels = { low: 3, standard: 5, high: 9, renderPrecision: 0 };
  const fee = { estimatedFee: '0', txPriority: FEES_PRIORITY.LOW, feeLevels };
  const contract = { from: { address: from }, to: { address: OTHER }, tokens: [token], isSwap: false, ...fee };
  const { transaction } = await transactionStore.submit(contract, PIN, COIN.BSC);
  const speedUp = () => {
    const [row] = service.parseTransactionsToUI(transaction && [transaction], from);
    const detail = parseTxToDetail(row);
    if (!detail) throw new Error('The transfer is missing');
    return store.dispatch(prepareSpeedUp(detail, COIN.BSC, from));
  };

  await records.saveAssetBalance(from, USDT, { balance: '100', precision: 20 });
  expect(await speedUp()).toMatchObject({ contract: null, errorMessage: expect.stringContaining('check the amount') });
  await records.saveAssetBalance(from, USDT, { balance: '10000', precision: 18 });
  const { contract: again } = await speedUp();
  expect(again && (await transactionStore.submit(again, PIN, COIN.BSC)).kind).toBe('success');
  expect(chains.balance('BSC', OTHER, USDT)).toBe(10n ** 19n);
});
