/** Calculates the total amount of each asset in all accounts on the home screen. */
import type { CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { AccountsStore } from './AccountsStore';
import type { Snapshot } from './records';

interface Sum {
  amount: number;
  /** The time at which the oldest of the added balances was read, in milliseconds. */
  readAt: number;
}

/** Returns a function that adds up the stored balances of an asset in all accounts on the home screen. */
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
      // A time in the future was stored while the device's clock was wrong. The real time is unknown, so 0 is used.
      readAt: Math.min(now, ...holdings.map(({ readAt }) => (readAt > now ? 0 : readAt))),
    };
  };
}

/**
 * Returns the total amount and value of each asset on the home screen. The amount is either the total that the back end
 * has calculated, or the sum of the balances that were read from the chains, whichever is more recent. The value is
 * calculated with the asset's current price. `currency` is the currency of that price, or null if the amount was never
 * read.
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
      assetId,
      asset,
      updated_at,
      isSum,
      amount,
      price,
      totalPrice: new BigNumber(amount).times(price).toNumber(),
      currency: isRead ? asset.currency : null,
    };
  });
}

/**
 * Must be called after balances of an asset were read from the chain. Until then, the home screen may show the total
 * that the back end has calculated. If the sum of the balances is equal to this total, or if all balances were read
 * after it, the home screen shows the sum from now on.
 */
export function compareWithHome(store: AccountsStore, assetId: string) {
  const snapshot = store.latestSnapshot(assetId);
  if (!snapshot?.asset || snapshot.isSum) return;
  const { amount, readAt } = createSum(store)(snapshot.asset);
  if (amount === snapshot.amount || readAt >= snapshot.updated_at) {
    store.write(() => store.db.update(snapshot, { isSum: true }));
  }
}
