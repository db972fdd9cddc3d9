/** Staking TRX: freezes TRX and votes with them for the wallet maker's representative. */
import { COIN, OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { BANDWIDTH, ENERGY, FREEZE_PERIOD, ONE_TRX } from '@/config/constants';
import { logError } from '@/config/logging';
import { SYSTEM_ADDRESS, ZEL_SR_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { walletSdk } from '@/wallet/sdk';
import { type FrozenEntry, type TronAccount, votesOf } from '../api/tronIndexer';
import { isTaken } from '../chains/broadcast';
import { ERROR_TYPES, OperationError } from '../chains/errors';
import {
  type FreezeRequest,
  type StakingBalanceEntry,
  type StakingInfo,
  type StakingRequest,
  type Transaction,
  TransactionType,
  type UnfreezeEntry,
  type VotesRequest,
} from '../chains/types';
import { logged } from '../logged';
import { waitForFreezeConfirmation } from './confirmations';
import { nextTime } from './rules';

/** The methods of the TRON service that staking uses. */
export interface StakingAccounts {
  getAccountBasicInfo(address: string, isOnlyShown?: boolean): Promise<TronAccount>;
  submitFreeze(pin: string, request: FreezeRequest): Promise<Transaction>;
  submitUnfreeze(pin: string, request: FreezeRequest): Promise<Transaction>;
  submitVotes(pin: string, request: VotesRequest): Promise<Transaction>;
}

/** Thrown if a withdrawal failed in part. `sent` contains the pending records of the amounts that were unfrozen. */
export class WithdrawError extends Error {
  constructor(
    readonly sent: Transaction[],
    options: ErrorOptions,
  ) {
    super(options.cause instanceof Error ? options.cause.message : String(options.cause), options);
    this.name = 'WithdrawError';
  }
}

/**
 * Thrown if the TRX are frozen, but the vote with them failed. Callers then have to repeat only the vote, because
 * staking again would freeze more TRX.
 */
export class VoteError extends Error {
  constructor(
    readonly frozen: Transaction,
    options: ErrorOptions,
  ) {
    super('The TRX are frozen without their vote', options);
    this.name = 'VoteError';
  }
}

/**
 * Freezes TRX and votes with them for the representative of the company behind the wallet. Resolves with the record of
 * the vote. Its amount is the total of this address's votes for that representative, not only the new ones. If it is
 * unknown whether the TRX are frozen, resolves with the record of the freeze instead.
 */
export const stakingTRX = (pin: string, request: StakingRequest, service: StakingAccounts): Promise<Transaction> =>
  logged('zel_staking_trx_error', async () => {
    const { address, amount = '', resource = RESOURCE.BANDWIDTH } = request;
    // Only whole TRX can vote. If the amount had a fraction, the TRX would be frozen, but their vote would be refused.
    if (!new BigNumber(amount).isInteger()) throw new Error(t('freeze.error.roundNumbers'));
    if (request.isFrozen) return voteForMaker(pin, address, Number(amount), service, true);
    // Nothing is frozen if this throws.
    await readForVote(address, service);

    const time = dayjs().format('DD/MM/YYYY HH:mm:ss');
    const freeze = { address, amount, resource, duration: FREEZE_PERIOD, type: OPERATION.FREEZE, time };
    const frozen = await service.submitFreeze(pin, freeze).catch((cause) => {
      throw new Error('Error when try to freeze to staking TRX', { cause });
    });
    let isFrozen = isTaken(frozen);
    try {
      const isConfirmed = await waitForFreezeConfirmation(frozen.hash);
      if (!isConfirmed) throw new Error('The freeze was not confirmed in time');
      isFrozen = true;
      return await voteForMaker(pin, address, Number(amount), service);
    } catch (cause) {
      if (isFrozen) throw new VoteError(frozen, { cause });
      return frozen;
    }
  });

/**
 * Reads the account before it votes. Throws if its current votes are unknown. A new vote replaces all current ones, so
 * unknown votes for other representatives would be lost.
 */
const readForVote = (address: string, service: StakingAccounts) =>
  service.getAccountBasicInfo(address).catch((error) => {
    logError('zel_staking_trx_error', error);
    throw new OperationError(ERROR_TYPES.NOT_UPDATED);
  });

async function voteForMaker(
  pin: string,
  address: string,
  amount: number,
  service: StakingAccounts,
  wasFrozenBefore = false,
) {
  const account = await readForVote(address, service);
  const current = votesOf(account);
  // If the TRX were frozen earlier, the chain may already have the vote for them, although no server confirmed it. So
  // at most the account's unused votes are added. Otherwise the same votes would be counted twice.
  const added = wasFrozenBefore ? Math.min(amount, Number(countUnusedVotes(account))) : amount;
  const count = added + Number(current[ZEL_SR_ADDRESS] ?? 0);
  // If the wallet maker's representative has no votes from this account yet, it is put first. Otherwise the order stays
  // the same.
  const votes = Object.entries({ ...(!current[ZEL_SR_ADDRESS] && { [ZEL_SR_ADDRESS]: 0 }), ...current }).map(
    ([representative, votes]) => ({ [representative]: representative === ZEL_SR_ADDRESS ? count : Number(votes) }),
  );
  const vote = await service.submitVotes(pin, { address, votes });
  return { ...vote, type: TransactionType.FREEZE, amount: count };
}

/** Unfreezes every amount in the request's list. Resolves with the pending records. */
export const stakingWithdrawTRX = (pin: string, request: StakingRequest, service: StakingAccounts) =>
  logged('zel_staking_withdraw_trx_error', async () => {
    const { address, especificInfo } = request;
    const outcomes = await Promise.allSettled(
      (especificInfo?.toUnfreezeList ?? []).map(({ amount, resource, delegateTo }) =>
        service.submitUnfreeze(pin, {
          address,
          amount,
          resource: RESOURCE[resource],
          delegateTo: delegateTo === address ? null : delegateTo,
        }),
      ),
    );
    const sent = outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? outcome.value : []));
    const failure = outcomes.find((outcome) => outcome.status === 'rejected');
    if (failure) throw new WithdrawError(sent, { cause: failure.reason });
    return sent;
  });

