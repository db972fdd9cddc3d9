/** Everything in the accounts file but its transactions. */
import { accountSchemasToDelete, PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import type { Collection } from '@/platform/database';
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

const NEWEST_FIRST = [['updated_at', true]] as const;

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

  private newestFirst(snapshots: Collection<Snapshot>, includeHidden: boolean) {
    const shown = includeHidden ? snapshots : snapshots.filtered('asset.hidePortfolio == false');
    return shown.sorted(NEWEST_FIRST).records;
  }

  async saveSnapshot({ assetId, amount, totalPrice, price, currency }: NewSnapshot) {
    this.db.write(() => {
      this.reduceDailySnapshots(assetId);
      const asset = this.db.objectForKey<Asset>('Asset', assetId);
      const snapshot = { assetId, amount, totalPrice, price, currency, updated_at: Date.now(), asset };
      this.db.save<Snapshot>('Snapshot', snapshot);
    });
  }

  /** Leaves an asset the newest snapshot of today. Runs inside the caller's write block. */
  reduceDailySnapshots(assetId: string) {
    const from = new Date().setHours(0, 0, 0, 0);
    const to = new Date().setHours(23, 59, 59, 999);
    this.db.delete(this.getSnapshotHistory(from, to, assetId).slice(1));
  }

  getSnapshotHistory(from: number, to: number, assetId?: string, includeHidden = false): readonly Snapshot[] {
    const inTime = this.snapshots.filtered('updated_at >= $0 AND updated_at <= $1', from, to);
    return this.newestFirst(assetId === undefined ? inTime : inTime.filtered('assetId == $0', assetId), includeHidden);
  }

  /** The newest snapshot of every asset, newest first. */
  snapshotList(includeHidden = false): Snapshot[] {
    const seen = new Set<string>();
    return this.newestFirst(this.snapshots, includeHidden).filter(
      ({ assetId }) => !seen.has(assetId) && seen.add(assetId),
    );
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
  async deleteAccount(address: string, family: number) {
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
