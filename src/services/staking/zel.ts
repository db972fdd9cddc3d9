/**
 * Staking ZEL with the wallet maker's contract on TRON. A separate information service reports what an address can do
 * next.
 */
import { COIN } from '@wallet-sdk/coins';
import { requestData } from '@wallet-sdk/http';
import { BigNumber } from 'bignumber.js';
import { MAX_STAKING_TIMESTAMP, ONE_TRX } from '@/config/constants';
import { setting } from '@/config/settings';
import { ZEL_BANKING_ADDRESS, ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { shareRequests } from '@/utils/shareRequests';
import { toBaseUnits } from '../chains/baseUnits';
import { callContract } from '../chains/contractCall';
import { ERROR_TYPES } from '../chains/errors';
import {
  type StakingBalanceEntry,
  type StakingInfo,
  type StakingRequest,
  type Transaction,
  TransactionType,
} from '../chains/types';
import { logged } from '../logged';
import { waitForOutcome } from './confirmations';
import { nextTime } from './rules';

export interface ZelStatus {
  /** In base units. */
  totalFrozen?: number | string;
  /** In hundredths of a percent per year. */
  currentAPR?: number;
  claimDelay?: number;
}

/**
 * An address's stake. Amounts are in base units, times in seconds, and the interest rate is in hundredths of a percent.
 * Missing values count as 0.
 */
export interface ZelAccount {
  frozen?: number | string;
  unfrozen?: number | string;
  interest?: number | string;
  availableOn?: number;
  unfreezeAvailableOn?: number;
  claimAvailableOn?: number;
  lastClaim?: number;
  currentAPR?: number;
}

type ZelAccounts = Partial<Record<string, ZelAccount>>;

const address = (path: string) => `${setting('ZEL_STAKING_API')}${path}`;

const toDisplay = (baseUnits: number | string = 0) => new BigNumber(baseUnits).div(ONE_TRX);

const toMilliseconds = (seconds = 0) => seconds * 1000;

// --- Operations ---

export const stakingZEL = (pin: string, { address: from, amount = '' }: StakingRequest): Promise<Transaction> =>
  logged('zel_staking_zel_error', async () => {
    const uint256 = toBaseUnits(COIN.TRX, { id: ZEL_TOKEN_ADDRESS }, amount);
    const approval = await callContract(pin, {
      from,
      contract: ZEL_TOKEN_ADDRESS,
      method: 'approve(address,uint256)',
      parameters: [{ address: ZEL_BANKING_ADDRESS }, { uint256 }],
    }).catch((cause) => {
      throw new Error('Aprove error', { cause });
    });
    // Staking stops only if the approval has failed. If the outcome is unknown, staking continues, because the approval
    // may still be mined in time.
    if ((await waitForOutcome(approval.hash)) === 'failed') throw new Error('Aprove error');
    return callContract(pin, {
      from,
      contract: ZEL_BANKING_ADDRESS,
      method: 'freeze(uint256)',
      parameters: [{ uint256 }],
      record: {
        assetName: 'ZEL',
        type: TransactionType.FREEZE,
        amount: Number(amount),
        fromAddress: '',
        toAddress: from,
        smartContract: null,
      },
    });
  });

/**
 * Returns a function that calls a method of the staking contract. The node simulates each call first, because the
 * information service may be outdated, and a refused call would cost a fee.
 */
const operation = (event: string, method: string) => (pin: string, request: StakingRequest) =>
  logged(event, () =>
    callContract(pin, { from: request.address, contract: ZEL_BANKING_ADDRESS, method, isSimulated: true }).catch(
      (cause) => {
        // The original message is about a token that can't be sent, so it would be misleading here.
        throw cause.name === ERROR_TYPES.CONTRACT ? new Error(`The staking contract refuses ${method}`) : cause;
      },
    ),
  );

export const stakingUnfreezeZEL = operation('zel_staking_unfreeze_zel_error', 'unfreeze()');
export const stakingClaimZEL = operation('zel_staking_claim_zel_error', 'claim()');
export const stakingWithdrawZEL = operation('zel_staking_withdraw_zel_error', 'withdraw()');

// --- State ---

export const ZELContractStatus = shareRequests(() => requestData<ZelStatus>(address('/status')));

/** Returns the contract's interest rate in percent per year. */
export const ZELCurrentAPR = (status?: ZelStatus) => (status?.currentAPR ?? 0) / 100;

export const ZELClaimDelay = (status?: ZelStatus) => status?.claimDelay ?? 0;

/** Returns what an address can do with its stake at the time `now`, which is in milliseconds. */
export function readZelAccount(account: ZelAccount, contractAPR: number, now: number): StakingInfo {
  const frozen = toDisplay(account.frozen);
  const unfrozen = toDisplay(account.unfrozen);
  const interest = toDisplay(account.interest);
  const withdrawTime = toMilliseconds(account.availableOn);
  const unfreezeTime = toMilliseconds(account.unfreezeAvailableOn);
  const claimTime = toMilliseconds(account.claimAvailableOn);

  const isReached = (time: number) => time !== 0 && time <= now;
  const unlessFar = (time: number) => (time < MAX_STAKING_TIMESTAMP ? time : 0);
  const whenAllowed = (isAllowed: boolean, amount: BigNumber) => (isAllowed ? amount.toFixed() : '0');

  const addressApr = (account.currentAPR ?? 0) / 100;
  const isOldApr = addressApr !== 0 && addressApr !== contractAPR && frozen.gt(0);
  // A claim time of exactly `MAX_STAKING_TIMESTAMP` counts as set, unlike the other times.
  const nextClaimTimestamp = unfrozen.gt(0) || claimTime > MAX_STAKING_TIMESTAMP ? 0 : claimTime;
  const canClaim = isReached(nextClaimTimestamp);
  const canUnfreeze = isReached(unfreezeTime);
  const canWithdraw = isReached(withdrawTime);
  return {
    canStaking: unfrozen.isZero() && !isOldApr,
    canWithdraw,
    canClaim,
    canUnfreeze,
    stakingBalance: frozen.toFixed(),
    unfrozenBalance: unfrozen.toFixed(),
    currentInterest: interest.toFixed(),
    availableWithdraw: whenAllowed(canWithdraw, unfrozen.plus(interest)),
    availableClaim: whenAllowed(canClaim, interest),
    availableUnfreeze: whenAllowed(canUnfreeze, frozen),
    canWithdrawTimestamp: unlessFar(withdrawTime),
    canUnfreezeTimestamp: unlessFar(unfreezeTime),
    nextClaimTimestamp,
    lastClaimTimestamp: toMilliseconds(account.lastClaim),
    frozenSinceTimestamp: 0,
    nextChangeTimestamp: nextTime([nextClaimTimestamp, unfreezeTime, withdrawTime], now),
    dailyEarnings: '0',
    monthlyEarnings: '0',
    yearlyEarnings: '0',
    addressApr,
    isOldApr,
    delegateToAddress: '',
  };
}

/** Fetches what each address can do with its stake. The result has the order of `addresses`. */
export const stakingInfoZEL = (addresses: readonly string[], { contractAPR = 0 } = {}): Promise<StakingInfo[]> =>
  logged('zel_staking_info_zel_error', async () => {
    const query = new URLSearchParams(addresses.map((one) => ['addr', one]));
    const accounts = await requestData<ZelAccounts>(address(`/wallet?${query}`));
    const now = Date.now();
    return addresses.map((one) => readZelAccount(accounts[one] ?? {}, contractAPR, now));
  });

const readWallet = shareRequests((addresses: readonly string[]) =>
  requestData<ZelAccounts>(address('/wallet'), { body: { addresses } }),
);

/**
 * Fetches how much ZEL each address has staked. Addresses that the information service doesn't know are missing from
 * the result.
 */
export const stakingBalanceZEL = (addresses: readonly string[]): Promise<StakingBalanceEntry[]> =>
  logged('zel_staking_balance_zel_error', async () => {
    const accounts = await readWallet(addresses);
    return Object.entries(accounts).map(([one, account]) => ({
      address: one,
      stakingBalance: toDisplay(account?.frozen).toFixed(),
    }));
  });

/** Returns how many ZEL all addresses together have staked. */
export const totalNetworkStakingZEL = (): Promise<number> =>
  logged('zel_total_network_staking_zel_error', async () =>
    toDisplay((await ZELContractStatus()).totalFrozen).toNumber(),
  );
