/** A staking operation from its last look to the account's fresh figures. */
import { BigNumber } from 'bignumber.js';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import type { StakingRequest, Transaction } from '@/services/chains/types';
import { ZEL_OPERATIONS_DELAY } from '@/services/staking/costs';
import { VoteError, WithdrawError } from '@/services/staking/trx';
import { loadAccountData, loadTokenList, resetFetchTimestamp, type StakingToken } from '@/store/slices/staking';
import { syncTransactions } from '@/store/slices/transactions';
import type { AppDispatch } from '@/store/thunk';
import { outcomeOf } from '@/store/transactionStore';
import { createOperation } from '../shared/operationFlow';
import { resultOf } from '../shared/resultOf';

/** What the user confirms. */
export interface StakingOrder {
  token: StakingToken;
  address: string;
  operation: 'staking' | 'stakingClaim' | 'stakingUnfreeze' | 'stakingWithdraw';
  /** Beside the token and the account, what the operation needs. */
  request?: Partial<StakingRequest>;
  /** The operation changes what is staked in all. */
  changesTotals?: boolean;
}

interface StakingOutcome extends Partial<ReturnType<typeof resultOf>> {
  total: number;
  totalFailed: number;
  /** What is missing of an operation in parts. */
  message?: string;
}

interface Options {
  dispatch: AppDispatch;
  /** `reload` reads the account anew, once the outcome has been seen. */
  onOutcome: (outcome: StakingOutcome, reload: () => void) => void;
  /** The account's screen comes back under the outcome. Whoever has left by then is somewhere else, and stays there. */
  onReturn: () => void;
}

const RETURN_DELAY = 2_000;

const isUnconfirmed = (sent: readonly Pick<Transaction, 'handOver'>[]) =>
  sent.some((one) => outcomeOf(one) === 'unconfirmed');

const sumOf = (amounts: readonly (string | number | null)[]) =>
  BigNumber.sum(0, ...amounts.map((amount) => amount ?? 0));

function readFailure(error: unknown, { especificInfo }: StakingRequest, token: string): StakingOutcome {
  if (error instanceof VoteError) return { total: 2, totalFailed: 1, message: t('staking.frozenWithoutVote') };
  if (!(error instanceof WithdrawError) || error.sent.length === 0) return resultOf('failed', reasonOf(error));
  const { sent } = error;
  const entries = especificInfo?.toUnfreezeList ?? [];
  const missing = sumOf(entries.map(({ amount }) => amount)).minus(sumOf(sent.map(({ amount }) => amount)));
  return {
    total: entries.length,
    totalFailed: entries.length - sent.length,
    isUnconfirmed: isUnconfirmed(sent),
    message: t('staking.partlyWithdrawn', { missing: missing.toFormat(), token }),
  };
}

async function run(pin: string, { token, address, operation, request }: StakingOrder): Promise<StakingOutcome> {
  const whole: StakingRequest = { ...request, address, tokenID: token.id };
  try {
    const answer = await new ChainService(token.family)[operation](pin, whole);
    const sent = [answer ?? []].flat();
    if (!isUnconfirmed(sent)) return resultOf('success');
    // A vote goes out when its TRX are frozen.
    const isVote = sent.some(({ trx }) => trx?.voteList?.length);
    return resultOf('unconfirmed', isVote ? t('staking.voteUnanswered') : undefined);
  } catch (error) {
    return readFailure(error, whole, token.abbr);
  }
}

export function createStaking({ dispatch, onOutcome, onReturn }: Options) {
  let isOpen = false;
  const operation = createOperation(run, (outcome, { token, address, changesTotals }: StakingOrder) => {
    const isZel = token.id === ZEL_TOKEN_ADDRESS;
    const delay = outcome.totalFailed === 0 && isZel ? ZEL_OPERATIONS_DELAY : 0;
    dispatch(resetFetchTimestamp(token.id, address));
    onOutcome(outcome, () => {
      dispatch(loadAccountData(address, token, { force: true, delay }));
      dispatch(loadTokenList({ delay: changesTotals ? delay : 0 }));
      dispatch(syncTransactions(token.family, address));
    });
    setTimeout(() => isOpen && onReturn(), RETURN_DELAY);
  });

  return {
    ...operation,

    /** Answers the function that ends it. */
    open() {
      isOpen = true;
      return () => {
        isOpen = false;
      };
    },
  };
}
