/*
 * Calls the sandbox's back ends through the wallet's own services and checks that their answers
 * agree with each other. The tests share one sandbox, so its clock, ledgers and accounts carry
 * over from one test to the next. `clock.advance` and `chains.mine` move the sandbox forward,
 * which lets a test look at the state just before and just after a change. The staking test calls
 * the contracts of the Tron ledger directly and uses the wallet's service to read the result.
 */
import { Interface } from 'ethers';
import { utils } from 'tronweb';
import { expect, test, vi } from 'vitest';
import { COIN } from '../wallet-sdk/coins.ts';
import { startWalletSandbox } from './testing.ts';

const DAY = 86_400_000;

vi.stubGlobal('navigator', { onLine: true });
/**
 * Without starting coins, each address holds just what a test gives it. The exact row counts and
 * balances below depend on that.
 */
const sandbox = await startWalletSandbox({ now: Date.now(), startingCoins: false });
/**
 * These imports are dynamic because static ones would run before the stub and the sandbox above
 * are in place.
 */
const { ChainService } = await import('../src/services/chains/ChainService');
const { ApiClient } = await import('../src/services/api/ApiClient');
const { CoinMarketClient } = await import('../src/services/api/CoinMarketClient');
const { fetchAssetPriceData } = await import('../src/services/api/prices');
const { openAccountsStore } = await import('../src/wallet/accountsStore');
const { statusStore } = await import('../src/wallet/status/statusStore');
const { walletSdk } = await import('../src/wallet/sdk');
const { ZEL_BANKING_ADDRESS, ZEL_TOKEN_ADDRESS } = await import('../src/config/tokens');
const { chains, clock } = sandbox;

test('the histories of sender and receiver show a transfer as pending, then as confirmed, and no page repeats rows of another', async () => {
  const PIN = '482913';
  await walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
  const [from, to] = (await Promise.all(
    [0, 1].map(async (vaultNumber) => (await walletSdk.addAccount(PIN, COIN.TRX, 0, { vaultNumber })).address),
  )) as [string, string];
  // Gives the sender 24 rows of history, a second apart, and 24 TRX in total. The transfer below
  // becomes row 25.
  for (let count = 0; count < 24; count++) {
    clock.advance(1000);
    chains.fund('TRX', from, 1_000_000n);
  }
  // One unit is enough for the receiver's account to exist on the chain before the transfer
  // arrives.
  chains.fund('TRX', to, 1n);
  const service = new ChainService(COIN.TRX);
  const token = { id: '1', name: 'Tron', abbr: 'TRX', amount: '1.5', precision: 6, value: '24' };
  const { hash } = await service.signAndBroadcast(PIN, { from, to, token });

  const latest = async (address: string) => {
    const { list } = await service.transactions(address, null, 1);
    return service.parseTransactionsToUI(list, address)[0];
  };
  expect(await latest(from)).toMatchObject({ id: hash, isSend: true, confirmed: false, amount: 1.5, block: null });
  expect(await latest(to)).toMatchObject({ id: hash, isSend: false, confirmed: false, tokenId: '1' });
  // Without a count, this adds as many blocks as a pending transaction waits for, so the checks
  // for `confirmed: false` have to come before it.
  chains.mine();
  expect(await latest(to)).toMatchObject({ id: hash, confirmed: true, status: 1 });

  const [first, second] = await Promise.all([1, 2].map((page) => service.transactions(from, null, page)));
  expect(first).toMatchObject({ page: 2, pageCount: 2 });
  const hashes = [first, second].flatMap((page) => page?.list.map((one) => one.hash));
  expect(first?.list).toHaveLength(20);
  // The pages hold 20 and 5 rows. A row that appeared on both would leave fewer than 25 different
  // hashes.
  expect(new Set(hashes).size).toBe(25);
});

