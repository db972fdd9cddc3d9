/**
 * Buttons for all staking operations of an account, each with the time from which the operation is possible. Also shows
 * what the stake earns.
 */
import { GradientButton } from '@ui/buttons';
import { InfoBalloon } from '@ui/feedback';
import { Divisory, Gradient, Text, Touchable } from '@ui/kit';
import { ItemWrapper } from '@ui/sendSummary';
import { Spacing } from '@ui/tokens';
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { type TextKey, t } from '@/i18n/translator';
import { push } from '@/navigation/open';
import { translateStakingTimestamp } from '@/services/staking/rules';
import type { StakingAccount, StakingToken } from '@/store/slices/staking';
import { GradientArrow } from '../shared/GradientArrow';
import { useClock } from '../shared/useClock';
import { showEarning } from './earnings';
import { BtnWithdraw } from './parts';

/**
 * While `isLoading` is true, the operations are disabled and the waiting times are replaced by a
 * loading text.
 */
interface Props {
  token: StakingToken;
  account: StakingAccount;
  isLoading: boolean;
  zelPrice: number;
  /**
   * While this is true, the stake button with the reason for waiting isn't shown yet.
   */
  isLoadingZelPrice: boolean;
  /** Id of the screen that contains the buttons. */
  componentId: string;
  /**
   * Called when the user taps the stake button while the account can't stake yet. The caller then explains the reason.
   */
  onExplain: () => void;
}

const Note = ({ children }: { children: string }) => (
  <Text size="tiny" align="center" color="common.quietText">
    {children}
  </Text>
);

/**
 * Prepares each group of buttons as a constant and puts them together at the end. A group that
 * doesn't apply is `false`, which React renders as nothing. The buttons send nothing themselves:
 * they push the screen of the operation, with the token, the address and mostly an amount.
 */
