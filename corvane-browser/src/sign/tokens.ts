/** Names, decimals and amounts of the tokens that a request moves. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { inTime } from '@wallet-sdk/inTime';
import { BigNumber } from 'bignumber.js';
import { ApiClient } from '@/services/api/ApiClient';
import { listedDecimals, normalizeAssetId } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';

export interface TokenInfo {
  id: string;
  abbr: string;
  precision: number;
}

const TIME_LIMIT = 3_000;

/** Returns a token's name and decimals. Returns null if the token is unknown or the search takes too long. */
export async function findToken(family: CoinId, tokenId: string): Promise<TokenInfo | null> {
  const id = normalizeAssetId(family, tokenId);
  const describe = ({ name, abbr }: { name: string; abbr?: string | null }, decimals: number): TokenInfo => ({
    id,
    abbr: abbr || name,
    precision: listedDecimals(family, id) ?? decimals,
  });
  try {
    const known = openAccountsStore().getAsset(id);
    if (known?.family === family) return describe(known, known.precision);
    const listed = (await inTime(ApiClient.fetchSearchTokens(tokenId), TIME_LIMIT)) ?? [];
    const token = listed.find(
      (one) => Number(one.blockchain_id ?? COIN.TRX) === family && normalizeAssetId(family, one.id_token) === id,
    );
    return token ? describe(token, token.decimals) : null;
  } catch {
    return null;
  }
}

/** Describes a token whose decimals are unknown. Its amounts are shown in the token's smallest unit. */
export const unknownToken = (id: string): TokenInfo => ({ id, abbr: `#${id}`, precision: 0 });

/**
 * Converts an amount from the token's smallest unit to tokens. Keeps all digits, so that the user sees exactly what is
 * signed.
 */
export const exactAmount = (units: bigint, precision: number): string =>
  new BigNumber(String(units)).shiftedBy(-precision).toFixed();

/** `tokenAmount` returns this text if the user would allow somebody to spend any number of tokens. */
export const UNLIMITED = 'unlimited';

/** Amounts from this size on are shown as unlimited. No token has so many units. */
const UNLIMITED_FROM = 2n ** 255n;

export const tokenAmount = (units: bigint, precision: number): string =>
  units >= UNLIMITED_FROM ? UNLIMITED : exactAmount(units, precision);

export const groupDigits = (amount: string) => new BigNumber(amount).toFormat();
