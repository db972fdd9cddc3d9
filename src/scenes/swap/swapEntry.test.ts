import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { beforeAll, expect, test, vi } from 'vitest';
import { withFastTimers } from '@/services/testing';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { createSwapEntry } = await import('./swapEntry');
const { getSecretsController } = await import('@/wallet/secretsController');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { setSelectedAsset } = await import('@/store/slices/assetControl');
const { setSwapLink } = await import('@/store/slices/swap');
const { store } = await import('@/store/store');

const [TRX, BTC, ETH] = [COIN.TRX, COIN.BTC, COIN.ETH].map(String) as [string, string, string];
const WATCHED = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
let own: string;

beforeAll(async () => {
  await (await getSecretsController()).restoreDefaultAccounts('482913', `${'abandon '.repeat(11)}about`);
  own = openAccountsStore().mainAddress() as string;
  sandbox.chains.fund('TRX', own, 500_000_000n);
});

test('the selected asset is paid from an account that can sign, and an asset that it can be swapped for is preselected', async () => {
  const watched = { address: WATCHED, name: 'Savings', type: ACCOUNT_TYPE.READONLY, family: COIN.TRX, hide: false };
  await openAccountsStore().create({ id: `1-${WATCHED}`, ...watched, showOnHome: true, createdAt: Date.now() + 1000 });
  await store.dispatch(setSelectedAsset(TRX, WATCHED));
  const swapping = createSwapEntry();
  const close = swapping.open();
  expect(swapping.get()).toMatchObject({ base: { assetId: BTC }, quote: { assetId: '' } });
  await swapping.appear();
  await vi.waitUntil(() => swapping.get().quote.assetId);
  expect(store.getState().assetControl.currentAddress).toBe(own);
  expect(swapping.get()).toMatchObject({ base: { assetId: TRX }, available: '500' });

  swapping.chooseShare(0.5);
  expect(swapping.get().entry).toEqual({ side: 'youPay', text: '250.000000' });
  for (let left = 0; left < 9; left++) swapping.onDeleteAmount();
  for (const key of '7.5') swapping.onChangeAmount(key);
  expect(swapping.get().entry.text).toBe('27.5');
  swapping.disappear();
  expect(swapping.get()).toMatchObject({ isVisible: false, entry: { text: '0' } });
  close();
});

test('a balance that could not be fetched is fetched again once the network is back', async () => {
  await store.dispatch(setSelectedAsset(ETH));
  sandbox.chains.fund('ETH', store.getState().assetControl.currentAddress as string, 10n ** 18n);
  sandbox.steer('/node/eth', new Reply(503), 2);
  const swapping = createSwapEntry();
  await withFastTimers(swapping.appear);
  expect(Number(swapping.get().available)).toBeGreaterThan(0);
  swapping.disappear();
});

test.each([
  ['selects the two assets that it names', { baseToken: BTC, quoteToken: ETH }, [BTC, ETH]],
  ["with an asset that can't be swapped changes nothing", { baseToken: BTC, quoteToken: 'none' }, [TRX, BTC]],
])('a swap link %s', async (_, link, expected) => {
  await store.dispatch(setSelectedAsset(TRX));
  const swapping = createSwapEntry();
  await swapping.appear();
  await vi.waitUntil(() => store.getState().swap.swapTokens.length > 0);
  await swapping.chooseQuote({ ...swapping.get().quote, assetId: BTC });
  store.dispatch(setSwapLink(link));
  await swapping.followLink(link);
  const { base, quote } = swapping.get();
  expect([[base.assetId, quote.assetId], store.getState().swap.link]).toEqual([expected, null]);
});
