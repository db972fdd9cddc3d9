/** The rule by which a pending swap counts as failed. */
import { SwapStatus, type TransactionRow } from './types';

/** A swap counts as failed if no server has reported its deposit for this long, in milliseconds. */
const SWAP_TIMEOUT = 3_600_000;

/**
 * Returns whether a swap counts as failed because its deposit is missing for too long. If the deposit is confirmed, the
 * exchange may still carry out the swap, however long that takes.
 */
export const isSwapOverdue = (
  { swap, timestamp }: Pick<TransactionRow, 'swap' | 'timestamp'>,
  isDepositConfirmed: boolean,
) => swap?.status === SwapStatus.RUNNING && !isDepositConfirmed && timestamp + SWAP_TIMEOUT < Date.now();
