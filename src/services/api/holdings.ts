import type { CoinId } from '@wallet-sdk/coins';
import { writtenDecimals } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';

/**
 * An indexer's word for how much there is of a token. Transfers count with the same decimals, and wrong ones multiply
 * them: its own count only where the wallet has none written down. Where it doesn't tell any, the stored ones do.
 */
export function readHolding(
  family: CoinId,
  assetId: string,
  { balance = '0', decimals }: { balance?: string; decimals?: number },
): { balance: string; decimals: number } {
  const told = decimals === undefined ? (openAccountsStore().getAsset(assetId)?.precision ?? 0) : decimals;
  if (!/^\d+$/.test(balance) || !Number.isInteger(told) || told < 0) {
    throw new Error("The indexer's answer can't be read");
  }
  return { balance, decimals: writtenDecimals(family, assetId) ?? told };
}
