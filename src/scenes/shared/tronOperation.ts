/** What a TRON account may be told to do with its TRX: shown for a last look, and signed as it was shown. */
import type { CoinId, OPERATION, Resource } from '@wallet-sdk/coins';
import dayjs from 'dayjs';
import type { VoteEntry } from '@/store/slices/vote';

interface Operation {
  family: CoinId;
  /** Whose TRX it is about. */
  address: string;
  /** When the user asked for it. */
  time: string;
}

export interface FreezePayload extends Operation {
  type: typeof OPERATION.FREEZE | typeof OPERATION.UNFREEZE;
  /** TRX. */
  amount: string;
  /** Days. */
  duration?: number;
  resource: Resource;
  /** Another account that has the use of the resource. */
  delegateTo?: string | null;
}

export interface VotesPayload extends Operation {
  type: typeof OPERATION.VOTES;
  votesToSubmit: readonly (VoteEntry & { name: string })[];
  totalVotes: number;
}

export interface WithdrawPayload extends Operation {
  type: typeof OPERATION.WITHDRAW;
  /** TRX. */
  withdrawAmount: number;
}

/** @public */
export type TronOperationPayload = FreezePayload | VotesPayload | WithdrawPayload;

export const timeOfNow = () => dayjs().format('DD/MM/YYYY HH:mm:ss');
