/** What can be done with a stake: claim what it earned, unfreeze it, and withdraw what was unfrozen. */
import { ItemWrapper } from '@ui/sendSummary';
import { COIN } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import type { StakingRequest } from '@/services/chains/types';
import * as costs from '@/services/staking/costs';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppSelector } from '@/store/store';
import { ConfirmStaking } from './ConfirmStaking';
import { notEnoughFor, notEnoughTRX } from './notEnough';
import type { StakingStepProps } from './types';

/**
 * The components below don't read `amount` themselves: it reaches ConfirmStaking with the other
 * props that are spread.
 */
interface Props extends StakingStepProps {
  amount: string;
}

/**
 * Finds the account by token and address. The result can be undefined, so every use below has to
 * allow for that.
 */
const useAccount = ({ token, address }: StakingStepProps) =>
  useAppSelector((state) => selectStakingAccount(state, token.id, address));

/**
 * Without a date, the second row is still rendered, with an undefined value.
 */
const Facts = ({ address, date }: { address: string; date?: string }) => (
  <>
    <ItemWrapper label={t('staking.details.to')} value={address} />
    <ItemWrapper label={t('staking.details.date')} value={date} />
  </>
);

/**
 * `feeError` is false if the fees can be paid, and otherwise the message. An account that isn't in
 * the store counts as unable to pay.
 */
export function StakingSubmitClaim(props: Props) {
  const account = useAccount(props);
  return (
    <ConfirmStaking
      {...props}
      title={t('staking.withdraw.claim')}
      operation="stakingClaim"
      feeError={!account?.canPayFees.claim && notEnoughFor(costs.ZEL_CLAIM_MIN_TRX_BALANCE, costs.ZEL_CLAIM_MIN_ENERGY)}
    >
      <Facts address={props.address} date={account?.claimAvailableTimestamp} />
    </ConfirmStaking>
  );
}

/**
 * Unlike claiming and withdrawing, unfreezing passes `changesTotals` and has a step label.
 */
export function StakingSubmitUnfreeze(props: Props) {
  const account = useAccount(props);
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
      <Facts address={props.address} date={account?.unfreezeAvailableTimestamp} />
    </ConfirmStaking>
  );
}

/**
 * `especificInfo` is taken out of the props and handed over inside `request`, so it doesn't reach
 * ConfirmStaking as a prop of its own.
 */
export function StakingSubmitWithdraw({ especificInfo, ...props }: Props & Pick<StakingRequest, 'especificInfo'>) {
  const account = useAccount(props);
  // For TRX, the balance needed grows with the number of entries to withdraw: three entries ask
  // for 3 × 0.3 = 0.9 TRX. Without `especificInfo` the count is 0. Other tokens have a fixed
  // minimum of TRX and energy.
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
      <Facts address={props.address} date={account?.withdrawAvailableTimestamp} />
    </ConfirmStaking>
  );
}
