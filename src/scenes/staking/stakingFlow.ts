/**
 * Runs a staking operation after the user has confirmed it: signs and sends it, reports the result, then reloads the
 * account.
 */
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
import { resultOf, type TransactionResult } from '../shared/resultOf';

/** Staking operation that the user confirms. */
export interface StakingOrder {
  token: StakingToken;
  address: string;
  operation: 'staking' | 'stakingClaim' | 'stakingUnfreeze' | 'stakingWithdraw';
  /** Parameters of the operation besides the token and the account, such as the amount. */
  request?: Partial<StakingRequest>;
  /** True if the operation changes how much of the token is staked in total. */
  changesTotals?: boolean;
}

interface StakingOutcome extends TransactionResult {
  /** Explains which part of the operation failed, if the others succeeded. */
  message?: string;
}

interface Options {
  dispatch: AppDispatch;
  /** Called with the result. The caller must call `reload` when the user closes the result, to refresh the account. */
  onOutcome: (outcome: StakingOutcome, reload: () => void) => void;
  /**
   * Called shortly after the result screen has opened. The caller then returns to the account's staking screen, which
   * appears when the user closes the result. Not called if the user has already left the confirmation screen, because
   * the app must not navigate away from another screen.
   */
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
    // A vote is sent only after the TRX for it are frozen. An unconfirmed vote therefore means that the TRX are frozen
    // already, and the user is told so.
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
      void dispatch(loadAccountData(address, token, { force: true, delay }));
      void dispatch(loadTokenList({ delay: changesTotals ? delay : 0 }));
      void dispatch(syncTransactions(token.family, address));
    });
    setTimeout(() => isOpen && onReturn(), RETURN_DELAY);
  });

  return {
    ...operation,

    /**
     * Must be called when the screen opens. Returns a function that must be called when the screen closes, so that
     * `onReturn` isn't called any more.
     */
    open() {
      isOpen = true;
      return () => {
        isOpen = false;
      };
    },
  };
}