export function StakingActions({ token, account, isLoading, zelPrice, isLoadingZelPrice, ...screen }: Props) {
  const { componentId, onExplain } = screen;
  const { address, error, especificInfo } = account;
  // A watch-only account can't sign, so it gets no buttons for operations, just interest, earnings
  // and the unfrozen balance.
  const isWatchOnly = account.type === ACCOUNT_TYPE.READONLY;
  // The three texts are read through `useClock`, so a screen that stays open changes when a
  // waiting time ends. The hooks run for every token, even one that can't be claimed or unfrozen,
  // because React needs the same hooks in each render.
  const claimTime = useClock(() => translateStakingTimestamp(account.nextClaimTimestamp));
  const unfreezeTime = useClock(() => translateStakingTimestamp(account.canUnfreezeTimestamp));
  const withdrawTime = useClock(() => translateStakingTimestamp(account.canWithdrawTimestamp));
  // Loading comes first, because a time from old data could be wrong. An empty text means that
  // there is no time to show, and it becomes "unavailable".
  const when = (waiting: string) => (isLoading ? t('staking.loading') : waiting || t('staking.withdraw.unavailable'));
  // The default covers a missing amount and `||` covers an empty one. Both give a dash before the
  // token's abbreviation, whereas "0" is a text that isn't empty and stays "0".
  const amountOf = (amount = '') => `${amount || '-'} ${token.abbr}`;

  // Concerns a single token. After an error `canStaking` proves nothing, so the account then gets
  // the ordinary button, which the error disables.
  const mustWait = token.id === ZEL_TOKEN_ADDRESS && !account.canStaking && !error;
  // Both versions of the button use this handler. If the account must wait while the price is
  // still loading, the ordinary button is shown and enabled, and a tap on it still leads to the
  // explanation.
  const stake = () => (mustWait ? onExplain() : push(componentId, 'StakingStepOne', { token, address }));
  const stakeButton =
    mustWait && !isLoading && !isLoadingZelPrice ? (
      <WaitingStakeButton
        reason={t(account.isOldApr ? 'staking.withdraw.oldAprTitle' : 'staking.stepOne.cannotStaking')}
        onPress={stake}
      />
    ) : (
      <GradientButton
        text={t('staking.title')}
        disabled={isLoading || error}
        onPress={stake}
        testID="staking-stake-button"
      />
    );

  // Amount of TRX that are frozen without a vote, for example because a stake was interrupted. The button below only
  // adds the vote. Staking again would freeze the same amount a second time.
  const unused = account.frozenWithoutVote ?? '0';
  // The subtitle is formatted for reading, such as "1,234.5", but the next screen gets the plain
  // `unused`, since a text with separators can't be calculated with. `isFrozen` tells that screen
  // that the amount is frozen already.
  const voteOnly = Number(unused) > 0 && (
    <View style={styles.group}>
      <BtnWithdraw
        title={t('votes.transactionType')}
        subTitle={amountOf(new BigNumber(unused).toFormat())}
        disabled={isLoading || error}
        onPress={() => push(componentId, 'StakingDetails', { token, address, amount: unused, isFrozen: true })}
        testID="staking-vote-button"
      />
      <Note>{t('staking.withoutVote')}</Note>
    </View>
  );

  // `claimTime` supplies just the subtitle. Whether the button can be pressed depends on
  // `account.canClaim`. Tokens without claiming get two notes instead, so the place isn't left
  // empty.
  const claim = token.canClaim ? (
    <BtnWithdraw
      title={t('staking.withdraw.claim')}
      subTitle={when(claimTime)}
      disabled={isLoading || !account.canClaim}
      onPress={() => push(componentId, 'StakingSubmitClaim', { token, address, amount: account.availableClaim ?? '0' })}
      testID="staking-claim-button"
    />
  ) : (
    <View>
      <Note>{t('staking.withdraw.noNeedToClaim')}</Note>
      <Note>{t('staking.withdraw.earningZelText')}</Note>
    </View>
  );

  // Some tokens have to be unfrozen before they can be withdrawn. For these, either the unfreeze button or the withdraw
  // button is shown.
  const isUnfrozen = withdrawTime !== '';
  // A withdrawal time means that the stake has been unfrozen already, so this group disappears as
  // soon as there is one.
  const unfreeze = token.canUnfreeze && !isUnfrozen && (
    <View style={styles.group}>
      <BtnWithdraw
        title={t('staking.withdraw.unfreeze')}
        subTitle={when(unfreezeTime)}
        disabled={isLoading || !account.canUnfreeze}
        onPress={() =>
          push(componentId, 'StakingSubmitUnfreeze', { token, address, amount: account.stakingBalance ?? '0' })
        }
        testID="staking-unfreeze-button"
      />
      <Note>{t('staking.withdraw.needToUnfreezeBeforeWithdraw')}</Note>
    </View>
  );
  // A token without unfreezing always has the withdraw button, though it may be disabled. If the
  // token needs unfreezing and has `canWithdraw`, the button appears once there is a withdrawal
  // time. Without `canWithdraw`, the account's own flag decides.
  const canBeWithdrawn = !token.canUnfreeze || (token.canWithdraw ? isUnfrozen : account.canWithdraw);
  // Used in two places that exclude each other: above the withdraw button of an own account, and
  // by itself for a watch-only account.
  const unfrozenBalance = token.hasUnfronzenBalance && (
    <ItemWrapper label={t('staking.withdraw.unfrozenBalance')} value={amountOf(account.unfrozenBalance)} />
  );
  // The amount falls back to "0", so the next screen always receives a text. `especificInfo` is
  // handed on unchanged.
  const withdraw = canBeWithdrawn && (
    <>
      {unfrozenBalance}
      <BtnWithdraw
        title={t('staking.withdraw.withdraw')}
        subTitle={when(withdrawTime)}
        disabled={isLoading || !account.canWithdraw}
        onPress={() =>
          push(componentId, 'StakingSubmitWithdraw', {
            token,
            address,
            amount: account.availableWithdraw ?? '0',
            especificInfo,
          })
        }
        testID="staking-withdraw-button"
      />
    </>
  );

  // After an error the whole unstaking part is left out, while the stake and vote buttons stay
  // visible but disabled. The current interest needs both flags of the token.
  return (
    <View style={styles.actions}>
      {!isWatchOnly && stakeButton}
      {!isWatchOnly && voteOnly}
      {token.hasInterest && token.hasCurrentInterest && (
        <ItemWrapper label={t('staking.withdraw.currentInterest')} value={amountOf(account.currentInterest)} />
      )}
      {!isWatchOnly && claim}
      {token.hasEarning && <Earnings token={token} account={account} zelPrice={zelPrice} />}
      {isWatchOnly && token.canUnfreeze && unfrozenBalance}
      {!isWatchOnly && !error && (
        <>
          <View>
            <Divisory borderColor="common.borderColor" />
            <Text size="small" marginTop="medium">
              {t('staking.withdraw.unstake')}
            </Text>
            <InfoBalloon
              text={t(`staking.unstakeExplanation.${token.id}` as TextKey)}
              testID="staking-unstake-explanation"
            />
          </View>
          {unfreeze}
          {withdraw}
        </>
      )}
    </View>
  );
}

