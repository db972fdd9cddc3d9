/** Reads and stores the balances of one address on one chain. */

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
import type { Asset, Balance } from './records';
import type { AccountsSchema } from './schema';

export interface CoinDefinition {
  name: Ticker;
  /** URL of a transaction's page in the block explorer. The transaction's id has to be appended. */
  explorerUrl: string;
}

export const CoinList: Readonly<Record<CoinId, CoinDefinition>> = byCoin((name) => ({
  name,
  explorerUrl: COIN_PROFILES[name].explorerUrl,
}));

export const CoinControllers = {
  /** Returns the coin with this id, or TRX if there is none. */
  Coin: (family: CoinId): CoinDefinition => CoinList[family] ?? CoinList[COIN.TRX],
};

/** The number of decimals of each coin. @public */
export const defaultPrecision = byCoin((ticker) => CHAINS[ticker].decimals);

/** @public */
export const defaultIcons = byCoin((ticker) => TokenIcons.getFamilyIcon(COIN[ticker]));

/**
 * An address's balance of an asset, together with data about the asset. Chain services and the token search return such
 * objects.
 */
export interface AssetHolding extends TokenFlags, HeldBalance {
  id: string;
  name: string;
  abbr?: string | null;
  balance: string | number;
  /** Same as `family`. Records of the token search use this name. */
  type?: number;
  family?: CoinId;
  precision?: number | string;
  icon?: string | null;
  frozen?: string | number;
}

/**
 * The amounts are decimal texts in coins or tokens, not in base units. `value` can be spent. `staking` can't be spent
 * now: frozen TRX, the reserve of an XRP account, or a pending amount on the other chains. `total` is the whole
 * balance.
 */
export interface BalanceWithStaking {
  value: string;
  staking: string;
  total: string;
}

/**
 * An account's balance of an asset, as returned by `BalancesController.holding`. All lists and screens use that
 * function, so that they show the same amounts.
 */
export interface Holding extends BalanceWithStaking {
  isUnread: boolean;
  /** When the balance was last read from the chain, in milliseconds. 0 if that is unknown. */
  readAt: number;
  /** The staked ZEL, which isn't included in `total`. Null if it was never read, or if the asset isn't ZEL. */
  staked: string | null;
  /** The value of `total` in `currency`, which is the currency of the asset's last known price. */
  worth: number;
  currency: string;
}

/** Whether a balance was never read from the chain. The stored amount is 0 then, but the real balance is unknown. */
export const isUnread = (balance?: Balance) =>
  !balance?.readAt &&
  [balance?.value, balance?.frozen, balance?.unconfirmedValue, balance?.reservedValue].every((part) => !Number(part));

const startOfDay = () => new Date().setHours(0, 0, 0, 0);

export class BalancesController {
  private address = '';

  constructor(
    private readonly db: Database<AccountsSchema>,
    private readonly family: CoinId,
  ) {}

  setAddress(address: string) {
    this.address = address;
    return this;
  }

  _get(assetId: string | number) {
    return this.db.objectForKey('Balance', `${this.address}-${assetId}`);
  }

  /**
   * Creates the balances of a new account: 0 for each of the assets that every wallet has on this chain. Assets that
   * the user has hidden stay hidden. If an earlier account with this address was deleted, a late response may have
   * stored one of its balances since. Such balances are deleted.
   */
  async init() {
    this.db.write(() => {
      const balances = this.db.objects('Balance').filtered('address == $0', this.address).records;
      this.db.delete(balances.filter(({ asset }) => asset?.family === this.family));
      for (const token of WALLET_TOKENS.filter(({ family }) => family === this.family)) {
        const { id, name, abbr, icon, precision, family, canStake, canFreeze, canVotes, hasTokens } = token;
        const isKnown = this.db.objectForKey('Asset', id) !== undefined;
        const asset = this.saveAsset(
          {
            id,
            name,
            abbr,
            icon,
            precision,
            family,
            canStake,
            canFreeze,
            canVotes,
            hasTokens,
            fixed: true,
            ...(!isKnown && { hide: false, hidePortfolio: false }),
          },
          token,
          true,
        );
        this.saveBalance({ id: `${this.address}-${id}`, value: '0', address: this.address, frozen: '0', asset });
      }
    });
  }

