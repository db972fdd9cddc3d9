/** Names and decimals of the tokens that a request moves. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { ApiClient } from '@/services/api/ApiClient';
import { normalizeAssetId } from '@/utils/assets';
import { inTime } from '@/utils/http';
import { openAccountsStore } from '@/wallet/accountsStore';

export interface TokenInfo {
  id: string;
  abbr: string;
  precision: number;
}

const TIME_LIMIT = 3_000;

/** Null when nobody knows the token in time. */
export async function findToken(family: CoinId, tokenId: string): Promise<TokenInfo | null> {
  const id = normalizeAssetId(family, tokenId);
  try {
    const known = openAccountsStore().getAsset(id);
    if (known?.family === family) return { id, abbr: known.abbr || known.name, precision: known.precision };
    const listed = (await inTime(ApiClient.fetchSearchTokens(tokenId), TIME_LIMIT)) ?? [];
    const token = listed.find(
      (one) => Number(one.blockchain_id ?? COIN.TRX) === family && normalizeAssetId(family, one.id_token) === id,
    );
    return token ? { id, abbr: token.abbr || token.name, precision: token.decimals } : null;
  } catch {
    return null;
  }
}

/** Every digit counts here: nothing is cut or rounded. */
export const exactAmount = (units: bigint | number, precision: number): string =>
  new BigNumber(String(units)).shiftedBy(-precision).toFixed();

export const groupDigits = (amount: string) => new BigNumber(amount).toFormat();
