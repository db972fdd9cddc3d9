/** Last step of claiming what a stake has earned. */
import { t } from '@/i18n/translator';
import * as costs from '@/services/staking/costs';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppSelector } from '@/store/store';
import { ConfirmStaking } from './ConfirmStaking';
import { notEnoughFor } from './notEnough';
import { Receiver } from './parts';
import type { StakingStepProps } from './types';

/**
 * Supplies the title, the operation and the fee check, and leaves the confirmation itself to
 * ConfirmStaking, which also gets all props unchanged.
 */
export default function StakingSubmitClaim(props: StakingStepProps & { amount: string }) {
  // Undefined if the store has no such account. The negated fee check is then true, so the message
  // about missing TRX and energy appears and the date stays empty.
  const account = useAppSelector((state) => selectStakingAccount(state, props.token.id, props.address));
  return (
    <ConfirmStaking
      {...props}
      title={t('staking.withdraw.claim')}
      operation="stakingClaim"
      feeError={!account?.canPayFees.claim && notEnoughFor(costs.ZEL_CLAIM_MIN_TRX_BALANCE, costs.ZEL_CLAIM_MIN_ENERGY)}
    >
      <Receiver address={props.address} date={account?.claimAvailableTimestamp} />
    </ConfirmStaking>
  );
}
