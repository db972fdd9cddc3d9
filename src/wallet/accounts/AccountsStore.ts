/** Reads and writes everything in the accounts database except the transactions. */
import type { CoinId } from '@wallet-sdk/coins';
import { accountSchemasToDelete, PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import type { FreezeResource } from '@/utils/assets';
import { AssetRecords } from './assetRecords';
import type { Asset, Freeze, SimplexPayments, Snapshot, Vote } from './records';

/** The bandwidth and energy of a TRON address. A field is missing if it couldn't be read. */
export interface FreezeUpdate {
  address: string;
  bandwidth?: Partial<FreezeResource> | null;
  energy?: Partial<FreezeResource> | null;
}

type NewSnapshot = Pick<Snapshot, 'assetId' | 'amount' | 'totalPrice' | 'price' | 'currency'> &
  Partial<Pick<Snapshot, 'isSum'>>;

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);
const dayOf = ({ updated_at }: Snapshot) => startOfDay(updated_at);
const byTime = (one: Snapshot, other: Snapshot) => other.updated_at - one.updated_at;
const isShown = ({ asset }: Snapshot) => asset?.hidePortfolio === false;

/**
 * Returns the snapshots that can be deleted: all except the newest. Snapshots with a time in the future are deleted as
 * well. They were saved while the device's clock was wrong, and would count as the newest until that time.
 */
function outdated(snapshots: readonly Snapshot[]) {
  const now = Date.now();
  const isAhead = ({ updated_at }: Snapshot) => updated_at > now;
  return [...snapshots.filter(isAhead), ...snapshots.filter((snapshot) => !isAhead(snapshot)).slice(1)];
}

const resource = (id: string, { amount, frozen, expires, delegated }: Partial<FreezeResource> = {}) => ({
  id,
  amount: amount ?? '0',
  frozen: frozen ?? '0',
  expires: expires ?? '0',
  delegated: delegated ?? '0',
});

export class AccountsStore extends AssetRecords {
  // --- Snapshots: the total amount and value of an asset at a certain time ---

  async saveSnapshot(snapshot: NewSnapshot) {
    this.saveSnapshots([snapshot]);
  }

  saveSnapshots(snapshots: readonly NewSnapshot[]) {
    const updated_at = Date.now();
    this.db.write(() => {
      for (const { assetId, amount, totalPrice, price, currency, isSum } of snapshots) {
        this.reduceDailySnapshots(assetId);
        const asset = this.db.objectForKey('Asset', assetId);
        const snapshot = { assetId, amount, totalPrice, price, currency, isSum, updated_at, asset };
        this.db.save('Snapshot', snapshot);
      }
    });
  }

  /**
   * Deletes all of today's snapshots of an asset except the newest. Must be called inside a write block of the
   * database.
   */
  reduceDailySnapshots(assetId: string) {
    const today = startOfDay(Date.now());
    const latest = this.latestSnapshots(assetId).filter((snapshot) => isShown(snapshot) && dayOf(snapshot) >= today);
    this.db.delete(outdated(latest));
  }

  /**
   * Returns the snapshots of an asset from the last day that has any, newest first. Searches from the end of the stored
   * list, because the list can contain years of snapshots. The result has to be sorted, because an asset's first
   * snapshot is stored with the time at which the day began.
   */
  private latestSnapshots(assetId: string): Snapshot[] {
    const all = this.db.objectsWith('Snapshot', 'assetId', assetId);
    const found: Snapshot[] = [];
    for (let end = all.length; end > 0; end--) {
      const [snapshot] = all.slice(end - 1, end);
      if (!snapshot || (found[0] && dayOf(found[0]) !== dayOf(snapshot))) break;
      found.push(snapshot);
    }
    return found.sort(byTime);
  }

  getSnapshotHistory(from: number, to: number, assetId?: string, includeHidden = false): readonly Snapshot[] {
    const all =
      assetId === undefined ? this.db.objects('Snapshot') : this.db.objectsWith('Snapshot', 'assetId', assetId);
    const wanted = all.filtered('updated_at >= $0 AND updated_at <= $1', from, to);
    return wanted.records.filter((snapshot) => includeHidden || isShown(snapshot)).sort(byTime);
  }

  latestSnapshot(assetId: string): Snapshot | undefined {
    return this.latestSnapshots(assetId)[0];
  }