  /**
   * Saves an asset. Must be called inside a write block of the database. If the asset is stored already, its token flag
   * isn't changed. `withSnapshot` adds the asset to the home screen with an amount of 0, unless the home screen has an
   * amount for the asset already.
   */
  saveAsset(asset: Partial<Asset> & { id: string; family: CoinId }, flags: TokenFlags = asset, withSnapshot = false) {
    const isKnown = this.db.objectForKey('Asset', asset.id);
    const options = isKnown ? undefined : createFlag(this.db, asset.id, { ...flags, family: asset.family });
    const saved = this.db.save('Asset', { ...asset, options });
    const isNewToHome = this.db.objectsWith('Snapshot', 'assetId', asset.id).length === 0;
    if (withSnapshot && isNewToHome && asset.id !== CVLT_TOKEN_ID) {
      const nothing = { amount: 0, price: 0, totalPrice: 0 };
      this.db.save('Snapshot', { assetId: asset.id, ...nothing, updated_at: startOfDay(), asset: saved });
    }
    return saved;
  }

  /** Must be called inside a write block of the database. */
  saveBalance(balance: Partial<Balance>) {
    return this.db.save('Balance', balance);
  }

  /**
   * Saves an address's balance of a coin or token. Saves the coin or token itself, too, if the address didn't have it
   * before. The amounts in `holding` are in base units, or in coins or tokens if `inDisplayUnits` is true.
   */
  async save(holding: AssetHolding | null | undefined, hide?: boolean | null, fixed = false, inDisplayUnits = false) {
    if (!holding) return;
    const hasTokens = profileOf(this.family).tokenFlag !== undefined;
    const assetId = hasTokens ? holding.id : String(this.family);
    const known = this.db.objectForKey('Asset', assetId);
    if (known && known.family !== this.family) {
      // ETH and BSC can each have a token at the same address, and an account has the same address on both chains. The
      // stored asset is the token on the other chain, so it must not be overwritten.
      logError('cv_save_asset', new Error('The asset belongs to another chain'), { asset: assetId });
      return;
    }
    // A token can have 0 decimals, so only a missing number of decimals is replaced by that of the coin. With a wrong
    // number, a later transfer could send a million times the amount.
    const givenDecimals = (hasTokens ? holding.precision : undefined) ?? defaultPrecision[this.family];
    const precision = listedDecimals(this.family, assetId) ?? Number(givenDecimals);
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
          id: assetId,
          name,
          abbr: abbr || name,
          family: this.family,
          precision,
          icon: isUrl(icon) ? icon : DEFAULT_ICON_URL,
          ...(hasTokens && { fixed }),
          ...(hasTokens && typeof hide === 'boolean' && { hide, hidePortfolio: hide }),
        },
        holding,
      );
      this.saveBalance({ id: balance.id, asset });
    });
  }

  /** Returns the balance of an asset. For TRX, this includes the frozen TRX unless `excludeFrozen` is true. */
  value(assetId: string, excludeFrozen = false): string {
    if (!assetId) throw new Error('assetID is required');
    const balance = this._get(assetId);
    if (!balance) return '0';
    const withFrozen = !excludeFrozen && assetId === String(COIN.TRX);
    return new BigNumber(balance.value).plus(withFrozen ? balance.frozen : 0).toFixed();
  }

  /** Returns the balance of an asset on any chain, split into what can be spent now and what can't. */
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
        // A pending amount is negative if it is being sent. `value` is already lower by that amount, so only a pending
        // amount that is being received is added.
        return { value, staking: pending, total: plus(BigNumber.max(pending, 0)) };
      }
    }
  }

  holding(assetId: string): Holding {
    const balance = this._get(assetId);
    const { price, currency } = this.db.objectForKey('Asset', assetId) ?? {};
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