/**
 * Looks like a button with a second line for the reason. It is deliberately not disabled, because
 * a tap must reach the explanation. It has the same `testID` as the ordinary button, as the two
 * are never shown together. A long reason shrinks to fit its single line.
 */
const WaitingStakeButton = ({ reason, onPress }: { reason: string; onPress: () => void }) => (
  <Touchable onPress={onPress} testID="staking-stake-button">
    <Gradient start={{ x: 0, y: 1 }} end={{ x: 1, y: 1 }} style={styles.waiting}>
      <Text size="smaller" color="white">
        {t('staking.title')}
      </Text>
      <Text font="light" size="tiny" color="white" numberOfLines={1} adjustsFontSizeToFit>
        {reason}
      </Text>
    </Gradient>
  </Touchable>
);

/**
 * Starts closed and keeps its own open state, so opening it doesn't render the buttons again. The
 * rate in the heading is visible either way. It shows a dash if the rate is undefined, so a real
 * rate of 0 still appears as "0%".
 */
function Earnings({ token, account, zelPrice }: Pick<Props, 'token' | 'account' | 'zelPrice'>) {
  const [isOpen, setOpen] = useState(false);
  // The sign in the label marks the earnings as estimates. A missing earning is passed on as
  // undefined, and `showEarning` chooses the text for it.
  const row = (label: TextKey, earning?: string): ReactNode => (
    <ItemWrapper label={`${t(label)} ≈`} value={showEarning(earning, token, zelPrice)} />
  );
  return (
    <View>
      <Touchable
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        testID="staking-earnings"
        style={styles.earnings}
      >
        <Text size="smaller" style={styles.grow}>
          {t('staking.withdraw.earnings')}
        </Text>
        <Text size="smaller">{account.addressApr === undefined ? 'APR: -' : `APR: ${account.addressApr}%`}</Text>
        <GradientArrow isUp={isOpen} size={17} />
      </Touchable>
      {isOpen && (
        <>
          {token.hasDailyEarning && row('staking.details.dailyEarning', account.dailyEarnings)}
          {token.hasMonthlyEarning && row('staking.details.monthlyEarning', account.monthlyEarnings)}
          {token.hasYealyEarning && row('staking.details.yearlyEarning', account.yearlyEarnings)}
        </>
      )}
    </View>
  );
}

/**
 * `minHeight` keeps the earnings heading tall enough to tap, even though its text is small.
 */
const styles = StyleSheet.create({
  actions: { gap: Spacing.medium, marginTop: Spacing.medium },
  waiting: { height: 50, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  group: { gap: Spacing.small },
  grow: { flex: 1 },
  earnings: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
});
