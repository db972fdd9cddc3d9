/*
 * Exercises one accounts store from outside: accounts are created, balances, prices and snapshots
 * are written, and the results are read back through the store's own queries. Writes take two
 * routes, which differ in units: the balances controller takes base units unless told otherwise,
 * while `saveAssetBalance` takes coins or tokens and needs an asset that is stored already.
 * Creating an account therefore comes first, because that stores the fixed assets of its chain.
 * The tests share the store and a fake clock, so each one has to leave the store empty.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RUX_ADDRESS, TETHER_TOKEN_ADDRESS, WALLET_TOKENS } from '@/config/tokens';
import { openAccountsStore } from '../accountsStore';
import type { Account2, SimplexPayments } from './records';

const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
/**
 * Serves as an ETH and a BSC account in the same test, so a lookup by address alone would be
 * ambiguous.
 */
const EVM = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const store = openAccountsStore();

/**
 * The id contains the family, so one address can have an account on two chains. `more` is spread
 * last and can replace any default.
 */
const add = (address: string, family: CoinId, more: Partial<Account2> = {}) =>
  store.create({
    id: `${family}-${address}`,
    address,
    family,
    name: `Account ${family}`,
    alias: `@account_${family}`,
    type: 0,
    hide: false,
    showOnHome: true,
    createdAt: family,
    ...more,
  });
/**
 * Name and ticker equal the id, so sorting by name gives the order of the ids.
 */
const holding = (id: string, balance: string, more = {}) => ({
  id,
  name: id,
  abbr: id,
  balance,
  precision: 6,
  ...more,
});

beforeEach(() => {
  // Registering the device would send a request, and there is no server in this test.
  vi.spyOn(store, 'registerDevice').mockResolvedValue();
  // At noon, the seconds that the tests add never cross midnight, which would move a snapshot to
  // another day.
  vi.useFakeTimers({ now: new Date(2026, 11, 1, 12) });
});
afterEach(async () => {
  vi.useRealTimers();
  await store.deleteAll();
});

test('a new account has the fixed assets of its chain with a balance of 0, and the home screen shows them at once', async () => {
  await add(TRON, 1);
  await add('bc1q', 2);
  // Taken from the configured list, so the test still holds if a token is added there.
  const tron = WALLET_TOKENS.filter(({ family }) => family === 1).map(({ id }) => id);
  expect(
    store
      .currentBalances(1, TRON, false, false)
      .result.map(({ id, value }) => [id, value])
      .sort(),
  ).toEqual(tron.map((id) => [id, '0']).sort());
  expect(store.getAsset(RUX_ADDRESS)).toMatchObject({ isTRC20: true, fixed: true, hidePortfolio: false });
  expect(store.getAsset(2)).toMatchObject({ name: 'Bitcoin', precision: 8 });
  // One snapshot for each fixed Tron asset, plus one for Bitcoin.
  expect(store.snapshotList()).toHaveLength(tron.length + 1);
});

// With 6 decimals, 1500000 base units become 1.5. An amount that already has a fraction comes out
// unchanged. The last case skips the conversion; otherwise, 5 would be stored as 0.000005.
test.each([
  ['whole base units', holding('1002000', '1500000'), undefined, '1.5'],
  ['a fraction', holding('1002000', '1.5'), undefined, '1.5'],
  ['whole display units', holding('1002000', '5'), true, '5'],
])('a token balance is stored correctly if it is given in %s', async (_name, record, inDisplayUnits, value) => {
  await add(TRON, 1);
  await store.getBalancesController(TRON, 1).save(record, null, false, inDisplayUnits);
  expect(store.getBalancesController(TRON, 1).withStaking('1002000').total).toBe(value);
});

test('a token keeps its own decimals, even if it has none or a token list contains wrong ones', async () => {
  await add(TRON, 1);
  const decimals = () => store.getAsset('1000001')?.precision;
  // 0 is a valid number of decimals. If it were treated as missing, the 6 decimals of TRX would
  // apply and the balance would be 5 instead of 5000000.
  await store.getBalancesController(TRON, 1).save(holding('1000001', '5000000', { precision: 0 }));
  expect(store.getBalancesController(TRON, 1).value('1000001')).toBe('5000000');
  expect(decimals()).toBe(0);
  // Decimals that were read together with a balance replace the stored ones.
  await store.saveAssetBalance(TRON, '1000001', { balance: '50000', precision: 2 });
  expect(decimals()).toBe(2);
  // The 8 given here loses to the wallet's own list, which is consulted before the holding's
  // number.
  await store.getBalancesController(TRON, 1).save(holding(TETHER_TOKEN_ADDRESS, '1500000', { precision: 8 }));
  expect(store.getAsset(TETHER_TOKEN_ADDRESS)?.precision, "from the wallet's own list").toBe(6);
});

