/**
 * Converts coins and tokens to the rows of lists: the list for choosing a token, the token filters and searches, and
 * the home screen.
 */

import { COIN, type CoinId, isEvm } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import noImage from '@/assets/pictures/zel-no-image.svg';
import { profileOf } from '@/config/coins';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { symbolOf } from '@/config/currencies';
import { DEFAULT_ICON_URL } from '@/config/links';
import type { TokenListing } from '@/services/api/ApiClient';
import {
  type Amount,
  displayCurrency,
  formatAmount,
  formatNumber,
  formattedPriceToPortfolio,
  parsePriceChange,
  UNKNOWN_AMOUNT,
} from '@/utils/amounts';
import { formatID, getAssetOptions, getBadgeLabel, normalizeAssetId, type TokenFlags } from '@/utils/assets';
import { familyIconOf } from '@/utils/tokenIcons';
import type { Asset, Balance, Snapshot } from '@/wallet/accounts/records';

type Icon = { uri: string } | number;

const iconOf = (uri?: string | null): Icon => (uri ? { uri } : noImage);

/** Returns what an amount (`value`) is worth at a price, as decimal text. Returns null if one of them is unknown. */
export function parseTotalPrice(value?: Amount | null, price?: Amount | null): string | null {
  const total = new BigNumber(value ?? Number.NaN).times(price ?? Number.NaN);
  return total.isNaN() ? null : total.toFixed();
}

/**
 * Returns a total value and the sign to show before it. A positive value below 0.01 is shown as "< 0.01", and 0 without
 * a sign. All others are rounded when they are shown, so they get the sign "≈".
 */
export function formatSignPrice(total?: Amount | null): { sign: '<' | '≈' | ''; price: Amount | null } {
  const value = new BigNumber(total ?? Number.NaN);
  if (value.isZero()) return { sign: '', price: 0 };
  return value.gt(0) && value.lt(0.01) ? { sign: '<', price: 0.01 } : { sign: '≈', price: total ?? null };
}

// --- Rows of the list for choosing a token ---

type PricedAsset = Pick<
  Asset,
  'id' | 'name' | 'abbr' | 'family' | 'precision' | 'icon' | 'price' | 'priceChange' | 'currency'
>;

/** Formats an amount with the decimals of its asset. @public */
export const parseDisplayNumber = (value: Amount, precision: number) => formatNumber(value, true, precision);

export const parseAssetFromRealm = (
  assets: readonly (PricedAsset & { value: string; isUnread?: boolean })[],
  prices: readonly { assetId: string; price: number | null }[] = [],
) =>
  assets.map(({ id, name, abbr, family, icon, value, precision, priceChange, ...asset }) => {
    const { price } = prices.find(({ assetId }) => assetId === id) ?? asset;
    const { sign, price: total } = formatSignPrice(parseTotalPrice(value, price));
    return {
      id,
      name,
      abbr: abbr || name,
      family,
      icon: iconOf(icon),
      value,
      price,
      sign,
      priceChange: parsePriceChange(priceChange, total),
      displayName: formatID(id, abbr, name, family),
      displayValue: asset.isUnread ? UNKNOWN_AMOUNT : parseDisplayNumber(value, precision),
      displayPrice: displayCurrency(total),
      currency: asset.currency ?? DEFAULT_CURRENCY,
      precision,
    };
  });

export type TokenPickerRow = ReturnType<typeof parseAssetFromRealm>[number];

// --- Rows of the token filters and searches ---

export interface TokenVisibilityRow {
  id: string;
  family: CoinId;
  name: string;
  abbr: string;
  /** The text below the name: a token's id, or the full name of a coin. */
  displayName: string;
  icon: Icon;
  familyIcon: { uri: string } | null;
  badgeLabel?: string | null;
  fixed: boolean | null;
  hide: boolean | null;
  hidePortfolio: boolean | null;
}

type ListedAsset = Pick<Asset, 'id' | 'family' | 'name' | 'abbr' | 'icon' | 'fixed' | 'hide' | 'hidePortfolio'>;

const visibilityRow = ({ id, family, name, abbr, icon, fixed, hide, hidePortfolio }: ListedAsset) => ({
  id,
  family,
  name,
  abbr,
  displayName: id === String(family) ? name : `#${id}`,
  icon: iconOf(icon),
  familyIcon: familyIconOf(family, id),
  fixed,
  hide,
  hidePortfolio,
});

export const parseAssetToFilter = (balances: readonly Balance[]): TokenVisibilityRow[] =>
  balances.flatMap(({ asset }) => (asset ? visibilityRow(asset) : []));

export const parseAssetToSearch = (assets: readonly (ListedAsset & TokenFlags)[]): TokenVisibilityRow[] =>
  assets.map((asset) => ({
    ...visibilityRow(asset),
    name: asset.abbr || asset.name,
    badgeLabel: getBadgeLabel(asset.family, asset.id, getAssetOptions(asset)),
  }));

