/** Checks whether an address can pay for staking, and formats when an operation becomes possible. */

import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { ZEL_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { validateId } from '@/utils/texts';
import type { StakingInfo } from '../chains/types';
import * as costs from './costs';

export interface PayableOperations {
  staking: boolean;
  claim: boolean;
  unfreeze: boolean;
  withdraw: boolean;
}

export function canPayStakingFees(
  info: Pick<StakingInfo, 'especificInfo'>,
  trxBalance: BigNumber.Value,
  energy: BigNumber.Value,
  tokenId: string,
): PayableOperations {
  const balance = new BigNumber(trxBalance || 0);
  if (tokenId === String(COIN.TRX)) {
    const unfreezes = info.especificInfo?.toUnfreezeList.length ?? 0;
    return {
      staking: balance.gte(costs.TRX_STAKING_MIN_TRX_BALANCE),
      claim: false,
      unfreeze: false,
      withdraw: balance.gte(new BigNumber(costs.TRX_STAKING_MIN_TRX_BALANCE).times(unfreezes)),
    };
  }
  const isZel = validateId(tokenId, ZEL_ADDRESS);
  const canPay = (trx: number, units: number) => isZel && (balance.gte(trx) || new BigNumber(energy || 0).gte(units));
  return {
    staking: canPay(costs.ZEL_STAKING_MIN_TRX_BALANCE, costs.ZEL_STAKING_MIN_ENERGY),
    claim: canPay(costs.ZEL_CLAIM_MIN_TRX_BALANCE, costs.ZEL_CLAIM_MIN_ENERGY),
    unfreeze: canPay(costs.ZEL_UNFREEZE_MIN_TRX_BALANCE, costs.ZEL_UNFREEZE_MIN_ENERGY),
    withdraw: canPay(costs.ZEL_WITHDRAW_MIN_TRX_BALANCE, costs.ZEL_WITHDRAW_MIN_ENERGY),
  };
}

/** Returns the earliest of the times that `now` hasn't passed yet, or 0 if there is none. */
export function nextTime(times: readonly number[], now: number): number {
  const later = times.filter((time) => time >= now);
  return later.length > 0 ? Math.min(...later) : 0;
}

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Formats the time that is left, in days, hours or minutes. The number is always rounded up. */
export function translateStakingTimestamp(time?: number | null): string {
  if (!time) return '';
  const left = time - Date.now();
  if (left <= 0) return t('staking.stepOne.available');
  const inUnits = (unit: number, name: string) =>
    `${t('staking.withdraw.availableIn')} ≃ ${Math.floor(left / unit) + 1} ${name}`;
  if (left >= DAY) return inUnits(DAY, t('staking.details.days'));
  return left >= HOUR ? inUnits(HOUR, t('staking.withdraw.hours')) : inUnits(MINUTE, t('contract.minute'));
}

/** Returns the sum of a field over a list of votes. */
export const getVoteCountFromList = (list: readonly object[] | null | undefined, key = 'voteAmount'): number =>
  (list ?? []).reduce((sum, vote) => sum + Number((vote as Record<string, unknown>)[key]), 0);
