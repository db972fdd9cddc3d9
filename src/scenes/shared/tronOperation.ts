/**
 * Operations of a TRON account with its TRX, such as freezing and voting. The user sees the details first, and signs
 * exactly these details.
 */
import { type CoinId, OPERATION, type Resource } from '@wallet-sdk/coins';
import dayjs from 'dayjs';
import { logError } from '@/config/logging';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import type { Transaction } from '@/services/chains/types';
import type { VoteEntry } from '@/store/slices/vote';
import { outcomeOf } from '@/store/transactionStore';
import { createOperation } from './operationFlow';
import { resultOf, type TransactionResult } from './resultOf';

interface Operation {
  family: CoinId;
  /** Address of the account whose TRX is used. */
  address: string;
  /** Time when the user started the operation, formatted for the screen. */
  time: string;
}

export interface FreezePayload extends Operation {
  type: typeof OPERATION.FREEZE | typeof OPERATION.UNFREEZE;
  /** In TRX. */
  amount: string;
  /** In days. */
  duration?: number;
  resource: Resource;
  /** Address of another account that receives the bandwidth or energy. */
  delegateTo?: string | null;
}

export interface VotesPayload extends Operation {
  type: typeof OPERATION.VOTES;
  votesToSubmit: readonly (VoteEntry & { name: string })[];
  totalVotes: number;
}

export interface WithdrawPayload extends Operation {
  type: typeof OPERATION.WITHDRAW;
  /** In TRX. */
  withdrawAmount: number;
}

export type TronOperationPayload = FreezePayload | VotesPayload | WithdrawPayload;

export const timeOfNow = () => dayjs().format('DD/MM/YYYY HH:mm:ss');

function submit(pin: string, { family, ...request }: TronOperationPayload): Promise<Transaction | true | null> {
  const service = new ChainService(family);
  const { address } = request;
  switch (request.type) {
    case OPERATION.FREEZE:
      return service.submitFreeze(pin, request);
    case OPERATION.UNFREEZE:
      return service.submitUnfreeze(pin, request);
    case OPERATION.WITHDRAW:
      return service.submitWithdraw(pin, { address, withdrawAmount: String(request.withdrawAmount) });
    case OPERATION.VOTES: {
      const votes = request.votesToSubmit.map(({ voteAddress, value }) => ({ [voteAddress]: value }));
      return service.submitVotes(pin, { address, votes });
    }
  }
}

interface TronOutcome extends TransactionResult {
  /** Record of the pending transaction. Null if the operation failed before anything was sent. */
  transaction: Transaction | null;
}

async function run(pin: string, payload: TronOperationPayload): Promise<TronOutcome> {
  try {
    const transaction = await submit(pin, payload);
    if (!transaction || transaction === true) throw new Error('The chain knows no such operation');
    return { ...resultOf(outcomeOf(transaction)), transaction };
  } catch (error) {
    logError('cv_submit_operation_error', error, { owner_address: payload.address });
    return { ...resultOf('failed', reasonOf(error)), transaction: null };
  }
}

export const createTronOperation = (onOutcome: (outcome: TronOutcome, payload: TronOperationPayload) => void) =>
  createOperation(run, onOutcome);
