/** Writes and reads the stored balances of one address on one chain. */

import { byCoin, CHAINS, COIN, type CoinId, type Ticker } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { COIN_PROFILES, profileOf } from '@/config/coins';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { DEFAULT_ICON_URL } from '@/config/links';
import { logError } from '@/config/logging';
import { CVLT_TOKEN_ID, WALLET_TOKENS } from '@/config/tokens';
import type { Database } from '@/platform/database';
import { weiToNumber } from '@/utils/amounts';
import { type HeldBalance, listedDecimals, parseFrozenByCoin, type TokenFlags } from '@/utils/assets';
import { isUrl } from '@/utils/texts';
import { TokenIcons } from '@/utils/tokenIcons';
import { createFlag } from './flags';
import type { Asset, Balance, Snapshot } from './records';

export interface CoinDefinition {
  name: Ticker;
  /** A transaction's page is this and its id. */
  explorerUrl: string;
}

export const CoinList: Readonly<Record<CoinId, CoinDefinition>> = byCoin((name) => ({
  name,
  explorerUrl: COIN_PROFILES[name].explorerUrl,
}));

export const CoinControllers = {
  /** TRX for a family that doesn't exist. */
  Coin: (family: CoinId): CoinDefinition => CoinList[family] ?? CoinList[COIN.TRX],
};

/** Decimals of each coin. @public */
export const defaultPrecision = byCoin((ticker) => CHAINS[ticker].decimals);

/** @public */
export const defaultIcons = byCoin((ticker) => TokenIcons.getFamilyIcon(COIN[ticker]));

/** A coin or token with an address's holding of it, as chain services and the token search answer it. */
export interface AssetHolding extends TokenFlags, HeldBalance {
  id: string;
  name: string;
  abbr?: string | null;
  balance: string | number;
  /** The family; records of the token search call it so. */
  type?: number;
  family?: CoinId;
  precision?: number | string;
  icon?: string | null;
  frozen?: string | number;
}

/** Decimal texts in display units: what can be spent, what is held aside, and both. */
export interface BalanceWithStaking {
  value: string;
  staking: string;
  total: string;
}

/** What an account holds of an asset: the one answer that every list and screen shows. */
export interface Holding extends BalanceWithStaking {
  isUnread: boolean;
  /** When it was last read, in milliseconds; 0 when nobody knows. */
  readAt: number;
  /** ZEL that is staked beside the total; null when it was never read, or there is nothing to stake. */
  staked: string | null;
  /** What the total is worth in the currency, which is the one that the asset was last priced in. */
  worth: number;
  currency: string;
}

/** A zero that nobody has read: how much there is, is unknown. */
export const isUnread = (balance?: Balance) =>
  !balance?.readAt &&
  [balance?.value, balance?.frozen, balance?.unconfirmedValue, balance?.reservedValue].every((part) => !Number(part));

const startOfDay = () => new Date().setHours(0, 0, 0, 0);

export class BalancesController {
  private address = '';

  constructor(
    private readonly db: Database,
    private readonly family: CoinId,
  ) {}

  setAddress(address: string) {
    this.address = address;
    return this;
  }

  _get(assetId: string | number) {
    return this.db.objectForKey<Balance>('Balance', `${this.address}-${assetId}`);
  }

  /** A new account's zero balances and the wallet's own assets of its chain. What the user has switched off stays off. */
  async init() {
    this.db.write(() => {
      for (const token of WALLET_TOKENS.filter(({ family }) => family === this.family)) {
        const { id, name, abbr, icon, precision, family, canStake, canFreeze, canVotes, hasTokens } = token;
        const isKnown = this.db.objectForKey('Asset', id) !== undefined;
        const asset = this.saveAsset(
          {
            ...{ id, name, abbr, icon, precision, family, canStake, canFreeze, canVotes, hasTokens, fixed: true },
            ...(!isKnown && { hide: false, hidePortfolio: false }),
          },
          token,
          true,
        );
        this.saveBalance({ id: `${this.address}-${id}`, value: '0', address: this.address, frozen: '0', asset });
      }
    });
  }

  /** Runs inside the caller's write block. An asset that is there keeps its flag, and what home knows of it. */
  saveAsset(asset: Partial<Asset> & { id: string; family: CoinId }, flags: TokenFlags = asset, withSnapshot = false) {
    const isKnown = this.db.objectForKey('Asset', asset.id);
    const options = isKnown ? undefined : createFlag(this.db, asset.id, { ...flags, family: asset.family });
    const saved = this.db.save<Asset>('Asset', { ...asset, options });
    const isNewToHome = this.db.objectsWith('Snapshot', 'assetId', asset.id).length === 0;
    if (withSnapshot && isNewToHome && asset.id !== CVLT_TOKEN_ID) {
      const nothing = { amount: 0, price: 0, totalPrice: 0 };
      this.db.save<Snapshot>('Snapshot', { assetId: asset.id, ...nothing, updated_at: startOfDay(), asset: saved });
    }
    return saved;
  }

