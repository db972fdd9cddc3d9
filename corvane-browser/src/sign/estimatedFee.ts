import { inTime } from '@wallet-sdk/inTime';
import { getEstimatedNetworkFee } from '@/wallet/swapBackEnd';
import type { FeeLevels } from '../types';

/** A page waits for its answer meanwhile, and every other request too. */
const TIME_LIMIT = 10_000;

/** Null without an answer that can be paid by. */
export async function getEstimatedFee(ticker = 'ETH'): Promise<FeeLevels | null> {
  const { low, standard, high } = (await inTime(getEstimatedNetworkFee(ticker), TIME_LIMIT))?.data.estimatedFee ?? {};
  const levels = { low: Number(low), standard: Number(standard), high: Number(high) };
  return Object.values(levels).every((gwei) => gwei > 0 && Number.isFinite(gwei)) ? levels : null;
}
