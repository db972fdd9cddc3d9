/** What the result screen is told of a single transaction. */
import type { TransactionOutcome } from '@/store/transactionStore';
import { chosenFee, type FeeChoice } from './fees/feeChoice';

export const resultOf = (outcome: TransactionOutcome, reason?: string) => ({
  total: 1,
  totalFailed: outcome === 'failed' ? 1 : 0,
  isUnconfirmed: outcome === 'unconfirmed',
  reason,
});

/** Of a transfer that wasn't there before. One with the number of another may have been meant to stop that. */
export const transferResultOf = (outcome: TransactionOutcome, reason: string | undefined, fees: FeeChoice) => ({
  ...resultOf(outcome, reason),
  isUntouched: outcome === 'failed' && !reason && !chosenFee(fees).customFee?.nonce.value,
});
