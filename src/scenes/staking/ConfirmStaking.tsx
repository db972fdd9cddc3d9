/** The last look at a staking operation. The PIN signs what is shown here, once; then its outcome is told. */
import { AmountDisplay } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { idOnStack, open } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { popTo } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import type { StakingRequest } from '@/services/chains/types';
import { ZEL_OPERATIONS_DELAY } from '@/services/staking/costs';
import { VoteError, WithdrawError } from '@/services/staking/trx';
import { loadAccountData, loadTokenList, resetFetchTimestamp, selectStakingAccount } from '@/store/slices/staking';
import { syncTransactions } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { outcomeOf } from '@/store/transactionStore';
import { resultOf } from '../shared/resultOf';
import { ErrorLabel, StepLabel } from './parts';
import type { StakingStepProps } from './types';

type Operation = 'staking' | 'stakingClaim' | 'stakingUnfreeze' | 'stakingWithdraw';

interface Props extends StakingStepProps {
  title: string;
  step?: string;
  /** Shown to its last decimal. */
  amount: string;
  operation: Operation;
  /** Beside the token and the account, what the operation needs. */
  request?: Partial<StakingRequest>;
  /** What the account lacks to pay for it. */
  feeError: string | false;
  /** Something else that it waits for is missing. */
  disabled?: boolean;
  /** The operation changes what is staked in all. */
  changesTotals?: boolean;
  children?: ReactNode;
}

/** The account's screen comes back under the outcome. */
const RETURN_DELAY = 2_000;

interface Outcome extends Partial<ReturnType<typeof resultOf>> {
  total: number;
  totalFailed: number;
  /** What is missing of an operation in parts. */
  message?: string;
}

const sumOf = (amounts: readonly (string | number | null)[]) =>
  BigNumber.sum(0, ...amounts.map((amount) => amount ?? 0));

function readFailure(error: unknown, { especificInfo }: StakingRequest, token: string): Outcome {
  if (error instanceof VoteError) return { total: 2, totalFailed: 1, message: t('staking.frozenWithoutVote') };
  if (!(error instanceof WithdrawError) || error.sent.length === 0) return resultOf('failed', reasonOf(error));
  const { sent } = error;
  const entries = especificInfo?.toUnfreezeList ?? [];
  const missing = sumOf(entries.map(({ amount }) => amount)).minus(sumOf(sent.map(({ amount }) => amount)));
  return {
    total: entries.length,
    totalFailed: entries.length - sent.length,
    message: t('staking.partlyWithdrawn', { missing: missing.toFormat(), token }),
  };
}

export function ConfirmStaking({
  title,
  step,
  amount,
  operation,
  request,
  feeError,
  disabled = false,
  changesTotals = false,
  children,
  token,
  address,
  goBack,
}: Props) {
  const dispatch = useAppDispatch();
  const account = useAppSelector((state) => selectStakingAccount(state, token.id, address));
  const [stage, setStage] = useState<'ready' | 'sending' | 'failed'>('ready');
  const isSubmitted = useRef(false);
  const isOpen = useRef(true);
  useEffect(
    () => () => {
      isOpen.current = false;
    },
    [],
  );

  // Whoever could leave while it goes out would send it again.
  const isSending = stage === 'sending';
  const back = () => {
    if (!isSending) goBack();
  };
  useBackKey(back);

  function showOutcome({ message, ...result }: Outcome) {
    const isZel = token.id === ZEL_TOKEN_ADDRESS;
    const delay = result.totalFailed === 0 && isZel ? ZEL_OPERATIONS_DELAY : 0;
    dispatch(resetFetchTimestamp(token.id, address));
    open('transactionresult', {
      ...result,
      onSuccessDismissAllModals: false,
      onClose: () => {
        dispatch(loadAccountData(address, token, { force: true, delay }));
        dispatch(loadTokenList({ delay: changesTotals ? delay : 0 }));
        dispatch(syncTransactions(token.family, address));
        if (message) showAlert({ title, message });
      },
    });
    // Who has left by then is somewhere else, and stays there.
    const leave = () => {
      if (isOpen.current) popTo(idOnStack('StakingWithdraw'));
    };
    setTimeout(leave, RETURN_DELAY);
  }

  async function submit(pin: string) {
    if (isSubmitted.current) return;
    isSubmitted.current = true;
    setStage('sending');
    const whole: StakingRequest = { ...request, address, tokenID: token.id };
    let outcome: Outcome;
    try {
      const answer = await new ChainService(token.family)[operation](pin, whole);
      const isUnconfirmed = [answer ?? []].flat().some((sent) => outcomeOf(sent) === 'unconfirmed');
      outcome = resultOf(isUnconfirmed ? 'unconfirmed' : 'success');
    } catch (error) {
      outcome = readFailure(error, whole, token.abbr);
      setStage('failed');
    }
    showOutcome(outcome);
  }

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
        <GradientButton
          text={t('staking.details.confirm')}
          loading={isSending}
          disabled={stage !== 'ready' || hasError || feeError !== false || disabled}
          onPress={() => askPin(submit)}
          testID="staking-confirm-button"
        />
        <ErrorLabel text={!hasError && feeError} />
      </View>
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { padding: Spacing.medium },
  facts: { marginTop: Spacing.big },
  action: { padding: Spacing.medium, paddingBottom: 0 },
});