test('frozen, reserved and pending amounts are separated from the amount that can be spent', async () => {
  await Promise.all([add(TRON, 1), add('rXRP', 4), add(EVM, 3)]);
  await store.saveAssetBalance(TRON, '1', { balance: '5', freeze: { energy: { frozen: '2' } } });
  // The spendable balance is 0, so the reserve appears only in the total of 20 and not as
  // `staking`.
  await store.saveAssetBalance('rXRP', '4', { balance: '0', reservedBalance: '20' });
  // The 3 is already reduced by the outgoing 1. Adding the negative amount to the total would
  // subtract it twice, so the total stays 3.
  await store.saveAssetBalance(EVM, '3', { balance: '3', unconfirmedBalance: '-1' });
  const of = (address: string, family: CoinId) =>
    store.getBalancesController(address, family).withStaking(String(family));
  expect(of(TRON, 1)).toEqual({ value: '5', staking: '2', total: '7' });
  expect(of('rXRP', 4)).toEqual({ value: '0', staking: '0', total: '20' });
  expect(of(EVM, 3)).toEqual({ value: '3', staking: '-1', total: '3' });
  // Without the second argument, the result would be 7, because the frozen 2 would be included.
  expect(store.getBalancesController(TRON, 1).value('1', true)).toBe('5');
});

test('an ETH and a BSC account with the same address have separate names, balances and tokens', async () => {
  await Promise.all([add(EVM, 3), add(EVM, 26)]);
  await store.saveAssetBalance(EVM, '26', { balance: '7' });
  await store.getBalancesController(EVM, 3).save(holding('0xabc', '1000000', { precision: 18 }));
  // The asset 0xabc already belongs to ETH, so this call logs an error and returns without storing
  // anything. It doesn't reject, unlike `saveAssetBalance` below.
  await store.getBalancesController(EVM, 26).save(holding('0xabc', '9000000', { precision: 18 }));
  const ofBSC = store.saveAssetBalance(EVM, '0xabc', { balance: '9', type: 26, precision: 6 });
  await expect(ofBSC).rejects.toThrow('another chain');
  store.updateAlias(EVM, 3, 'Renamed', '@renamed');
  // The chain is checked before the write block, so the rejected call didn't change the decimals
  // to 6 either.
  expect(store.getAsset('0xabc')).toMatchObject({ family: 3, precision: 18 });
  expect(store.getAccount(EVM, 26)?.name).toBe('Account 26');
  await store.deleteAccount(EVM, 3);
  expect(store.getAccount(EVM, 3)).toBeUndefined();
  expect(store.getAccount(EVM, 26)?.name).toBe('Account 26');
  expect(store.getBalancesController(EVM, 26).value('26')).toBe('7');
});

test('balances are listed page by page, with fixed assets first and the others sorted by amount or by name', async () => {
  await add(TRON, 1);
  // As texts, "9" would sort after "11" and come first in a descending list, so these amounts show
  // that the comparison is numeric.
  for (const [id, balance] of [
    ['1000001', '9'],
    ['1000002', '11'],
    ['1000003', '0'],
  ] as const) {
    await store.getBalancesController(TRON, 1).save(holding(id, balance), false, false, true);
  }
  // Without a page, the page size of 4 has no effect. With one, fixed assets fill page 0
  // completely, and the other tokens follow on page 1.
  const free = (page?: number) =>
    store.currentBalances(1, TRON, true, false, page, 4).result.flatMap(({ id, fixed }) => (fixed ? [] : id));
  // The token with a balance of 0 is left out, because only fixed assets are listed with 0.
  expect(free()).toEqual(['1000002', '1000001']);
  expect(free(0)).toEqual([]);
  expect(free(1)).toEqual(['1000002', '1000001']);
  // Zero balances are included here, so three tokens match. Pages count from 0, so page 1 with two
  // per page holds just the third.
  const found = store.currentBalancesSearch('100000', 1, TRON, false, false, 1, 2);
  expect(found.total).toBe(3);
  expect(found.result).toHaveLength(1);
  await store.setBalanceFilter('NAME');
  expect(free()).toEqual(['1000001', '1000002']);
  expect(store.balanceSearch('1000003').map(({ value }) => value)).toEqual(['0']);
});

test('a hidden account disappears from the home screen, and the push back end gets the new list of addresses', async () => {
  await add(TRON, 1);
  store.toggleHide(TRON, 1);
  store.unhideAll();
  // Unhiding restores `hide` but doesn't put the account back on the home screen.
  expect(store.getAccount(TRON, 1)).toMatchObject({ hide: false, showOnHome: false });
  expect(store.registerDevice).toHaveBeenCalledTimes(2);
  expect(() => store.toggleHide('nobody', 1)).toThrow('no account');
  // Names and aliases are both compared without regard to case.
  expect(['ACCOUNT 1', '@Account_1', 'new'].filter((name) => store.isAliasUnique(name))).toEqual(['new']);
});

