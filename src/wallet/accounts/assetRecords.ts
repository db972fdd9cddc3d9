/** The part of the accounts store that reads and writes balances and assets. */

import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { logError } from '@/config/logging';
import { WALLET_TOKENS } from '@/config/tokens';
import type { Collection, SortOrder } from '@/platform/database';
import { type HeldBalance, isMainToken, parseFrozenByCoin } from '@/utils/assets';
import { AccountRecords } from './accountRecords';
import { isUnread } from './balanceControllers';
import type { Asset, Balance } from './records';

/** The fields of an asset, without its links to other records and without its token flags. */
export type AssetFields = Omit<
  Asset,
  'link' | 'snapshotLink' | 'options' | 'isTRC20' | 'isERC20' | 'isBEP2' | 'isBEP20'
>;
type Flags = Pick<Asset, 'isTRC20' | 'isERC20'>;

/** A balance, together with the fields of its asset. */
export interface BalanceRow extends AssetFields, Flags {
  balanceId: string;
  address: string;
  value: string;
  frozen: string;
  isUnread: boolean;
}

export interface BalancePage {
  total: number;
  result: BalanceRow[];
}

/**
 * A balance that a chain service has read for an address and an asset. The amounts are in coins or tokens, not in base
 * units.
 */
export interface HoldingUpdate extends HeldBalance {
  balance?: string | number | null;
  /** The id of the coin on whose chain the balance was read. */
  type?: number;
  /** The number of decimals with which `balance` was calculated. */
  precision?: number;
}

interface AssetPrice {
  /** The asset's id. Upper and lower case don't matter. */
  assetId: string;
  price: string | number;
  priceChange: string | number | null;
}

const BY_NAME: SortOrder<Balance> = [['asset.abbr'], ['asset.name']];
const FIXED_FIRST: SortOrder<Balance> = [['asset.fixed', true]];

const withFlags = (asset: Asset): AssetFields & Flags => ({
  ...(asset as AssetFields),
  isTRC20: asset.isTRC20,
  isERC20: asset.isERC20,
});

const toRow = (balance: Balance): BalanceRow => {
  const { id: balanceId, address, value, frozen, asset } = balance;
  if (!asset) throw new Error(`The balance ${balanceId} has no asset`);
  return { balanceId, address, value, frozen, isUnread: isUnread(balance), ...withFlags(asset) };
};

const toText = (amount: string | number) => new BigNumber(amount || 0).toFixed();

export class AssetRecords extends AccountRecords {
  private get storedBalances() {
    return this.db.objects('Balance').filtered('asset != null');
  }

  private get assets() {
    return this.db.objects('Asset');
  }

  private inListOrder(balances: Collection<Balance>) {
    return this.getBalanceFilter() === 'NAME' ? balances.sorted(BY_NAME) : balances;
  }

  /** Returns one balance of each asset, regardless of the address that it belongs to. Fixed assets come first. */
  private onePerAsset(balances: Collection<Balance>) {
    const seen = new Set<string>();
    return this.inListOrder(balances)
      .sorted(FIXED_FIRST)
      .records.filter(({ asset }) => asset && !seen.has(asset.id) && seen.add(asset.id));
  }

  // --- Balances ---

  balances(includeHidden = false, family?: CoinId): Balance[] {
    const ofFamily =
      family === undefined ? this.storedBalances : this.storedBalances.filtered('asset.family == $0', family);
    return this.onePerAsset(includeHidden ? ofFamily : ofFamily.filtered('asset.hide != true'));
  }

  /** Returns the balances of all assets whose name, ticker or id begins with the text. Bitcoin comes first. */
  balanceSearch(text: string, family?: CoinId): BalanceRow[] {
    const found = this.storedBalances.filtered(
      'asset.name BEGINSWITH[c] $0 OR asset.abbr BEGINSWITH[c] $0 OR asset.id BEGINSWITH[c] $0',
      text,
    );
    const rows = this.onePerAsset(family === undefined ? found : found.filtered('asset.family == $0', family)).map(
      toRow,
    );
    const isBitcoin = ({ id }: BalanceRow) => id === String(COIN.BTC);
    return [...rows.filter(isBitcoin), ...rows.filter((row) => !isBitcoin(row))];
  }

