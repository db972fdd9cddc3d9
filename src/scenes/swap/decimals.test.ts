/*
 * Checks that amounts are converted with a token's real decimals even when the exchange lists
 * wrong ones. The setup restores a wallet and loads a falsified pair list into the store. The
 * first test then runs a whole swap and counts the units that arrive, and the second follows a
 * token whose decimals can't be confirmed. The tests share the sandbox, the store and the wallet,
 * so the setup has to finish first.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { beforeAll, expect, test, vi } from 'vitest';
import { BTT_TOKEN_ID, TETHER_TOKEN_ADDRESS } from '@/config/tokens';
import type { KeyPair } from '@/services/api/ApiClient';

vi.stubGlobal('navigator', { onLine: true });
/**
 * The modules below are imported only after the sandbox has started, because static imports would
 * be evaluated before it.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { createSwapEntry } = await import('./swapEntry');
const { runSwap } = await import('./swapRun');
const { toFormAsset } = await import('./toFormAsset');
const { balanceStatus } = await import('@/store/slices/accounts');
const { calcNetworkFee, fetchKeyPairs } = await import('@/store/slices/swap');
const { store } = await import('@/store/store');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { getSecretsController } = await import('@/wallet/secretsController');
const { statusStore } = await import('@/wallet/status/statusStore');

/**
 * `runSwap` needs the same PIN with which the accounts were restored.
 */
const PIN = '482913';
const { chains } = sandbox;

beforeAll(async () => {
  await (await getSecretsController()).restoreDefaultAccounts(PIN, `${'abandon '.repeat(11)}about`);
  // Fetched before the sandbox is steered, so this is its regular list, which the next lines
  // falsify.
  const pairs: KeyPair[] = await (await fetch(`${sandbox.url}/swap-prices`, { method: 'POST' })).json();
  const [tether] = pairs.filter(({ baseTokenId }) => baseTokenId === TETHER_TOKEN_ADDRESS) as [KeyPair];
  // The extra pair is a copy of the tether pair under another token id, so it differs only in its
  // id and abbreviation.
  const listed = [...pairs, { ...tether, baseTokenId: BTT_TOKEN_ID, base: 'BTT' }];
  // 8 is wrong for both tokens of the first test, which have 6 and 18 decimals.
  const wrong = listed.map((pair) => ({ ...pair, basePrecision: 8, quotePrecision: 8 }));
  // Only a request for the whole list gets the wrong decimals. A request that names a
  // `baseTokenId` gets undefined here, which leaves the answer to the sandbox.
  sandbox.steer('POST /swap-prices', ({ body }) =>
    (body as Partial<KeyPair>).baseTokenId ? undefined : new Reply(200, wrong),
  );
  await store.dispatch(fetchKeyPairs());
});

test.each([
  ["in the wallet's own list of tokens", 'TRX', TETHER_TOKEN_ADDRESS, 6],
  ["reported by the chain's indexer", 'BSC', '0x55d398326f99059ff775485246999027b3197955', 18],
] as const)(
  'a swap pays exactly the 100 tokens that were typed, although the exchange lists wrong decimals: the right ones are %s',
  async (_, coin, id, decimals) => {
    const { swapTokens } = store.getState().swap;
    const paid = swapTokens.find((token) => token.id === id);
    const bitcoin = swapTokens.find((token) => token.id === String(COIN.BTC));
    if (!paid || !bitcoin) throw new Error('The exchange lacks them');
    const sender = openAccountsStore().mainAddress(COIN[coin]) as string;
    // The smallest units in one token: 1,000,000 with 6 decimals. The balances on the chains are
    // counted in these units.
    const unit = 10n ** BigInt(decimals);
    // The account needs the chain's own coin for the network fee: 900 TRX, or 1 BNB on BSC.
    chains.fund(coin, sender, coin === 'TRX' ? 900_000_000n : unit);

    // The account doesn't have any of the token at first. So the wallet stores the token with the decimals from the
    // exchange's list.
    const swapping = createSwapEntry();
    await swapping.chooseBase(toFormAsset(paid));
    await swapping.appear();
    expect(swapping.get().available).toBe('0');
    chains.fund(coin, sender, 20_000n * unit, id);
    await swapping.appear();
    // Types the digits one by one, as the keypad does.
    for (const key of '100') swapping.onChangeAmount(key);

    const { base, entry, available } = swapping.get();
    const youPay = { selectedAsset: base, amount: entry.text, available };
    // The fee is written to the store, so the state is read only afterwards. The priority of 3
    // must match the one passed to `runSwap`.
    await store.dispatch(calcNetworkFee(youPay, 3));
    const { networkFee, feeLevels, errorCalcFeeMessage } = store.getState().swap;
    expect(errorCalcFeeMessage).toBe('');
    const { address: exchange = '' } = statusStore.getSwapDepositAddressByNetwork(COIN[coin]);
    const { outcome } = await runSwap(PIN, {
      youPay,
      youGet: { available: '0', amount: '0', selectedAsset: toFormAsset(bitcoin) },
      sender,
      memo: '',
      receiver: openAccountsStore().mainAddress(COIN.BTC) as string,
      priority: 3,
      networkFee,
      feeLevels,
      zelFee: null,
    });
    expect(outcome).toBe('taken');
    // Compares exact units at the deposit address. With 8 decimals, 100 tokens would be
    // 10,000,000,000 units, which is 10,000 tokens at 6 decimals. The account holds 20,000, so
    // such a mistake would show up here and not as a lack of funds.
    expect(chains.balance(coin, exchange, id)).toBe(100n * unit);
  },
);

test('a TRC10 token that only the exchange lists is never stored, and if the account holds any, the amount counts as unknown', async () => {
  const token = store.getState().swap.swapTokens.find(({ id }) => id === BTT_TOKEN_ID);
  if (!token) throw new Error('The exchange lacks it');
  const own = openAccountsStore().mainAddress() as string;
  // Funding creates the account on the chain. Without it, the optional call further down would
  // skip adding the token.
  chains.fund('TRX', own, 1_000_000n);
  const swapping = createSwapEntry();
  await swapping.chooseBase(toFormAsset(token));
  const appear = async () => {
    // `appear` resolves only after the balance has been fetched. Until then, it retries.
    await swapping.appear();
    return { available: swapping.get().available, status: balanceStatus(store.getState(), own, token.id) };
  };
  expect(await appear()).toEqual({ available: '0', status: 'known' });
  // 5 is a count of raw units. With no confirmed decimals it can't be turned into an amount, so
  // `available` stays '0' and only the status changes.
  chains.tron.account(own)?.assets.set(token.id, 5n);
  expect(await appear()).toEqual({ available: '0', status: 'uncountable' });
  // Checked last, so it covers both calls of `appear`, with and without a balance.
  expect(openAccountsStore().getAsset(token.id)).toBeNull();
});
