/** Last step of unfreezing a stake, so that it can be withdrawn later. */
import { t } from '@/i18n/translator';
import * as costs from '@/services/staking/costs';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppSelector } from '@/store/store';
import { ConfirmStaking } from './ConfirmStaking';
import { notEnoughFor } from './notEnough';
import { Receiver } from './parts';
import type { StakingStepProps } from './types';

/**
 * `changesTotals` is set here as it is for a new stake, but not for claiming or withdrawing. All
 * props, including the amount, are passed on unchanged.
 */
export default function StakingSubmitUnfreeze(props: StakingStepProps & { amount: string }) {
  // If the account isn't in the store, paying the fees counts as impossible, so `feeError` holds
  // the message and the date is undefined.
  const account = useAppSelector((state) => selectStakingAccount(state, props.token.id, props.address));
  return (
    <ConfirmStaking
      {...props}
      title={t('freeze.unfreeze.title')}
      step={t('staking.details.label')}
      operation="stakingUnfreeze"
      changesTotals
      feeError={
        !account?.canPayFees.unfreeze && notEnoughFor(costs.ZEL_UNFREEZE_MIN_TRX_BALANCE, costs.ZEL_UNFREEZE_MIN_ENERGY)
      }
    >
      <Receiver address={props.address} date={account?.unfreezeAvailableTimestamp} />
    </ConfirmStaking>
  );
}
