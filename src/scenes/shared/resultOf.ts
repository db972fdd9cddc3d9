/** Properties for the result screen after a single transaction. */
import type { SendContract, TransactionOutcome } from '@/store/transactionStore';

/** What the result screen tells the user about one or more submitted transactions. */
export interface TransactionResult {
  /** Number of submitted transactions. */
  total: number;
  totalFailed: number;
  /**
   * True if no server confirmed that the transaction arrived. The outcome is then unknown: the transaction may still be
   * mined.
   */
  isUnconfirmed?: boolean;
  /** Reason for a failure, if it is known. */
  reason?: string;
  /** True if the transaction failed and nothing was spent, so that the user can safely try again. */
  isUntouched?: boolean;
}

export const resultOf = (outcome: TransactionOutcome, reason?: string): TransactionResult => ({
  total: 1,
  totalFailed: outcome === 'failed' ? 1 : 0,
  isUnconfirmed: outcome === 'unconfirmed',
  reason,
});

/**
 * Properties for the result screen after a transfer. If `isUntouched` is true, the screen says that nothing was sent
 * and that the user can try again. So it is true only if no payment was made or can still go through. There are two
 * exceptions:
 *
 * - With a `reason`, it is false, because the reason already explains what is wrong, and the same transfer may fail
 *   again.
 * - With a typed nonce, it is false, because the transfer may have been meant to replace a pending one, which can still
 *   be mined.
 */
export const transferResultOf = (
  outcome: TransactionOutcome,
  reason: string | undefined,
  { customFee }: SendContract,
): TransactionResult => ({
  ...resultOf(outcome, reason),
  isUntouched: outcome === 'failed' && !reason && !customFee?.nonce?.value,
});
