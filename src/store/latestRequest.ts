/** Answers about one holding may come in another order than they were asked for: only that to the latest request counts. */
import type { CoinId } from '@wallet-sdk/coins';
import { latest } from '@/utils/latest';

const requests = new Map<string, ReturnType<typeof latest>>();

/** Answers how to tell whether this is still the latest request. */
export function noteRequest(family: CoinId, address: string, assetId: string): () => boolean {
  const key = `${family}-${address}-${assetId}`;
  const request = requests.get(key) ?? latest();
  requests.set(key, request);
  return request();
}