test('at most two snapshots of an asset are kept for each day, and the newest one counts', async () => {
  await add('bc1q', 2);
  const snapshot = (totalPrice: number) => ({ assetId: '2', amount: 1, price: 1, totalPrice, currency: 'USD' });
  for (const price of [1, 2, 3]) {
    vi.advanceTimersByTime(1000);
    await store.saveSnapshot(snapshot(price));
  }
  const all = () => store.db.objects('Snapshot').records.map(({ totalPrice }) => totalPrice);
  // The oldest snapshot of the day gives way, including the one with an amount of 0 from the
  // account's creation.
  expect(all()).toEqual([2, 3]);
  vi.advanceTimersByTime(86_400_000);
  await store.saveSnapshot(snapshot(4));
  // The limit applies per day, so the previous day keeps both of its snapshots.
  expect(all()).toEqual([2, 3, 4]);
  expect(store.snapshotList().map(({ totalPrice }) => totalPrice)).toEqual([4]);
});

test.each([3_600_000, 3 * 86_400_000, 365 * 86_400_000])(
  "a snapshot that was saved while the clock was %d ms ahead doesn't hide later ones",
  async (ahead) => {
    await add('bc1q', 2);
    const snapshot = (totalPrice: number) => ({ assetId: '2', amount: 1, price: 1, totalPrice, currency: 'USD' });
    vi.advanceTimersByTime(ahead);
    await store.saveSnapshot(snapshot(1));
    // The clock goes back, so the second snapshot has an earlier time than the first but must
    // still be the one that counts.
    vi.setSystemTime(Date.now() - ahead);
    await store.saveSnapshot(snapshot(2));
    expect(store.snapshotList().map(({ totalPrice }) => totalPrice)).toEqual([2]);
  },
);

test('the snapshots of many assets are saved in one write block, and at most two are kept for each day', async () => {
  await add(TRON, 1);
  const assets = store.allPortfolioAssets().records;
  const heard = vi.fn();
  const remove = store.db.addListener(store.db.objects('Snapshot'), heard);
  // Lets the listener's initial call happen before the first save. That call is the 1 in the
  // expected count.
  await Promise.resolve();
  const DAYS = 200;
  for (let day = 1; day <= DAYS; day++) {
    vi.advanceTimersByTime(86_400_000);
    // The last total of each day is the day's number, so the newest snapshot of each asset ends at
    // 200.
    for (const totalPrice of [1, 2, day]) {
      vi.advanceTimersByTime(1000);
      store.saveSnapshots(
        assets.map(({ id: assetId }) => ({ assetId, amount: 1, price: 1, totalPrice, currency: 'USD' })),
      );
      // Gives the listener a turn after each save, so that notifications are counted one by one.
      await Promise.resolve();
    }
  }
  remove();
  // 1 + 3 × 200 = 601 calls, however many assets each save contains. A write block per asset would
  // multiply that.
  expect(heard).toHaveBeenCalledTimes(1 + 3 * DAYS);
  expect(store.snapshotList().map(({ totalPrice }) => totalPrice)).toEqual(assets.map(() => DAYS));
  // Three snapshots per asset were saved today, and two remain.
  expect(store.getSnapshotHistory(new Date().setHours(0, 0, 0, 0), Date.now())).toHaveLength(2 * assets.length);
});

test('bandwidth, energy and the latest card payments of an address can be saved and read', async () => {
  await add(TRON, 1);
  expect(store.getBlocked(TRON)).toEqual({ bandwidth: 0, energy: 0 });
  store.saveFreeze({ address: TRON, bandwidth: { amount: '600' } });
  // Once a record exists, the amounts are texts, and the missing energy reads as "0".
  expect(store.getBlocked(TRON)).toEqual({ bandwidth: '600', energy: '0' });
  const orders = Array.from(
    { length: 25 },
    (_, index): Partial<SimplexPayments> => ({
      paymentId: String(index),
      eventName: '',
      createdAt: '',
      updatedAt: '',
      partnerEndUserId: TRON.toLowerCase(),
      timestamp: String(1000 + index),
    }),
  );
  store.savePaymentHistory(orders);
  // Only the newest 20 of the 25 payments are returned, latest first: ids 24 down to 5. They are
  // found although the payments hold the address in lower case.
  expect(store.getPaymentHistory().map(({ paymentId }) => paymentId)).toEqual(
    orders
      .map(({ paymentId }) => paymentId)
      .reverse()
      .slice(0, 20),
  );
});

test('a price is saved for its asset regardless of upper and lower case', async () => {
  await add(EVM, 3);
  await store.getBalancesController(EVM, 3).save(holding('0xabc', '1'));
  // The price text becomes a number, but a null change stays null, since converting it would turn
  // "unknown" into 0.
  await store.saveAssetPrice('0xABC', '0.1', null, 'EUR');
  expect(store.db.objectForKey('Asset', '0xabc')).toMatchObject({
    price: 0.1,
    priceChange: null,
    currency: 'EUR',
  });
});
