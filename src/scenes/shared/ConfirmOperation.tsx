/** The last look at an operation. The PIN signs what is shown here, once; then its outcome is told. */

import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import type { CoinId } from '@wallet-sdk/coins';
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { push, type ScreenProps } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { dismissAllModals } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { reasonOf } from '@/services/chains/errors';
import type { Transaction } from '@/services/chains/types';
import { updateUIList } from '@/store/slices/transactions';
import { useAppDispatch } from '@/store/store';
import { outcomeOf } from '@/store/transactionStore';
import { expectNewBalance } from '../balance/accountActions';
import { resultOf } from './resultOf';

export interface ConfirmationProps<Payload> extends ScreenProps {
  payload: Payload;
}

interface Props extends ScreenProps {
  title: string;
  /** What is signed, fact by fact. */
  children: ReactNode;
  buttonText: string;
  payload: { family: CoinId; address: string };
  /** Signs and broadcasts; answers the pending record. */
  submit: (pin: string) => Promise<Transaction | true | null>;
}

export function ConfirmOperation({
  title,
  children,
  buttonText,
  payload: { family, address },
  submit,
  componentId,
  goBack,
}: Props) {
  const dispatch = useAppDispatch();
  const [loading, setLoading] = useState(false);
  const isSubmitted = useRef(false);

  // Whoever could leave while it goes out would send it again.
  const back = () => {
    if (!isSubmitted.current) goBack();
  };
  useBackKey(back);

  async function run(pin: string) {
    if (isSubmitted.current) return;
    isSubmitted.current = true;
    setLoading(true);
    let transaction: Transaction;
    try {
      const answer = await submit(pin);
      if (!answer || answer === true) throw new Error('The chain knows no such operation');
      transaction = answer;
    } catch (error) {
      logError('cv_submit_operation_error', error, { owner_address: address });
      push(componentId, 'transactionresult', { ...resultOf('failed', reasonOf(error)), onClose: dismissAllModals });
      return;
    }
    push(componentId, 'transactionresult', {
      ...resultOf(outcomeOf(transaction)),
      onClose: async () => {
        dispatch(updateUIList({ family, transaction }, address));
        await dismissAllModals();
        dispatch(expectNewBalance());
      },
    });
  }

  return (
    <Container>
      <NavigationHeader title={title} onBack={back} />
      <ScrollView testID="operation-facts" contentContainerStyle={styles.facts}>
        {children}
      </ScrollView>
      <View style={styles.action}>
        <GradientButton
          text={buttonText}
          loading={loading}
          disabled={loading}
          onPress={() => askPin(run)}
          testID="submit-operation-button"
        />
      </View>
    </Container>
  );
}

const styles = StyleSheet.create({
  facts: { flexGrow: 1, padding: Spacing.medium },
  action: { padding: Spacing.medium },
});
