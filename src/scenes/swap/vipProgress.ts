/** How far an address is from the next fee tier. Tiers stand in the order in which the service lists them. */
import { BigNumber } from 'bignumber.js';
import type { VipTier } from '@/services/swap/vipTiers';
import { formatNumber, shortNumberFormat } from '@/utils/amounts';

type Tiers = readonly VipTier[];

/** The tier itself when there is none above it to which ZEL alone lead: some are for holders of CVLT. */
export function getNextVipTier(tier: VipTier, list: Tiers): VipTier {
  const next = list[list.findIndex((one) => one.tier === tier.tier) + 1];
  return next && (tier.cvltHolder || !next.cvltHolder) ? next : tier;
}

/** ZEL that are missing. */
export const getAmountToNextVipTier = ({ zelMax, balance = 0 }: VipTier, list: Tiers) =>
  zelMax ? new BigNumber(zelMax).minus(balance).toNumber() : (list[0]?.zelMax ?? 0);

export const getPercentageToNextVipTier = ({ zelMax, balance = 0 }: VipTier) =>
  zelMax ? 100 * Number(new BigNumber(balance).div(zelMax).toFixed(4)) : 0;

const USUAL_DISCOUNT = 25;

/** Percent less for a fee that is paid in ZEL. */
export const getVipTierDiscount = ({ fee, feeWithDiscount }: VipTier) =>
  (fee && feeWithDiscount
    ? new BigNumber(1).minus(new BigNumber(feeWithDiscount).div(fee)).times(100)
    : new BigNumber(USUAL_DISCOUNT)
  ).toFixed(2);

const ONE_MILLION = 1_000_000;

export const formatRuxHold = (amount: number, decimals: number) =>
  amount < ONE_MILLION ? formatNumber(amount, true, decimals) : shortNumberFormat(amount, decimals);
