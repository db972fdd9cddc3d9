/** Answers about one holding may come in another order than they were asked for: only that to the latest request counts. */
import type { CoinId } from '@wallet-sdk/coins';

const latest = new Map<string, number>();

/** Answers how to tell whether this is still the latest request. */
export function noteRequest(family: CoinId, address: string, assetId: string): () => boolean {
  const key = `${family}-${address}-${assetId}`;
  const number = (latest.get(key) ?? 0) + 1;
  latest.set(key, number);
  return () => latest.get(key) === number;
}