export const stakingBalanceTRX = (
  addresses: readonly string[],
  service: StakingAccounts,
): Promise<StakingBalanceEntry[]> =>
  logged('zel_staking_balance_trx_error', () =>
    Promise.all(
      addresses.map(async (address) => {
        const votes = votesOf(await service.getAccountBasicInfo(address, true));
        return { address, stakingBalance: String(votes[ZEL_SR_ADDRESS] ?? 0) };
      }),
    ),
  );

/** Returns the earlier of two times. 0 means that there is no time. */
export const getExpireTime = (one: number, other: number) => (!one || (other && one > other) ? other : one);

/** Returns the amounts that have been frozen long enough, and the earliest time at which any amount can be unfrozen. */
export function getAvaliableUnfreezeTRX(frozenList: readonly FrozenEntry[], address: string) {
  const now = Date.now();
  const isResource = (type: unknown) => type === BANDWIDTH || type === ENERGY;
  const entries = frozenList.filter(({ type, delegateTo }) => delegateTo || isResource(type));
  const toUnfreezeList = entries
    .filter(({ type, freezeExpire }) => isResource(type) && Number(freezeExpire) < now)
    .map(
      ({ type, amount = 0, freezeExpire, delegateTo }): UnfreezeEntry => ({
        resource: type as UnfreezeEntry['resource'],
        delegateTo: delegateTo || address,
        address,
        amount: new BigNumber(amount).div(ONE_TRX).toFixed(),
        time: Number(freezeExpire),
      }),
    );
  return {
    toUnfreezeList,
    availableWithdraw: BigNumber.sum(0, ...toUnfreezeList.map(({ amount }) => amount)).toFixed(),
    canWithdrawTimestamp: entries.reduce((first, entry) => getExpireTime(first, Number(entry.freezeExpire)), 0),
  };
}

/**
 * Returns how many votes the account hasn't used yet. Every whole frozen TRX gives it one vote, even if another account
 * got the bandwidth or energy.
 */
function countUnusedVotes(account: TronAccount) {
  const amounts = (account.details?.frozenList ?? []).map(({ amount = 0 }) => amount);
  const used = BigNumber.sum(0, ...Object.values(votesOf(account)));
  return BigNumber.max(
    0,
    BigNumber.sum(0, ...amounts)
      .idiv(ONE_TRX)
      .minus(used),
  ).toFixed();
}

export const stakingInfoTRX = (addresses: readonly string[], service: StakingAccounts): Promise<StakingInfo[]> =>
  logged('zel_staking_info_trx_error', () =>
    Promise.all(
      addresses.map(async (address): Promise<StakingInfo> => {
        const account = await service.getAccountBasicInfo(address, true);
        const votes = votesOf(account);
        const stakingBalance = String(votes[ZEL_SR_ADDRESS] ?? 0);
        const frozenList = account.details?.frozenList ?? [];
        const unfreeze = getAvaliableUnfreezeTRX(frozenList, address);
        return {
          address,
          canStaking: true,
          canWithdraw: new BigNumber(unfreeze.availableWithdraw).gt(0),
          canClaim: false,
          canUnfreeze: true,
          stakingBalance,
          unfrozenBalance: '0',
          currentInterest: '0',
          availableWithdraw: unfreeze.availableWithdraw,
          availableClaim: '0',
          availableUnfreeze: stakingBalance,
          canWithdrawTimestamp: unfreeze.canWithdrawTimestamp,
          canUnfreezeTimestamp: 0,
          nextClaimTimestamp: 0,
          lastClaimTimestamp: 0,
          frozenSinceTimestamp: 0,
          nextChangeTimestamp: nextTime(
            frozenList.map(({ freezeExpire }) => Number(freezeExpire)),
            Date.now(),
          ),
          dailyEarnings: '0',
          monthlyEarnings: '0',
          yearlyEarnings: '0',
          hasCorvaneVotes: Number(votes[SYSTEM_ADDRESS] ?? 0) > 0,
          frozenWithoutVote: countUnusedVotes(account),
          especificInfo: { toUnfreezeList: unfreeze.toUnfreezeList },
        };
      }),
    ),
  );

/** Returns the number of all votes on TRON. */
export const totalNetworkStakingTRX = (page = 1, size = 30): Promise<number> =>
  logged(
    'zel_total_network_staking_trx_error',
    async () => (await walletSdk.witnessList(COIN.TRX, page, size)).totalVotes ?? 0,
  );
