/** Last step of withdrawing a stake whose waiting time is over. */
import { COIN } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import type { StakingRequest } from '@/services/chains/types';
import * as costs from '@/services/staking/costs';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppSelector } from '@/store/store';
import { ConfirmStaking } from './ConfirmStaking';
import { notEnoughFor, notEnoughTRX } from './notEnough';
import { Receiver } from './parts';
import type { StakingStepProps } from './types';

/**
 * The type of `especificInfo` is taken from the request itself, so the two can't drift apart.
 */
interface Props extends StakingStepProps, Pick<StakingRequest, 'especificInfo'> {
  amount: string;
}

/**
 * `especificInfo` is separated from the other props because it belongs in `request`.
 */
export default function StakingSubmitWithdraw({ especificInfo, ...props }: Props) {
  const account = useAppSelector((state) => selectStakingAccount(state, props.token.id, props.address));
  // Withdrawing TRX is priced per entry of `toUnfreezeList`: two entries need 2 × 0.3 = 0.6 TRX.
  // Other tokens have one fixed minimum. The text is used only if `canPayFees.withdraw` isn't
  // true, which includes an unknown account.
  const notEnough =
    props.token.id === String(COIN.TRX)
      ? notEnoughTRX(especificInfo?.toUnfreezeList.length ?? 0)
      : notEnoughFor(costs.ZEL_WITHDRAW_MIN_TRX_BALANCE, costs.ZEL_WITHDRAW_MIN_ENERGY);
  return (
    <ConfirmStaking
      {...props}
      title={t('staking.withdraw.withdraw')}
      operation="stakingWithdraw"
      request={{ especificInfo }}
      feeError={!account?.canPayFees.withdraw && notEnough}
    >
      <Receiver address={props.address} date={account?.withdrawAvailableTimestamp} />
    </ConfirmStaking>
  );
}
