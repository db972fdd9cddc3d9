import { inTime } from '@wallet-sdk/inTime';
import { getEstimatedNetworkFee } from '@/wallet/swapBackEnd';
import type { FeeLevels } from '../types';

/** Milliseconds to wait for the fees. In the meantime the page gets no answer, and all other requests are refused. */
const TIME_LIMIT = 10_000;

/** Returns the current gas prices in gwei. Returns null if they don't arrive in time or aren't positive numbers. */
export async function getEstimatedFee(ticker = 'ETH'): Promise<FeeLevels | null> {
  const { low, standard, high } = (await inTime(getEstimatedNetworkFee(ticker), TIME_LIMIT))?.data.estimatedFee ?? {};
  const levels = { low: Number(low), standard: Number(standard), high: Number(high) };
  return Object.values(levels).every((gwei) => gwei > 0 && Number.isFinite(gwei)) ? levels : null;
}