/**
 * Returns the flag for a token's standard, for example `{ isTRC20: true }`. Returns an empty object on a chain without
 * tokens.
 */
function flagOf(family: CoinId, id: string, type = ''): TokenFlags {
  const flag = profileOf(family)?.tokenFlag;
  if (!flag) return {};
  return { [flag]: isEvm(family) ? id !== String(family) : `is${type}` === flag };
}

/** Converts the back end's data about a token to the form that the wallet uses, including the token's id. */
function readListing({ id_token, blockchain_id, token_type, name, abbr, fixed }: TokenListing) {
  const family = blockchain_id ?? COIN.TRX;
  const id = normalizeAssetId(family, id_token ?? '');
  return { id, family, name, abbr: abbr || name, fixed: Boolean(fixed), flag: flagOf(family, id, token_type) };
}

export const parseAssetFromServiceToShow = (listings: readonly TokenListing[]): TokenVisibilityRow[] =>
  listings.map((listing) => {
    const { flag, ...asset } = readListing(listing);
    const { icon = null, hidePortfolio = true } = listing;
    return {
      ...visibilityRow({ ...asset, icon, hide: true, hidePortfolio }),
      badgeLabel: getBadgeLabel(asset.family, asset.id, getAssetOptions({ ...asset, ...flag })),
    };
  });

/**
 * Converts tokens from the back end to assets that can be stored. At first, these assets are hidden from the balance
 * lists and the home screen.
 */
export const parseAssetFromServiceToSave = (listings: readonly TokenListing[]) =>
  listings.map((listing) => {
    const { flag, ...asset } = readListing(listing);
    return {
      ...asset,
      type: asset.family,
      icon: listing.icon || DEFAULT_ICON_URL,
      hide: true,
      hidePortfolio: true,
      precision: listing.decimals,
      canStake: listing.can_stake,
      canFreeze: listing.can_freeze,
      canVotes: listing.can_vote,
      ...flag,
    };
  });

/** Sorts an array in place by ticker, or by name where there is no ticker. */
export const sortByAbbr = <Item extends { abbr?: string | null; name: string }>(assets: Item[]): Item[] => {
  const key = ({ abbr, name }: Item) => (abbr || name).toLowerCase();
  return assets.sort((one, other) => (key(one) < key(other) ? -1 : Number(key(one) > key(other))));
};

// --- Rows of the home screen ---

function portfolioRow({ asset, amount, totalPrice, currency: isRead }: Snapshot) {
  // An amount of 0 without a currency was never fetched, so the real amount is unknown.
  const isKnown = amount > 0 || Boolean(isRead);
  const { id = '1', name = '', abbr = '', family = COIN.TRX, icon = '' } = asset ?? {};
  const price = asset?.price ?? 0;
  const priceChange = asset?.priceChange ?? 0;
  const precision = asset?.precision ?? 0;
  const currency = asset?.currency ?? DEFAULT_CURRENCY;
  const { sign, price: shownTotal } = formatSignPrice(totalPrice);
  return {
    id,
    icon: iconOf(icon),
    familyIcon: familyIconOf(family, id),
    name: abbr || name,
    abbr,
    family,
    price,
    priceChange,
    precision,
    totalPrice,
    currency,
    currencySymbol: symbolOf(currency) ?? '',
    formatedPrice: formattedPriceToPortfolio(price),
    displayBalance: isKnown ? formatAmount(amount, precision) : UNKNOWN_AMOUNT,
    amount,
    displaySign: sign,
    displayPrice: isKnown ? displayCurrency(shownTotal) : UNKNOWN_AMOUNT,
    displayPriceChange: parsePriceChange(priceChange, price),
    badgeLabel: getBadgeLabel(family, id, asset && getAssetOptions(asset)),
  };
}

export type PortfolioRow = ReturnType<typeof portfolioRow>;

/**
 * Converts snapshots, which contain the total amount and value of each asset, to the rows of the home screen, and adds
 * up their values. Values in different currencies can't be added up, so the total leaves out snapshots in another
 * currency until they are refreshed.
 */
export function parsePortfolio(
  snapshots: readonly Snapshot[],
  currency: string = snapshots[0]?.asset?.currency ?? DEFAULT_CURRENCY,
) {
  const counted = snapshots.filter((snapshot) => !snapshot.currency || snapshot.currency === currency);
  const total = BigNumber.sum(0, ...counted.map(({ totalPrice }) => totalPrice));
  return {
    total: total.toNumber(),
    displayTotal: displayCurrency(total),
    currencySymbol: symbolOf(currency) ?? '',
    currency,
    list: snapshots.map(portfolioRow),
  };
}
