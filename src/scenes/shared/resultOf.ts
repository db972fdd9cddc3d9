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
 * Properties for the result screen after a transfer. `isUntouched` is true only if it is certain that no payment was
 * made or can still go through. With a typed nonce it is false: the transfer may have been meant to replace a pending
 * one, which can still be mined.
 */
export const transferResultOf = (outcome: TransactionOutcome, reason: string | undefined, fees: FeeChoice) => ({
  ...resultOf(outcome, reason),
  isUntouched: outcome === 'failed' && !reason && !chosenFee(fees).customFee?.nonce.value,
});
