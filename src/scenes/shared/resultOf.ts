/** Properties for the result screen after a single transaction. */
import type { TransactionOutcome } from '@/store/transactionStore';
import { chosenFee, type FeeChoice } from './fees/feeChoice';

export const resultOf = (outcome: TransactionOutcome, reason?: string) => ({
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
export const transferResultOf = (outcome: TransactionOutcome, reason: string | undefined, fees: FeeChoice) => ({
  ...resultOf(outcome, reason),
  isUntouched: outcome === 'failed' && !reason && !chosenFee(fees).customFee?.nonce.value,
});
