/*
 * Presents a proposal for a speed-up and leaves the decision to the parent, which holds both the
 * visibility and the proposal. While the proposal is null, a spinner takes the place of the text.
 * After that, the fee lines and the error message each depend on their own field of the proposal.
 * The contract in the proposal is what goes back to the parent on confirmation.
 */
import { GradientButton } from '@ui/buttons';
import { AlertModal } from '@ui/feedback';
import { ActivityIndicatorStyled, Button, Text } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { SendContract } from '@/store/transactionStore';
import { Line } from './sections';
import type { SpeedUp } from './speedUp';

interface Props {
  visible: boolean;
  /** Null while the new fee is being calculated. */
  speedUp: SpeedUp | null;
  /**
   * Receives the contract of the proposal on display, so that the fee the user agreed to is the
   * one that gets submitted.
   */
  onConfirm: (contract: SendContract) => void;
  onCancel: () => void;
}

/** Shows the new fee and the amount that will arrive, and asks whether to speed up the transfer. */
export function SpeedUpDialog({ visible, speedUp, onConfirm, onCancel }: Props) {
  // Missing while the fee is being calculated, and null if the transfer can't be sped up, for
  // example because the coins don't cover the higher fee. The confirm button is disabled in both
  // cases.
  const contract = speedUp?.contract;
  return (
    <AlertModal
      showModal={visible}
      title={t('transactionDetail.speedUp')}
      message={
        <View style={styles.content}>
          {speedUp ? (
            <>
              {speedUp.networkFee ? (
                <>
                  <Line label={t('send.details.totalReceived')} value={speedUp.willReceive} />
                  <Line label={t('transactionDetail.networkFee')} value={speedUp.networkFee} />
                </>
              ) : null}
              {speedUp.errorMessage ? (
                <Text role="alert" align="center" size="xsmall" color="common.errorText" marginTop="small">
                  {speedUp.errorMessage}
                </Text>
              ) : null}
            </>
          ) : (
            <ActivityIndicatorStyled />
          )}
        </View>
      }
      buttonText={t('explainFee.button')}
      onPress={onCancel}
      renderActions={
        <View style={styles.actions}>
          <GradientButton
            text={t('explainFee.button')}
            color="components.explainFee.button"
            disabled={!contract}
            onPress={() => contract && onConfirm(contract)}
          />
          <Button onPress={onCancel} height={42} textProps={{ size: 'smaller' }}>
            {t('transactionDetail.speedUpCancel')}
          </Button>
        </View>
      }
    />
  );
}

const styles = StyleSheet.create({
  content: { alignSelf: 'stretch', minHeight: 114, justifyContent: 'center' },
  actions: { alignSelf: 'stretch', marginTop: 16, gap: 4 },
});
