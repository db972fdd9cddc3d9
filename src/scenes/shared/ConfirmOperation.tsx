/** The last look at an operation. The PIN signs what is shown here, once; then its outcome is told. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { type ReactNode, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { push, type ScreenProps } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { showAlert } from '@/platform/dialogs';
import { dismissAllModals } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { reasonOf } from '@/services/chains/errors';
import type { Transaction } from '@/services/chains/types';
import { updateUIList } from '@/store/slices/transactions';
import { useAppDispatch } from '@/store/store';
import { transactionStore } from '@/store/transactionStore';
import { expectNewBalance } from '../balance/accountActions';

export interface ConfirmationProps<Payload> extends ScreenProps {
  payload: Payload;
}

interface Props extends ScreenProps {
  title: string;
  /** What is signed, fact by fact. */
  children: ReactNode;
  buttonText: string;
  payload: { family: number; address: string };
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
      // Without a sender it would be in nobody's history until the chain's own record comes.
      transaction = { ...answer, fromAddress: address };
    } catch (error) {
      logError('cv_submit_operation_error', error, { owner_address: address });
      const reason = reasonOf(error);
      push(componentId, 'transactionresult', {
        totalFailed: 1,
        onClose: async () => {
          await dismissAllModals();
          if (reason) showAlert({ title, message: reason });
        },
      });
      return;
    }
    // It is out, whatever happens to its record.
    try {
      transactionStore.save(transaction);
    } catch (error) {
      logError('pe_save_transaction_and_update_ui', error, { hash: transaction.hash });
    }
    push(componentId, 'transactionresult', {
      totalFailed: 0,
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
  facts: { flexGrow: 1, paddingHorizontal: Spacing.medium, paddingBottom: Spacing.medium },
  action: { padding: Spacing.medium },
});
