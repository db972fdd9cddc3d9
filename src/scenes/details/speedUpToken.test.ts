/*
 * Checks on a sandbox chain that a pending token transfer can be replaced without paying the
 * receiver twice or a different amount. Each test first leaves a transfer in the transaction
 * store, and `speedUp` turns its record into the detail that `prepareSpeedUp` needs. The returned
 * contract is then submitted like an ordinary payment. The tests share one sandbox, so they
 * measure what the receiver gained, not the total balance.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { COIN } from '@wallet-sdk/coins';
import { HDNodeWallet, Interface } from 'ethers';
import { beforeEach, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import type { SendContract } from '@/store/transactionStore';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are imported dynamically because static imports would be evaluated before the
 * sandbox has started and before `navigator` is replaced.
 */
const { store } = await import('@/store/store');
const { transactionStore } = await import('@/store/transactionStore');
const { ChainService } = await import('@/services/chains/ChainService');
const { load: loadTokenChoice } = await import('@/store/slices/selectTokenList');
const { parseTxToDetail } = await import('@/services/chains/transactionWords');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { walletSdk } = await import('@/wallet/sdk');
const { createNewWallet } = await import('@/wallet/testing');
const { prepareSpeedUp } = await import('./speedUp');

const PIN = '482913';
const OTHER = '0x7bb0f9e8a4e0e2d9c1d9f6b7a3da7e7c1a1b2c3d';
const USDT = '0x55d398326f99059ff775485246999027b3197955';
const { chains } = sandbox;
let own: string;

beforeEach(async () => {
  own = (await createNewWallet(PIN, 'BSC')).BSC;
  // 1 coin pays the fees. The 10^22 base units of the token are 10,000 tokens with 18 decimals.
  chains.fund('BSC', own, 10n ** 18n);
  chains.fund('BSC', own, 10n ** 22n, USDT);
});

function speedUp(hash = '') {
  const record = transactionStore.getTransaction(hash);
  const [row] = new ChainService(COIN.BSC).parseTransactionsToUI(record ? [record] : [], own);
  const detail = parseTxToDetail(row);
  // Without this check, a missing record would only show up as an `errorMessage`, because
  // `prepareSpeedUp` catches what goes wrong during the calculation.
  if (!detail) throw new Error('The transfer is missing');
  return store.dispatch(prepareSpeedUp(detail, COIN.BSC, own));
}

test('a token transfer from another phone with the same mnemonic can be sped up, although this wallet never stored the token', async () => {
  const data = new Interface(['function transfer(address,uint256)']).encodeFunctionData('transfer', [
    OTHER,
    10n ** 19n,
  ]);
  // The fee is at most 3 × 10^9 × 90,000 = 2.7 × 10^14 wei, or 0.00027 coins, which leaves nearly
  // the whole funded coin for the replacement.
  const gas = { nonce: 0, gasPrice: 3n * 10n ** 9n, gasLimit: 90_000n };
  const received = chains.balance('BSC', OTHER, USDT);
  const { mnemonic } = await walletSdk.getKeyStore(PIN);
  const signed = await HDNodeWallet.fromPhrase(mnemonic).signTransaction({ chainId: 56, to: USDT, data, ...gas });
  const hash = chains.submit('BSC', signed.slice(2), '');
  // The transfer was handed straight to the chain. This call brings it into the transaction store,
  // where `speedUp` looks it up.
  await transactionStore.fetchTransactions(COIN.BSC, own, null, 1);

  const { contract, errorMessage } = await speedUp(hash);
  expect(errorMessage).toBe('');
  expect(openAccountsStore().getAsset(USDT)).toMatchObject({ precision: 18, hidePortfolio: true });
  store.dispatch(loadTokenChoice(COIN.BSC, own));
  expect(store.getState().selectTokenList.list.map(({ id }) => id)).toContain(USDT);
  expect(contract && (await transactionStore.submit(contract, PIN, COIN.BSC)).kind).toBe('success');
  chains.mine();
  // The replacement reuses nonce 0, so only one of the two transfers counts and the gain is 10
  // tokens. With a nonce of its own, it would raise the gain to 2 × 10^19.
  expect(chains.balance('BSC', OTHER, USDT) - received).toBe(10n ** 19n);
});

test("a token transfer is not sped up if the token's decimals have changed since, because another amount would be sent", async () => {
  const records = openAccountsStore();
  const received = chains.balance('BSC', OTHER, USDT);
  const held = { ...(await new ChainService(COIN.BSC).balance(own, USDT)), id: USDT, name: 'USDT' };
  await records.getBalancesController(own, COIN.BSC).save(held, null, false, true);
  const token = { id: USDT, name: 'USDT', abbr: 'USDT', amount: '10', value: '10000', precision: 18 };
  const feeLevels = { low: 3, standard: 5, high: 9, renderPrecision: 0 };
  const contract: SendContract = {
    from: { address: own },
    to: { address: OTHER },
    tokens: [token],
    isSwap: false,
    estimatedFee: '0',
    txPriority: FEES_PRIORITY.LOW,
    feeLevels,
  };
  const { transaction } = await transactionStore.submit(contract, PIN, COIN.BSC);

  // The same 10^22 base units now read as 100 tokens instead of 10,000. An amount of 10 would
  // become 10^21 base units, a hundred times what was sent.
  await records.saveAssetBalance(own, USDT, { balance: '100', precision: 20 });
  expect(await speedUp(transaction?.hash)).toMatchObject({
    contract: null,
    errorMessage: expect.stringContaining('check the amount'),
  });
  await records.saveAssetBalance(own, USDT, { balance: '10000', precision: 18 });
  const { contract: again } = await speedUp(transaction?.hash);
  expect(again && (await transactionStore.submit(again, PIN, COIN.BSC)).kind).toBe('success');
  expect(chains.balance('BSC', OTHER, USDT) - received).toBe(10n ** 19n);
});
