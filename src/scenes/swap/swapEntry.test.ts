/*
 * Runs the state of the swap tab against a sandbox of chains and exchange, with the real store and
 * accounts. A test selects an asset in the wallet, creates the entry and calls `appear`, which
 * takes over that selection and fetches pairs and balances. The assertions then read both the
 * entry and the store, because the two have to agree on the asset paid. The modules are loaded
 * anew for each test, so they have to be reached through `app`.
 */
import { resetApp, startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { withFastTimers } from '@/services/testing';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const TRX = String(COIN.TRX);
const BTC = String(COIN.BTC);
const ETH = String(COIN.ETH);
const WATCHED = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
let own: string;
let app: Awaited<ReturnType<typeof startApp>>;

/** Starts the app anew, because it requests the pairs of assets that can be swapped at most once a minute. */
async function startApp() {
  await resetApp();
  return {
    ...(await import('./swapEntry')),
    ...(await import('@/store/slices/assetControl')),
    ...(await import('@/store/slices/swap')),
    ...(await import('@/store/store')),
    ...(await import('@/wallet/accountsStore')),
    ...(await import('@/wallet/testing')),
  };
}

beforeEach(async () => {
  app = await startApp();
  own = (await app.createNewWallet('482913', 'TRX', 'BTC', 'ETH')).TRX;
  // TRX has six decimals, so this is the 500 that the first test expects as the available balance.
  sandbox.chains.fund('TRX', own, 500_000_000n);
});

test('the selected asset is paid from an account that can sign, and an asset that it can be swapped for is preselected', async () => {
  const watched = { address: WATCHED, name: 'Savings', type: ACCOUNT_TYPE.READONLY, family: COIN.TRX, hide: false };
  await app
    .openAccountsStore()
    .create({ id: `1-${WATCHED}`, ...watched, showOnHome: true, createdAt: Date.now() + 1000 });
  // Selecting the watch-only address puts the wallet in read-only mode, which makes `appear`
  // switch to the account that can sign.
  await app.store.dispatch(app.setSelectedAsset(TRX, WATCHED));
  const swapping = app.createSwapEntry();
  onTestFinished(swapping.open());
  expect(swapping.get()).toMatchObject({ base: { assetId: BTC }, quote: { assetId: '' } });
  await swapping.appear();
  // `appear` doesn't wait for the list of pairs. The quote is filled in when the list reaches the
  // store and the subscription made by `open` checks the pair again.
  await vi.waitFor(() => expect(swapping.get().quote.assetId).not.toBe(''));
  expect(app.store.getState().assetControl.currentAddress).toBe(own);
  expect(swapping.get()).toMatchObject({ base: { assetId: TRX }, available: '500' });

  swapping.chooseShare(0.5);
  expect(swapping.get().entry).toEqual({ side: 'youPay', text: '250.000000' });
  // "250.000000" has ten characters, so nine deletions leave "2", and the keys 7, point and 5 make
  // it "27.5".
  for (let left = 0; left < 9; left++) swapping.onDeleteAmount();
  for (const key of '7.5') swapping.onChangeAmount(key);
  expect(swapping.get().entry.text).toBe('27.5');
  swapping.disappear();
  expect(swapping.get()).toMatchObject({ isVisible: false, entry: { text: '0' } });
});

test('a balance that could not be fetched is fetched again once the network is back', async () => {
  await app.store.dispatch(app.setSelectedAsset(ETH));
  // The asset has to be selected first, because the address to fund is read from that selection.
  sandbox.chains.fund('ETH', app.store.getState().assetControl.currentAddress as string, 10n ** 18n);
  sandbox.steer('/node/eth', new Reply(503), 2);
  const swapping = app.createSwapEntry();
  // `appear` also waits for the repeated balance requests, so the balance can be checked as soon
  // as it returns.
  await withFastTimers(swapping.appear);
  expect(Number(swapping.get().available)).toBeGreaterThan(0);
  swapping.disappear();
});

test.each([
  ['selects the two assets that it names', { baseToken: BTC, quoteToken: ETH }, { base: BTC, quote: ETH }],
  [
    "with an asset that can't be swapped changes nothing",
    { baseToken: BTC, quoteToken: 'none' },
    { base: TRX, quote: BTC },
  ],
])('a swap link %s', async (_, link, expected) => {
  await app.store.dispatch(app.setSelectedAsset(TRX));
  const swapping = app.createSwapEntry();
  await swapping.appear();
  // `followLink` looks up both assets in this list and gives up if one is missing, so the list has
  // to be there first.
  await vi.waitFor(() => expect(app.store.getState().swap.swapTokens).not.toEqual([]));
  // Fixes the quote, so that the link that changes nothing has a known pair to leave in place.
  await swapping.chooseQuote({ ...swapping.get().quote, assetId: BTC });
  app.store.dispatch(app.setSwapLink(link));
  await swapping.followLink(link);
  const { base, quote } = swapping.get();
  expect({ base: base.assetId, quote: quote.assetId }).toEqual(expected);
  // The link is removed before its assets are checked, so a rejected link doesn't stay in the
  // store either.
  expect(app.store.getState().swap.link).toBeNull();
});
