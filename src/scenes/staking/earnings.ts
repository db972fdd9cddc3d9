/** Calculates what a stake earns, in the token in which the earnings are paid. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { StakingToken } from '@/store/slices/staking';
import { type Amount, fixNumber, formatNumber } from '@/utils/amounts';

/**
 * Returns the ticker of the token in which earnings are paid. On TRON, all stakes earn ZEL.
 * @public
 */
export const getEarningTokens = (family: CoinId) => (family === COIN.TRX ? 'ZEL' : '');

/**
 * Converts an amount of TRX to ZEL.
 * @public
 */
export const getZelValue = (amount: Amount, price: number) => new BigNumber(amount).times(price);

/**
 * Formats the earnings of a stake. `earning` is in units of the staked token. For staked TRX the earnings are converted
 * to ZEL, so "-" is returned while the price of ZEL is unknown.
 */
export function showEarning(
  earning: string | undefined,
  { id, family, precision }: Pick<StakingToken, 'id' | 'family' | 'precision'>,
  zelPrice: number,
) {
  const isTRX = id === String(COIN.TRX);
  if (!earning || (isTRX && !zelPrice)) return '-';
  const amount = isTRX ? formatNumber(getZelValue(fixNumber(earning), zelPrice), true, precision) : earning;
  return `+ ${amount} ${getEarningTokens(family)}`;
}
