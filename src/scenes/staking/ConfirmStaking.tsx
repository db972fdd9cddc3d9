/**
 * Last step of every staking operation. Shows what the PIN will sign, sends the operation once, then opens its result.
 */
import { AmountDisplay } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useEffect, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { idOnStack, open } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { popTo } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { ErrorLabel, StepLabel } from './parts';
import { createStaking, type StakingOrder } from './stakingFlow';
import type { StakingStepProps } from './types';

interface Props extends StakingStepProps, StakingOrder {
  title: string;
  step?: string;
  /** Shown with all its decimals, so that the user sees exactly what will be sent. */
  amount: string;
  /** Message about what the account lacks to pay for the operation, or false if it can pay. */
  feeError: string | false;
  /** Disables the button for another reason, such as data that isn't loaded yet. */
  disabled?: boolean;
  children?: ReactNode;
}

export function ConfirmStaking({
  title,
  step,
  amount,
  feeError,
  disabled = false,
  children,
  goBack,
  token,
  address,
  operation,
  request,
  changesTotals,
}: Props) {
  const dispatch = useAppDispatch();
  const account = useAppSelector((state) => selectStakingAccount(state, token.id, address));
  const staking = useConstant(() =>
    createStaking({
      dispatch,
      onOutcome: ({ message, ...result }, reload) =>
        open('transactionresult', {
          ...result,
          onSuccessDismissAllModals: false,
          onClose: () => {
            reload();
            if (message) showAlert({ title, message });
          },
        }),
      onReturn: () => popTo(idOnStack('StakingWithdraw')),
    }),
  );
  const stage = useSyncExternalStore(staking.subscribe, staking.get);
  useEffect(() => staking.open(), []);

  // The user can't leave while the operation is being sent. Otherwise they could start the same operation again.
  const isSending = stage === 'sending';
  const back = () => {
    if (staking.get() !== 'sending') void goBack();
  };
  useBackKey(back);

  const hasError = account?.error ?? false;
  return (
    <Container>
      <NavigationHeader
        title={title}
        onBack={isSending ? undefined : back}
        rightComponent={step && <StepLabel>{step}</StepLabel>}
      />
      <ScrollView contentContainerStyle={styles.content}>
        <AmountDisplay text={t('staking.amount')} value={new BigNumber(amount).toFormat()} token={token.abbr} />
        <View style={styles.facts}>{children}</View>
      </ScrollView>
      <View style={styles.action}>
        <ErrorLabel text={!hasError && feeError} />
        <GradientButton
          text={t('staking.details.confirm')}
          loading={isSending}
          disabled={stage !== 'ready' || hasError || feeError !== false || disabled}
          onPress={() => staking.confirm({ token, address, operation, request, changesTotals })}
          testID="staking-confirm-button"
        />
      </View>
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { padding: Spacing.medium },
  facts: { marginTop: Spacing.big },
  action: { padding: Spacing.medium, paddingTop: 0 },
});
