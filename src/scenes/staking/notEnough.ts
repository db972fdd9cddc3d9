/** Messages that say what an account lacks to pay for a staking operation. */
import { BigNumber } from 'bignumber.js';
import { t } from '@/i18n/translator';
import { TRX_STAKING_MIN_TRX_BALANCE } from '@/services/staking/costs';

export const notEnoughFor = (balanceClaim: number, energyClaim: number) =>
  t('staking.details.notEnoughEnergyBalanceClaim', { balanceClaim, energyClaim });

export const notEnoughTRX = (operations: number) => {
  const balanceWithdraw = new BigNumber(TRX_STAKING_MIN_TRX_BALANCE).times(operations).toFixed();
  return t('staking.withdraw.notEnoughBalance', { balanceWithdraw });
};
