/** Everything in the accounts file but its transactions. */
import type { CoinId } from '@wallet-sdk/coins';
import { accountSchemasToDelete, PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import type { FreezeResource } from '@/utils/assets';
import { AssetRecords } from './assetRecords';
import type { Asset, Freeze, SimplexPayments, Snapshot, Vote } from './records';

/** A TRON address's resources, as far as its chain service could read them. */
export interface FreezeUpdate {
  address: string;
  bandwidth?: Partial<FreezeResource> | null;
  energy?: Partial<FreezeResource> | null;
}

type NewSnapshot = Pick<Snapshot, 'assetId' | 'amount' | 'totalPrice' | 'price' | 'currency'>;

const AT_ONCE = 500;

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);
const timeOf = ({ updated_at }: Snapshot) => updated_at;
const byTime = (one: Snapshot, other: Snapshot) => timeOf(other) - timeOf(one);
const isShown = ({ asset }: Snapshot) => asset?.hidePortfolio === false;

/** All but the newest. One from a time to come was dated by a clock that stood ahead, and would hide all that follow. */
function outdated(snapshots: readonly Snapshot[]) {
  const now = Date.now();
  const isAhead = (snapshot: Snapshot) => timeOf(snapshot) > now;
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
  // --- Snapshots of the portfolio ---

  private get snapshots() {
    return this.db.objects<Snapshot>('Snapshot');
  }

  async saveSnapshot(snapshot: NewSnapshot) {
    this.saveSnapshots([snapshot]);
  }

  saveSnapshots(snapshots: readonly NewSnapshot[]) {
    this.db.write(() => {
      const today = this.todaysSnapshots();
      for (const { assetId, amount, totalPrice, price, currency } of snapshots) {
        this.db.delete(outdated(today.filter((snapshot) => snapshot.assetId === assetId)));
        const asset = this.db.objectForKey<Asset>('Asset', assetId);
        const snapshot = { assetId, amount, totalPrice, price, currency, updated_at: Date.now(), asset };
        this.db.save<Snapshot>('Snapshot', snapshot);
      }
    });
  }

  /** Leaves an asset the newest snapshot of today. Runs inside the caller's write block. */
  reduceDailySnapshots(assetId: string) {
    this.db.delete(outdated(this.todaysSnapshots().filter((snapshot) => snapshot.assetId === assetId)));
  }

  /** There is one for every asset and day since the wallet was made: who needs the latest begins at the end. */
  private *snapshotsFromTheEnd() {
    const all = this.snapshots;
    for (let end = all.length; end > 0; end -= AT_ONCE) yield all.slice(Math.max(0, end - AT_ONCE), end).reverse();
  }

  /** Those of shown assets, and what a wrong clock dated later; newest first. */
  private todaysSnapshots(): Snapshot[] {
    const from = startOfDay(Date.now());
    const found: Snapshot[] = [];
    for (const part of this.snapshotsFromTheEnd()) {
      const today = part.filter(({ updated_at }) => startOfDay(updated_at) >= from);
      found.push(...today.filter(isShown));
      if (today.length === 0) break;
    }
    return found.sort(byTime);
  }

  getSnapshotHistory(from: number, to: number, assetId?: string, includeHidden = false): readonly Snapshot[] {
    const inTime = this.snapshots.filtered('updated_at >= $0 AND updated_at <= $1', from, to);
    const wanted = assetId === undefined ? inTime : inTime.filtered('assetId == $0', assetId);
    return wanted.records.filter((snapshot) => includeHidden || isShown(snapshot)).sort(byTime);
  }

  /** The newest snapshot of every asset, newest first. */
  snapshotList(includeHidden = false): Snapshot[] {
    const assets = includeHidden ? Number.POSITIVE_INFINITY : this.allPortfolioAssets().length;
    const newest = new Map<string, Snapshot>();
    for (const part of this.snapshotsFromTheEnd()) {
      // One that is dated back is at most as old as the day on which it was stored.
      const oldest = newest.size < assets ? 0 : startOfDay(Math.min(...[...newest.values()].map(timeOf)));
      if (oldest > 0 && part.every((snapshot) => timeOf(snapshot) < oldest)) break;
      for (const snapshot of part.filter((one) => includeHidden || isShown(one))) {
        const known = newest.get(snapshot.assetId);
        if (!known || timeOf(known) < timeOf(snapshot)) newest.set(snapshot.assetId, snapshot);
      }
    }
    return [...newest.values()].sort(byTime);
  }

  /** In place, by the order of the balance lists; fixed assets keep their places. */
  sortSnapshotByFilter(list: Snapshot[]): Snapshot[] {
    const isByName = this.getBalanceFilter() === 'NAME';
    return list.sort((one, other) => {
      if (one.asset?.fixed || other.asset?.fixed) return 0;
      return isByName ? (one.asset?.abbr ?? '').localeCompare(other.asset?.abbr ?? '') : other.amount - one.amount;
    });
  }

  snapshotValue(assetId: string): number {
    return this.snapshotList(true).find((snapshot) => snapshot.assetId === assetId)?.totalPrice ?? 0;
  }

  // --- TRON resources ---

  saveFreeze({ address, bandwidth, energy }: FreezeUpdate) {
    this.db.write(() =>
      this.db.save<Freeze>('Freeze', {
        id: address,
        address,
        bandwidth: resource(`${address}bandwidth`, bandwidth ?? {}),
        energy: resource(`${address}energy`, energy ?? {}),
      }),
    );
  }

  /** The units available now; the number 0 for an address without a record. */
  getBlocked(address: string) {
    const freeze = this.db.objectForKey<Freeze>('Freeze', address);
    return { bandwidth: freeze?.bandwidth?.amount ?? 0, energy: freeze?.energy?.amount ?? 0 };
  }

  /** The resources of the selected account. */
  get freeze(): Freeze | undefined {
    return this.db.objectForKey<Freeze>('Freeze', this.currentAddress ?? '');
  }

  saveVote(vote: Vote) {
    this.db.write(() => this.db.save<Vote>('Vote', vote));
  }

  get votes(): Vote | undefined {
    return this.db.objectForKey<Vote>('Vote', this.currentAddress ?? '');
  }

  // --- Card payments ---

  /** The latest orders of this wallet. */
  getPaymentHistory(): SimplexPayments[] {
    const mainAddress = this.mainAddress();
    if (!mainAddress) return [];
    const orders = this.db.objects<SimplexPayments>('SimplexPayments');
    return orders
      .filtered('partnerEndUserId CONTAINS[c] $0', mainAddress)
      .sorted('timestamp', true)
      .records.slice(0, PAGINATION_LIST_SIZE);
  }

  savePaymentHistory(orders: unknown) {
    if (!Array.isArray(orders)) return;
    try {
      this.db.write(() => {
        for (const order of orders) this.db.save<SimplexPayments>('SimplexPayments', order);
      });
    } catch (error) {
      logError('pe_erro_saving_payment', error);
    }
  }

  async clearAndSavePaymentHistory(orders: unknown) {
    await this.delete(this.getPaymentHistory());
    this.savePaymentHistory(orders);
  }

  // --- Wiping ---

  /** Deletes an account's rows. ETH and BSC accounts share an address: the other's balances stay. */
  async deleteAccount(address: string, family: CoinId) {
    this.db.write(() => {
      for (const { schema, column, addressComplement } of accountSchemasToDelete) {
        const value = (schema === 'Account2' ? `${family}-${address}` : address) + addressComplement;
        const rows = this.db.objects(schema).filtered(`${column} == $0`, value);
        this.db.delete(schema === 'Balance' ? rows.filtered('asset.family == $0 OR asset == null', family) : rows);
      }
    });
  }

  override async deleteAll(): Promise<boolean> {
    for (const schema of ['Balance', 'Asset', 'Snapshot', 'Account2', 'Configs'])
      await this.delete(this.db.objects(schema));
    return super.deleteAll();
  }
}