  /**
   * Returns the balances of an address, sorted by amount or by name. Fixed assets, which every wallet has, come first.
   * Without `page`, returns all balances at once.
   */
  currentBalances(
    family: CoinId,
    address: string,
    positiveOrFixedOnly = true,
    hidden = true,
    page?: number,
    pageSize = 1000,
  ): BalancePage {
    const balances = this.storedBalances.filtered(
      'address == $0 AND asset.family == $1 AND asset.hide == $2',
      address,
      family,
      hidden,
    );
    const isShown = ({ value, asset }: Balance) => {
      const amount = new BigNumber(value);
      return amount.gt(0) || (amount.isZero() && (!positiveOrFixedOnly || asset?.fixed === true));
    };
    const byAmount = (one: Balance, other: Balance) => new BigNumber(other.value).comparedTo(one.value) ?? 0;
    const isByName = this.getBalanceFilter() === 'NAME';
    const ordered = this.inListOrder(balances).records.filter(isShown);
    if (!isByName) ordered.sort(byAmount);
    const selected = [...ordered.filter(({ asset }) => asset?.fixed), ...ordered.filter(({ asset }) => !asset?.fixed)];
    const slice = page === undefined ? selected : selected.slice(page * pageSize, (page + 1) * pageSize);
    return { total: selected.length, result: slice.map(toRow) };
  }

  /** Returns the balances of an address whose asset has a name or ticker that contains the text. */
  currentBalancesSearch(
    text: string,
    family: CoinId,
    address: string,
    positiveOrFixedOnly = true,
    hidden = true,
    page = 0,
    pageSize = 1000,
  ): BalancePage {
    const wanted = text.toLowerCase();
    const found = this.currentBalances(family, address, positiveOrFixedOnly, hidden).result.filter(({ name, abbr }) =>
      [name, abbr].some((word) => word?.toLowerCase().includes(wanted)),
    );
    return { total: found.length, result: found.slice(page * pageSize, (page + 1) * pageSize) };
  }

  isUnread(address: string, assetId: string): boolean {
    return isUnread(this.db.objectForKey('Balance', `${address}-${assetId}`));
  }

  /**
   * Adds the missing balances of an asset, one for each account on the asset's chain. The new balances count as unread,
   * so the wallet shows them as unknown and not as 0.
   */
  addMissingBalances(assetId: string) {
    const asset = this.db.objectForKey('Asset', assetId);
    if (!asset) return;
    this.db.write(() => {
      for (const { address } of this.filterByFamily(asset.family).records) {
        const id = `${address}-${assetId}`;
        if (!this.db.objectForKey('Balance', id)) this.db.save('Balance', { id, address, asset });
      }
    });
  }

  /** Saves how much of a token each address has staked. Staked amounts aren't included in the balances. */
  saveStakes(assetId: string, stakes: ReadonlyMap<string, string>) {
    this.db.write(() => {
      const asset = this.db.objectForKey('Asset', assetId);
      for (const [address, staked] of stakes) {
        const id = `${address}-${assetId}`;
        const isNew = this.db.objectForKey('Balance', id)?.staked !== staked;
        if (isNew) this.db.save('Balance', { id, address, asset, staked });
      }
    });
  }

  getTokenValue(balanceId: string): string | number {
    return this.db.objectForKey('Balance', balanceId)?.value ?? 0;
  }

  /** Saves a balance that a chain service has read. The asset must be stored already. */
  async saveAssetBalance(address: string, assetId: string, record: HoldingUpdate) {
    const id = `${address}-${assetId}`;
    const known = this.db.objectForKey('Balance', id);
    try {
      const asset = this.db.objectForKey('Asset', assetId);
      const { balance, unconfirmedBalance, reservedBalance, freeze, type, precision } = record;
      // ETH and BSC can each have a token at the same address. A balance on one chain must not be stored as the balance
      // on the other.
      if (asset && type !== undefined && type !== asset.family) throw new Error('The asset belongs to another chain');
      const frozen = () => parseFrozenByCoin({ ...record, id: assetId }, asset?.family);
      const isGiven = (amount: unknown): amount is string | number => amount !== undefined && amount !== null;
      this.db.write(() => {
        // The decimals that were read with the balance replace those from a token list. Transfers must use the same
        // decimals as the balance, or they would send a wrong amount.
        if (asset && precision !== undefined && precision !== asset.precision) this.db.update(asset, { precision });
        this.db.save('Balance', {
          id,
          ...(isGiven(balance) && { value: toText(balance) }),
          ...(isGiven(unconfirmedBalance) && { unconfirmedValue: toText(unconfirmedBalance) }),
          ...(isGiven(reservedBalance) && { reservedValue: toText(reservedBalance) }),
          ...((isGiven(freeze) || !known) && { frozen: frozen() }),
          readAt: Date.now(),
          ...(!known && { address, asset }),
        });
      });
    } catch (error) {
      logError(known ? 'zel_update_balance_data_error' : 'zel_save_balance_data_error', error);
      throw new Error(String(error));
    }
  }

