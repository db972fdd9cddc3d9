/**
 * Screen that shows an operation with the user's TRX, such as freezing, for confirmation. The PIN signs exactly what
 * the screen shows, and only once. Then the result screen opens.
 */

import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { type ReactNode, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { push, type ScreenProps } from '@/navigation/open';
import { dismissAllModals } from '@/platform/navigation/navigation';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { updateUIList } from '@/store/slices/transactions';
import { useAppDispatch } from '@/store/store';
import { refreshBalanceSoon } from '../balance/accountActions';
import { createTronOperation, type TronOperationPayload } from './tronOperation';

export interface ConfirmationProps<Payload extends TronOperationPayload> extends ScreenProps {
  payload: Payload;
}

interface Props extends ConfirmationProps<TronOperationPayload> {
  title: string;
  /** The details of the operation that the user confirms. */
  children: ReactNode;
  buttonText: string;
}

export function ConfirmOperation({ title, children, buttonText, payload, componentId, goBack }: Props) {
  const dispatch = useAppDispatch();
  const operation = useConstant(() =>
    createTronOperation(({ transaction, ...result }, { family, address }) => {
      // Fails if this screen was closed meanwhile, for example because a link has opened another screen. The history
      // shows the outcome then.
      push(componentId, 'transactionresult', {
        ...result,
        onClose: async () => {
          if (transaction) dispatch(updateUIList({ family, transaction }, address));
          await dismissAllModals();
          if (transaction) dispatch(refreshBalanceSoon());
        },
      }).catch((error) => logError('cv_show_operation_result_error', error));
    }),
  );
  const isSubmitted = useSyncExternalStore(operation.subscribe, operation.get) !== 'ready';

  // The user can't go back once the operation has been confirmed. Otherwise, they could send it a second time. The
  // result screen closes this screen, too.
  const back = () => {
    if (operation.get() === 'ready') void goBack();
  };
  useBackKey(back);

  return (
    <Container>
      <NavigationHeader title={title} onBack={back} />
      <ScrollView tabIndex={0} testID="operation-facts" contentContainerStyle={styles.facts}>
        {children}
      </ScrollView>
      <View style={styles.action}>
        <GradientButton
          text={buttonText}
          loading={isSubmitted}
          disabled={isSubmitted}
          onPress={() => operation.confirm(payload)}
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
