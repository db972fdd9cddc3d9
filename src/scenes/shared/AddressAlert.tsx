/**
 * Alerts about a recipient's address: the recipient may need a memo, the address may not be an account yet, or the
 * wallet couldn't find that out.
 */
import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { withReserve } from '@/services/chains/accountOpening';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

interface Props {
  /** Prefix of the text keys. Sending, swapping and buying each have their own texts. */
  texts: 'send.step2' | 'swap' | 'buyCrypto.selectDepositAddress';
  alertVisible: AlertType;
  /** Minimum amount of the first payment to an address that isn't an account yet. */
  openingAmount: string;
  onClose: () => void;
  onRetry: () => void;
}

const ALERTS = {
  [ALERT_TYPES.MEMO]: 'memoInfoAlert',
  [ALERT_TYPES.UNITIALIZED_ACCOUNT]: 'unitializedAccountAlert',
} as const;

const Paragraph = ({ children }: { children: string }) => (
  <Text size="smaller" font="regular" lineHeight={20} align="center" color="common.quietText">
    {children.trim()}
  </Text>
);

export function AddressAlert({ texts, alertVisible, openingAmount, onClose, onRetry }: Props) {
  const buttonText = t(`${texts}.memoInfoAlert.button`);
  if (alertVisible === ALERT_TYPES.FETCH_ERROR) {
    return (
      <AlertModal
        showModal
        title={t(`${texts}.fetchErrorAlert.title`)}
        message={<RetryErrorBox message={t(`${texts}.fetchErrorAlert.message`)} onPress={onRetry} />}
        buttonText={buttonText}
        onPress={onClose}
      />
    );
  }
  if (alertVisible !== ALERT_TYPES.MEMO && alertVisible !== ALERT_TYPES.UNITIALIZED_ACCOUNT) return null;
  const alert = ALERTS[alertVisible];
  return (
    <AlertModal
      showModal
      title={t(`${texts}.${alert}.title`).trim()}
      message={
        <View style={styles.message}>
          <Paragraph>{t(`${texts}.${alert}.message`)}</Paragraph>
          <Paragraph>{withReserve(t(`${texts}.${alert}.message2`), openingAmount)}</Paragraph>
        </View>
      }
      buttonText={buttonText}
      onPress={onClose}
    />
  );
}

const styles = StyleSheet.create({ message: { gap: 12 } });
