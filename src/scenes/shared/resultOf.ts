/** What the result screen is told of a single transaction. */
import type { TransactionOutcome } from '@/store/transactionStore';

export const resultOf = (outcome: TransactionOutcome, reason?: string) => ({
  total: 1,
  totalFailed: outcome === 'failed' ? 1 : 0,
  isUnconfirmed: outcome === 'unconfirmed',
  reason,
});