  /** Runs inside the caller's write block. */
  saveBalance(balance: Partial<Balance>) {
    return this.db.save<Balance>('Balance', balance);
  }

  /**
   * Stores a coin or token that is new to the address, with its balance. Amounts are whole base units, or in display
   * units as the chain services answer them.
   */
  async save(holding: AssetHolding | null | undefined, hide?: boolean | null, fixed = false, inDisplayUnits = false) {
    if (!holding) return;
    const hasTokens = profileOf(this.family).tokenFlag !== undefined;
    const assetId = hasTokens ? holding.id : String(this.family);
    const known = this.db.objectForKey<Asset>('Asset', assetId);
    if (known && known.family !== this.family) {
      // ETH and BSC share addresses and may share a contract's; a stored asset must not change its chain.
      logError('cv_save_asset', new Error('The asset belongs to another chain'), { asset: assetId });
      return;
    }
    // Many tokens have no decimals: with the coin's instead, a later transfer would send a million times as much.
    const told = (hasTokens ? holding.precision : undefined) ?? defaultPrecision[this.family];
    const precision = listedDecimals(this.family, assetId) ?? Number(told);
    const amount = (value?: string | number | null) =>
      inDisplayUnits ? new BigNumber(value || 0).toFixed() : weiToNumber(value, precision);

    this.db.write(() => {
      const balance = this.saveBalance({
        id: `${this.address}-${assetId}`,
        value: amount(holding.balance),
        address: this.address,
        frozen: this.family === COIN.TRX ? frozenTRX(holding) : '0',
        ...(this.family !== COIN.TRX && { unconfirmedValue: amount(holding.unconfirmedBalance) }),
        ...(this.family === COIN.XRP && { reservedValue: amount(holding.reservedBalance) }),
        ...(inDisplayUnits && { readAt: Date.now() }),
      });
      if (balance.asset) return;
      const { name, abbr, icon } = holding;
      const asset = this.saveAsset(
        {
          ...{ id: assetId, name, abbr: abbr || name, family: this.family, precision },
          icon: isUrl(icon) ? icon : DEFAULT_ICON_URL,
          ...(hasTokens && { fixed }),
          ...(hasTokens && typeof hide === 'boolean' && { hide, hidePortfolio: hide }),
        },
        holding,
      );
      this.saveBalance({ id: balance.id, asset });
    });
  }

  /** What the address holds; TRX counts what it has frozen unless told not to. */
  value(assetId: string, excludeFrozen = false): string {
    if (!assetId) throw new Error('assetID is required');
    const balance = this._get(assetId);
    if (!balance) return '0';
    const withFrozen = !excludeFrozen && assetId === String(COIN.TRX);
    return new BigNumber(balance.value).plus(withFrozen ? balance.frozen : 0).toFixed();
  }

  withStaking(assetId: string): BalanceWithStaking {
    const balance = this._get(assetId);
    if (!balance) return { value: '0', staking: '0', total: '0' };
    const { value, frozen, unconfirmedValue, reservedValue } = balance;
    const plus = (held: BigNumber.Value) => new BigNumber(value).plus(held).toFixed();
    switch (this.family) {
      case COIN.TRX:
        return assetId === String(COIN.TRX)
          ? { value, staking: frozen, total: plus(frozen) }
          : { value, staking: '0', total: value };
      case COIN.XRP: {
        const reserved = reservedValue || '0';
        const hasValue = new BigNumber(value).gt(0);
        return { value: hasValue ? value : '0', staking: hasValue ? reserved : '0', total: plus(reserved) };
      }
      default: {
        const pending = unconfirmedValue || '0';
        // What is going out is missing from the value already.
        return { value, staking: pending, total: plus(BigNumber.max(pending, 0)) };
      }
    }
  }

  holding(assetId: string): Holding {
    const balance = this._get(assetId);
    const { price, currency } = this.db.objectForKey<Asset>('Asset', assetId) ?? {};
    const amounts = this.withStaking(assetId);
    return {
      ...amounts,
      isUnread: isUnread(balance),
      readAt: balance?.readAt ?? 0,
      staked: balance?.staked ?? null,
      worth: price && price > 0 ? new BigNumber(amounts.total).times(price).toNumber() : 0,
      currency: currency ?? DEFAULT_CURRENCY,
    };
  }

  staking(assetId: string) {
    return this._get(assetId)?.frozen;
  }

  formated(assetId: string): string {
    const balance = this._get(assetId);
    if (!balance) return '0';
    const total = new BigNumber(balance.value).plus(balance.frozen);
    return total.toFixed(balance.asset?.precision ?? 0, BigNumber.ROUND_DOWN);
  }
}

const frozenTRX = (holding: AssetHolding) =>
  holding.frozen === undefined
    ? parseFrozenByCoin({ ...holding, id: String(COIN.TRX) }, COIN.TRX)
    : String(holding.frozen || '0');