  // --- Assets ---

  getAsset(id: string | number): (AssetFields & Flags) | null {
    const asset = this.db.objectForKey('Asset', id);
    return asset ? withFlags(asset) : null;
  }

  getAssetNameById(id: string | number): string {
    return this.getAsset(id)?.name ?? '';
  }

  assetsSearch(
    text: string,
    family: CoinId | null = null,
    sort: SortOrder<Asset> = [['fixed', true]],
  ): readonly Asset[] {
    const found = this.assets.filtered('name BEGINSWITH[c] $0 OR abbr BEGINSWITH[c] $0 OR id BEGINSWITH[c] $0', text);
    const ofFamily = family === null ? found : found.filtered('family == $0', family);
    return ofFamily.sorted([['abbr'], ['name']]).sorted(sort).records;
  }

  allAssets() {
    return this.assets;
  }

  allPortfolioAssets(hidden = false) {
    return this.assets.filtered('hidePortfolio == $0', hidden);
  }

  /** Returns the assets of the eleven coins, in the order in which the wallet lists them. */
  familyAssets(): Asset[] {
    return WALLET_TOKENS.filter(({ id }) => isMainToken(id)).flatMap(
      ({ id }) => this.db.objectForKey('Asset', id) ?? [],
    );
  }

  async saveAssetPrice(
    assetId: string,
    price: string | number,
    priceChange: string | number | null,
    currency: string = DEFAULT_CURRENCY,
  ) {
    this.saveAssetPrices([{ assetId, price, priceChange }], currency);
  }

  /** Saves all prices in one write block, because every write block makes all screens update their rows. */
  saveAssetPrices(prices: readonly AssetPrice[], currency: string) {
    const assets = new Map(this.assets.records.map((asset) => [asset.id.toLowerCase(), asset]));
    this.db.write(() => {
      for (const { assetId, price, priceChange } of prices) {
        const asset = assets.get(assetId.toLowerCase());
        const change = priceChange === null ? null : Number(priceChange);
        if (asset) this.db.update(asset, { price: Number(price), priceChange: change, currency });
      }
    });
  }

  async updatedAssetData(assetId: string, { id: _id, family: _family, ...fields }: Partial<AssetFields>) {
    this.changeAsset(assetId, fields);
  }

  private changeAsset(assetId: string, changes: Partial<Asset>) {
    const asset = this.db.objectForKey('Asset', assetId);
    if (asset) this.db.write(() => this.db.update(asset, changes));
  }

  private changeAssets(assets: Iterable<Asset>, changes: Partial<Asset>) {
    this.db.write(() => {
      for (const asset of assets) this.db.update(asset, changes);
    });
  }

  toggleAssetVisible(assetId: string, hide: boolean) {
    this.changeAsset(assetId, { hide });
  }

  /** Shows or hides all assets, except the fixed ones, which always stay visible. */
  toggleAllAssetVisible(hide: boolean) {
    this.changeAssets(this.assets.filtered('fixed != true'), { hide });
  }

  portifolioToggleVisible(assetId: string, hidePortfolio: boolean) {
    this.changeAsset(assetId, { hidePortfolio });
  }

  setAllportifolioToggleVisible(visible: boolean) {
    this.changeAssets(this.assets, { hidePortfolio: !visible });
  }

  unhideFixedTokens() {
    const stored = WALLET_TOKENS.flatMap(({ id }) => this.db.objectForKey('Asset', id) ?? []);
    this.changeAssets(stored, { fixed: true, hide: false });
  }
}
