/** What a stake earns, in the token that it is paid in. */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { StakingToken } from '@/store/slices/staking';
import { type Amount, fixNumber, formatNumber } from '@/utils/amounts';

/** All stakes on TRON earn ZEL. @public */
export const getEarningTokens = (family: CoinId) => (family === COIN.TRX ? 'ZEL' : '');

/** What an amount of TRX is worth in ZEL. @public */
export const getZelValue = (amount: Amount, price: number) => new BigNumber(amount).times(price);

/** `earning` is in units of the staked token. Nobody knows what TRX earns without the price of ZEL. */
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
