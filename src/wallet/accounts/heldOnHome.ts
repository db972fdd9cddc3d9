/** What the accounts on the home screen hold together of each asset. */
import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { AccountsStore } from './AccountsStore';
import type { Snapshot } from './records';

interface Sum {
  amount: number;
  /** When the balance was read that waits longest to be read anew. */
  readAt: number;
}

/** Adds up the stored balances of an asset. */
export function createSum(store: AccountsStore) {
  const addresses = new Map<CoinId, readonly string[]>();
  const addressesOf = (family: CoinId) => {
    const known = addresses.get(family) ?? store.filterByFamily(family, true).records.map(({ address }) => address);
    addresses.set(family, known);
    return known;
  };
  return ({ id, family }: { id: string; family: CoinId }): Sum => {
    const holdings = addressesOf(family).map((address) => store.getBalancesController(address, family).holding(id));
    const amounts = holdings.flatMap(({ total, staked }) => [total, staked ?? 0]);
    const now = Date.now();
    return {
      amount: BigNumber.sum(0, ...amounts).toNumber(),
      // A time to come is a wrong clock's.
      readAt: Math.min(now, ...holdings.map(({ readAt }) => (readAt > now ? 0 : readAt))),
    };
  };
}

/**
 * The back end tells the sum over all accounts, the chains tell the balance of each: whichever knows more counts. Its value
 * is always that at the asset's present price, in the currency of that price. Without a currency nobody has
 * read it.
 */
export function heldOnHome(store: AccountsStore): Snapshot[] {
  const sumOf = createSum(store);
  return store.snapshotList().map((snapshot) => {
    const { asset, assetId, updated_at, isSum } = snapshot;
    if (!asset) return snapshot;
    const sum = sumOf(asset);
    const amount = isSum ? sum.amount : snapshot.amount;
    const price = asset.price ?? 0;
    const isRead = snapshot.currency || sum.readAt > 0 || amount > 0;
    return {
      ...{ assetId, asset, updated_at, isSum, amount, price },
      totalPrice: new BigNumber(amount).times(price).toNumber(),
      currency: isRead ? asset.currency : null,
    };
  });
}

/**
 * To be called when balances of an asset were read. Once they make up what the back end told, or all were read since, they
 * know more.
 */
export function compareWithHome(store: AccountsStore, assetId: string) {
  const snapshot = store.latestSnapshot(assetId);
  if (!snapshot?.asset || snapshot.isSum) return;
  const { amount, readAt } = createSum(store)(snapshot.asset);
  if (amount === snapshot.amount || readAt >= snapshot.updated_at) {
    store.write(() => store.db.update(snapshot, { isSum: true }));
  }
}