test('all price services report the same price and price change for an asset, in every currency', async () => {
  const account = { alias: null, type: 0, hide: false, showOnHome: true, createdAt: 1, name: 'A' };
  const address = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
  await openAccountsStore().create({ ...account, id: `2-${address}`, address, family: COIN.BTC });
  const profile = { appVersion: '1', coreVersion: '1' };

  const dollars = (await fetchAssetPriceData('2', 'BTC', 'USD'))?.price;
  // If every service returned no price, the comparison below would find `undefined` on both sides
  // and pass. This check rules that out.
  expect(dollars).toBeGreaterThan(0);
  const [quote] = await ApiClient.fetchKeyPairPrices({ baseTokenId: 'BTC', quoteTokenId: 'TRX' }, profile);
  const history = await ApiClient.getPriceHistory('bitcoin', 'BTC', '1d');
  expect({ quote: quote?.usdPrice, history: history.at(-1)?.close }).toEqual({ quote: dollars, history: dollars });

  const euros = await fetchAssetPriceData('2', 'BTC', 'EUR');
  const [item] = await ApiClient.fetchPortfolio([{ id: '2', family: COIN.BTC }], 'EUR');
  const { prices = [] } = await CoinMarketClient.tryToGetChart('bitcoin', 'EUR', 1);
  const before = prices[0]?.[1] ?? 0;
  const now = prices.at(-1)?.[1] ?? 0;
  expect({ portfolio: item?.priceUsd, chart: now }).toEqual({ portfolio: euros?.price, chart: euros?.price });
  // Equal numbers in both currencies would mean that the euro prices were never converted.
  expect(euros?.price).not.toBe(dollars);
  expect(item?.priceVariation).toBeCloseTo(100 * (now / before - 1));
  // A rise from 50 to 51 gives 100 * (51 / 50 - 1) = 2 percent. The precision of 1 accepts a
  // difference below 0.05, whereas the default of 2 in the line above accepts less than 0.005.
  expect(euros?.priceChange).toBeCloseTo(100 * (now / before - 1), 1);
});

test('ZEL can be claimed after a day, unfrozen after three, and withdrawn with its interest a week later', async () => {
  const owner = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
  const abi = new Interface([
    'function approve(address, uint256)',
    ...['freeze(uint256)', 'unfreeze()', 'claim()', 'withdraw()'].map((method) => `function ${method}`),
  ]);
  // Tron's hex addresses start with the byte 41, which contracts don't use. Cutting it off leaves
  // the 20 bytes that the ABI encoder expects after `0x`.
  const inContracts = (address: string) => `0x${utils.address.toHex(address).slice(2)}`;
  // Runs a method in the ledger without a signed transaction, then applies its effects. If the
  // contract doesn't exist, nothing happens, and the checks of the balance fail instead.
  const call = (method: string, values: unknown[] = [], contract = ZEL_BANKING_ADDRESS) =>
    chains.tron.contracts
      .get(contract)
      ?.call({ from: inContracts(owner), value: 0n, data: abi.encodeFunctionData(method, values) })
      .apply();
  const held = () => chains.balance('TRX', owner, ZEL_TOKEN_ADDRESS);
  const state = async () => (await new ChainService(COIN.TRX).stakingInfo([owner], ZEL_TOKEN_ADDRESS))[0];

  chains.fund('TRX', owner, 3650_000_000n, ZEL_TOKEN_ADDRESS);
  expect(() => call('freeze', [3650_000_000n])).toThrow('allowance');
  call('approve', [inContracts(ZEL_BANKING_ADDRESS), 3650_000_000n], ZEL_TOKEN_ADDRESS);
  call('freeze', [3650_000_000n]);
  expect(held()).toBe(0n);
  expect(await state()).toMatchObject({ stakingBalance: '3650', addressApr: 10 });

  expect(() => call('claim')).toThrow('reverted');
  clock.advance(DAY);
  call('claim');
  // A yearly rate of 10 percent on 3650 ZEL is 365 ZEL, so one day earns 1 ZEL, or 1,000,000
  // units.
  expect(held()).toBe(1_000_000n);
  expect(() => call('claim')).toThrow('reverted');

  // Together with the day before the claim, this ends one millisecond short of three days after
  // the freeze.
  clock.advance(2 * DAY - 1);
  expect(() => call('unfreeze')).toThrow('reverted');
  clock.advance(1);
  call('unfreeze');
  clock.advance(7 * DAY - 1);
  expect(() => call('withdraw')).toThrow('reverted');
  clock.advance(1);
  call('withdraw');
  // The 3650 ZEL come back with the interest of three days: 1 ZEL claimed earlier and 2 for the
  // two days after it. The week of waiting after `unfreeze` earns nothing.
  expect(held()).toBe(3653_000_000n);
  expect(await state()).toMatchObject({ stakingBalance: '0', unfrozenBalance: '0', canStaking: true });
});

test('the wallet accepts the deposit address of every network', async () => {
  await statusStore.setSwapDepositAddress();
  for (const family of Object.values(COIN)) {
    // The second argument of `expect` names the network in the failure message, since the loop
    // would otherwise not show which one has no address.
    expect(statusStore.getSwapDepositAddressByNetwork(family), String(family)).toHaveProperty('address');
  }
});
