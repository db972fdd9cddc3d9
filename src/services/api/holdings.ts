import type { CoinId } from '@wallet-sdk/coins';
import { listedDecimals } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';

/**
 * Reads a token's balance and decimals from an indexer's answer. If the token is in the wallet's own lists, the
 * decimals from there are used, because wrong ones would multiply the amount of a payment. Otherwise the indexer's
 * decimals are used, or the stored ones if the answer has none. Throws if the answer is invalid.
 */
export function readHolding(
  family: CoinId,
  assetId: string,
  { balance = '0', decimals }: { balance?: string; decimals?: number },
): { balance: string; decimals: number } {
  const reported = decimals === undefined ? (openAccountsStore().getAsset(assetId)?.precision ?? 0) : decimals;
  if (!/^\d+$/.test(balance) || !Number.isInteger(reported) || reported < 0) {
    throw new Error("The indexer's answer can't be read");
  }
  return { balance, decimals: listedDecimals(family, assetId) ?? reported };
}
