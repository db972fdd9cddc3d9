/**
 * Helps to ignore outdated balances. Responses may arrive in another order than the requests were sent, so only the
 * response to an account's latest request is used.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { latest } from '@/utils/latest';

const requests = new Map<string, ReturnType<typeof latest>>();

/**
 * Call this before requesting a balance. Returns a function that says whether the request is still the latest one for
 * this account and asset.
 */
export function startBalanceRequest(family: CoinId, address: string, assetId: string): () => boolean {
  const key = `${family}-${address}-${assetId}`;
  const request = requests.get(key) ?? latest();
  requests.set(key, request);
  return request();
}
