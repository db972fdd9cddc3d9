/** The lists of assets that can be swapped for each other, made from the pairs of the swap back end. */
import { COIN, type CoinId, type Ticker } from '@wallet-sdk/coins';
import { ALL_FAMILIES, type FamilyFilter, profileOf } from '@/config/coins';
import { TETHER_TOKEN_ADDRESS, ZEL_ADDRESS } from '@/config/tokens';
import { getAssetOptions, getBadgeLabel, type TokenFlags } from '@/utils/assets';
import { validateId } from '@/utils/texts';
import { familyIconOf, TokenIcons } from '@/utils/tokenIcons';
import type { KeyPair } from '../api/ApiClient';

/** An asset that can be swapped. The wallet needn't hold it. */
export interface SwapToken extends TokenFlags {
  id: string;
  name: string;
  abbr: string;
  family: CoinId;
  type: CoinId;
  precision: number;
  fixed: false;
  hide: true;
  hidePortfolio: true;
  familyIcon: { uri: string } | null;
  icon: string;
  badgeLabel: string | null;
  isTRC20: boolean;
  isERC20: boolean;
  isBEP20: boolean;
  isBEP2: boolean;
  /** Always missing in this type. Only assets that the wallet stores have a price and a currency. */
  price?: null;
  currency?: null;
}

const familyOf = (name: string): CoinId | undefined => COIN[name as Ticker];

function toSwapToken(id: string, ticker: string, precision: number, familyName: string): SwapToken | undefined {
  const family = familyOf(familyName);
  // The back end may list a chain that this version of the app doesn't support.
  if (!family) return;
  const isName = Number.isNaN(Number(id.replace(/^0x/, '')));
  const { tokenFlag } = profileOf(family);
  const noFlags = { isTRC20: false, isERC20: false, isBEP20: false, isBEP2: false };
  const flags = { ...noFlags, ...(tokenFlag && { [tokenFlag]: isName }) };
  return {
    id,
    name: ticker,
    abbr: ticker ?? '',
    family,
    type: family,
    precision: Number(precision),
    fixed: false,
    hide: true,
    hidePortfolio: true,
    familyIcon: familyIconOf(family, id),
    icon: TokenIcons.getTokenIcon({ family, id }),
    badgeLabel: getBadgeLabel(family, id, getAssetOptions({ family, ...flags })),
    ...flags,
  };
}

/** Returns each asset of the pairs once. Its data come from the first pair that contains the asset. */
export function parseTokenList(pairs: readonly KeyPair[]): SwapToken[] {
  const tokens = new Map<string, SwapToken>();
  const add = (token: SwapToken | undefined) => {
    if (token && !tokens.has(token.id)) tokens.set(token.id, token);
  };
  for (const pair of pairs) {
    if (!tokens.has(pair.quoteTokenId)) {
      add(toSwapToken(pair.quoteTokenId, pair.quote, pair.quotePrecision, pair.quoteFamily));
    }
    if (!tokens.has(pair.baseTokenId)) {
      add(toSwapToken(pair.baseTokenId, pair.base, pair.basePrecision, pair.baseFamily));
    }
  }
  return [...tokens.values()];
}

/** Sorts assets by their trading volume, the highest first. ZEL comes before all others. */
function listTokens(
  pairs: readonly KeyPair[],
  tokens: readonly SwapToken[],
  idOf: (pair: KeyPair) => string,
  volumeOf: (pair: KeyPair) => number | undefined,
): SwapToken[] {
  const ids = [...pairs].sort((one, other) => (volumeOf(other) ?? 0) - (volumeOf(one) ?? 0)).map(idOf);
  const ordered = new Set(ids.includes(ZEL_ADDRESS) ? [ZEL_ADDRESS, ...ids] : ids);
  const byId = new Map(tokens.map((token) => [token.id, token]));
  return [...ordered].flatMap((id) => byId.get(id) ?? []);
}

const isOfFamily = (name: string, family: FamilyFilter) => family === ALL_FAMILIES || familyOf(name) === Number(family);

/** Returns the assets that the user can pay with. Family 0 stands for all chains. */
export const getBaseTokens = (pairs: readonly KeyPair[], tokens: readonly SwapToken[], family: FamilyFilter) =>
  listTokens(
    pairs.filter(({ isActive, baseFamily }) => isActive && isOfFamily(baseFamily, family)),
    tokens,
    ({ baseTokenId }) => baseTokenId,
    ({ quoteVolumeUsd }) => quoteVolumeUsd,
  );

/** Returns the assets that the user can receive for the asset `baseId`. Family 0 stands for all chains. */
export const getQuoteTokens = (
  pairs: readonly KeyPair[],
  tokens: readonly SwapToken[],
  family: FamilyFilter,
  baseId: string,
) =>
  listTokens(
    pairs.filter(
      ({ isActive, baseTokenId, quoteFamily }) => isActive && baseTokenId === baseId && isOfFamily(quoteFamily, family),
    ),
    tokens,
    ({ quoteTokenId }) => quoteTokenId,
    ({ baseVolumeUsd }) => baseVolumeUsd,
  );

export const checkIsValidKeyPair = (pairs: readonly KeyPair[], baseId: string, quoteId: string) =>
  pairs.some((pair) => pair.isActive && pair.baseTokenId === baseId && pair.quoteTokenId === quoteId);

/**
 * Returns the asset that is preselected as the one to receive when the user swaps `baseId`. Returns null if `baseId`
 * can't be swapped.
 */
export function selectValidKeyPair(
  pairs: readonly KeyPair[],
  baseId: string,
  tokens: readonly SwapToken[] = [],
): SwapToken | null {
  const ids = new Set(
    pairs
      .filter((pair) => pair.isActive && pair.baseTokenId === baseId && pair.quoteTokenId !== baseId)
      .map(({ quoteTokenId }) => quoteTokenId),
  );
  const candidates = tokens.filter(({ id }) => ids.has(id));
  const tether = baseId === String(COIN.BTC) && candidates.find(({ id }) => id === TETHER_TOKEN_ADDRESS);
  return tether || (candidates[0] ?? null);
}

export const findInSwapToken = (tokens: readonly SwapToken[], id: string) =>
  tokens.find((token) => validateId(token.id, id));