  /**
   * Returns the newest snapshot of every asset. Fixed assets, which every wallet has, come first. The order doesn't
   * depend on the time of the snapshots: the home screen lists assets with equal amounts in this order, and its rows
   * must not change places at a refresh.
   */
  snapshotList(includeHidden = false): Snapshot[] {
    const assets = includeHidden ? this.allAssets() : this.allPortfolioAssets();
    const newest = assets.sorted('fixed', true).records.flatMap(({ id }) => this.latestSnapshot(id) ?? []);
    return newest.filter((snapshot) => includeHidden || isShown(snapshot));
  }

  /**
   * Sorts the given list in place, by amount or by name, as the user has chosen for the balance lists. Compares two
   * snapshots as equal if either belongs to a fixed asset, which every wallet has.
   */
  sortSnapshotByFilter(list: Snapshot[]): Snapshot[] {
    const isByName = this.getBalanceFilter() === 'NAME';
    return list.sort((one, other) => {
      if (one.asset?.fixed || other.asset?.fixed) return 0;
      return isByName ? (one.asset?.abbr ?? '').localeCompare(other.asset?.abbr ?? '') : other.amount - one.amount;
    });
  }

  snapshotValue(assetId: string): number {
    return this.latestSnapshot(assetId)?.totalPrice ?? 0;
  }

  // --- TRON resources ---

  saveFreeze({ address, bandwidth, energy }: FreezeUpdate) {
    this.db.write(() =>
      this.db.save('Freeze', {
        id: address,
        address,
        bandwidth: resource(`${address}bandwidth`, bandwidth ?? {}),
        energy: resource(`${address}energy`, energy ?? {}),
      }),
    );
  }

  /** Returns the bandwidth and energy that an address can use now. Both are 0 if they were never read. */
  getBlocked(address: string) {
    const freeze = this.db.objectForKey('Freeze', address);
    return { bandwidth: freeze?.bandwidth?.amount ?? 0, energy: freeze?.energy?.amount ?? 0 };
  }

  /** The bandwidth and energy of the selected account. */
  get freeze(): Freeze | undefined {
    return this.db.objectForKey('Freeze', this.currentAddress ?? '');
  }

  saveVote(vote: Vote) {
    this.db.write(() => this.db.save('Vote', vote));
  }

  get votes(): Vote | undefined {
    return this.db.objectForKey('Vote', this.currentAddress ?? '');
  }

  // --- Card payments ---

  /** Returns the latest card payments of this wallet. */
  getPaymentHistory(): SimplexPayments[] {
    const mainAddress = this.mainAddress();
    if (!mainAddress) return [];
    const orders = this.db.objects('SimplexPayments');
    return orders
      .filtered('partnerEndUserId CONTAINS[c] $0', mainAddress)
      .sorted('timestamp', true)
      .records.slice(0, PAGINATION_LIST_SIZE);
  }

  savePaymentHistory(orders: unknown) {
    if (!Array.isArray(orders)) return;
    try {
      this.db.write(() => {
        for (const order of orders) this.db.save('SimplexPayments', order);
      });
    } catch (error) {
      logError('pe_erro_saving_payment', error);
    }
  }

  async clearAndSavePaymentHistory(orders: unknown) {
    await this.delete(this.getPaymentHistory());
    this.savePaymentHistory(orders);
  }

  // --- Deleting ---

  /**
   * Deletes an account and its balances. An ETH and a BSC account can have the same address, so the balances on the
   * other chain are kept.
   */
  async deleteAccount(address: string, family: CoinId) {
    this.db.write(() => {
      for (const { schema, column, addressComplement } of accountSchemasToDelete) {
        const value = (schema === 'Account2' ? `${family}-${address}` : address) + addressComplement;
        const isOfAccount = (record: { id: string; address?: string; asset?: Asset | null }) =>
          record[column] === value && (record.asset?.family ?? family) === family;
        this.db.delete(this.db.objects(schema).records.filter(isOfAccount));
      }
    });
  }

  override async deleteAll(): Promise<boolean> {
    for (const schema of ['Balance', 'Asset', 'Snapshot', 'Account2', 'Configs'] as const)
      await this.delete(this.db.objects(schema));
    return super.deleteAll();
  }
}
