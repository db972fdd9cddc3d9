/**
 * Calculates how much ZEL an address is missing for the exchange's next fee tier. The tiers are sorted as the exchange
 * lists them, from the lowest to the highest.
 */
import { BigNumber } from 'bignumber.js';
import type { VipTier } from '@/services/swap/vipTiers';
import { formatNumber, shortNumberFormat } from '@/utils/amounts';

type Tiers = readonly VipTier[];

/**
 * Returns the next tier that the user can reach by holding more ZEL. Returns `tier` itself if there is none, because
 * the remaining tiers are only for holders of CVLT.
 */
export function getNextVipTier(tier: VipTier, list: Tiers): VipTier {
  const next = list[list.findIndex((one) => one.tier === tier.tier) + 1];
  return next && (tier.cvltHolder || !next.cvltHolder) ? next : tier;
}

/** Returns how much more ZEL the user must hold to reach the next tier. */
export const getAmountToNextVipTier = ({ zelMax, balance = 0 }: VipTier, list: Tiers) =>
  zelMax ? new BigNumber(zelMax).minus(balance).toNumber() : (list[0]?.zelMax ?? 0);

export const getPercentageToNextVipTier = ({ zelMax, balance = 0 }: VipTier) =>
  zelMax ? 100 * Number(new BigNumber(balance).div(zelMax).toFixed(4)) : 0;

const USUAL_DISCOUNT = 25;

/** Returns by how many percent the fee is lower if it is paid in ZEL. */
export const getVipTierDiscount = ({ fee, feeWithDiscount }: VipTier) =>
  (fee && feeWithDiscount
    ? new BigNumber(1).minus(new BigNumber(feeWithDiscount).div(fee)).times(100)
    : new BigNumber(USUAL_DISCOUNT)
  ).toFixed(2);

const ONE_MILLION = 1_000_000;

export const formatRuxHold = (amount: number, decimals: number) =>
  amount < ONE_MILLION ? formatNumber(amount, true, decimals) : shortNumberFormat(amount, decimals);
