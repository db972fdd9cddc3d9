/** Last step of a new stake: shows what the stake will earn, and asks the user to confirm. */
import { Text } from '@ui/kit';
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { COIN, RESOURCE } from '@wallet-sdk/coins';
import { FREEZE_PERIOD } from '@/config/constants';
import { t } from '@/i18n/translator';
import * as costs from '@/services/staking/costs';
import { getZelPrice, selectStakingAccount } from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { formatNumber, stakingEarning } from '@/utils/amounts';
import { RetryError } from '../shared/RetryError';
import { ConfirmStaking } from './ConfirmStaking';
import { showEarning } from './earnings';
import { notEnoughFor, notEnoughTRX } from './notEnough';
import type { StakingStepProps } from './types';

interface Props extends StakingStepProps {
  /** The amount to stake in tokens, such as "5" TRX, not in base units. */
  amount: string;
  /** True if the TRX are already frozen and only the vote still has to be sent. */
  isFrozen?: boolean;
}

/**
 * Everything in `props`, including the token and the address, goes on to ConfirmStaking unchanged.
 * With `isFrozen`, the step label, the minimal period and the resource row are left out and a note
 * about the vote takes their place. The flag also goes into `request`, next to the amount.
 */
export default function StakingDetails({ amount, isFrozen = false, ...props }: Props) {
  const { token, address } = props;
  const dispatch = useAppDispatch();
  const account = useAppSelector((state) => selectStakingAccount(state, token.id, address));
  const { zelPrice, isLoadingZelPrice } = useAppSelector((state) => state.staking);
  // Token ids are strings, while the coin constant is a number, so a strict comparison without
  // `String` would never match.
  const isTRX = token.id === String(COIN.TRX);

  // The estimate is first worked out in the staked token, then showEarning turns it into ZEL if
  // that token is TRX. An estimate of 2,000.00 TRX at a price of 3 becomes "+ 6,000.00 ZEL".
  const earning = (days: number) =>
    showEarning(formatNumber(stakingEarning(amount, token.apr, days), true, token.precision), token, zelPrice);
  // Built on each render, but passed on only if `canPayFees.staking` isn't true. That includes an
  // account which isn't in the store yet. TRX counts as one operation here, so the message asks
  // for 0.3 TRX.
  const notEnough = isTRX
    ? notEnoughTRX(1)
    : notEnoughFor(costs.ZEL_STAKING_MIN_TRX_BALANCE, costs.ZEL_STAKING_MIN_ENERGY);
  // A price of 0 means that it is unknown. Confirming is then disabled for any token, even though
  // earnings of staked ZEL can be shown without a price. The retry row at the bottom loads the
  // price, and a new value in the store renders this step again with the button enabled.
  return (
    <ConfirmStaking
      {...props}
      title={t('staking.title')}
      step={isFrozen ? undefined : t('staking.details.label')}
      amount={amount}
      operation="staking"
      request={{ amount, resource: RESOURCE.ENERGY, isFrozen }}
      feeError={!account?.canPayFees.staking && notEnough}
      disabled={zelPrice === 0}
      changesTotals
    >
      <ItemWrapper label={t('freeze.detail.from')}>
        <WholeAddress address={address} />
      </ItemWrapper>
      <ItemWrapper label={`${t('staking.details.dailyEarning')} ≈`} value={earning(1)} />
      <ItemWrapper label={`${t('staking.details.monthlyEarning')} ≈`} value={earning(30)} />
      <ItemWrapper label={`${t('staking.details.yearlyEarning')} ≈`} value={earning(365)} />
      {isFrozen ? (
        <Text size="tiny" align="center" color="common.quietText" marginTop="medium">
          {t('staking.voteOnly')}
        </Text>
      ) : (
        <>
          <ItemWrapper
            label={t('staking.details.minimalPeriod')}
            value={`${FREEZE_PERIOD} ${t('staking.details.days')}`}
          />
          {isTRX && <ItemWrapper label={t('freeze.detail.resource')} value={t('freeze.energy')} />}
        </>
      )}
      {zelPrice === 0 && <RetryError loading={isLoadingZelPrice} onPress={() => dispatch(getZelPrice())} />}
    </ConfirmStaking>
  );
}
