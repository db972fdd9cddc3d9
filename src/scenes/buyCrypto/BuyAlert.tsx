/** What the user must know about the address that the coins go to. */
import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';

/**
 * Turns alertVisible into at most one modal. A failed fetch gets a message with a retry box, the
 * two types in ALERTS share a layout of two paragraphs, and any other value renders nothing. No
 * state is kept here, so a modal stays open until the parent reacts to onClose or onRetry by
 * passing another alertVisible.
 */
interface Props {
  alertVisible: AlertType;
  onClose: () => void;
  onRetry: () => void;
}

/**
 * The part of the translation key that differs between the alerts. MEMO, for example, takes its
 * title from buyCrypto.selectDepositAddress.memoInfoAlert.title. A new entry needs a title, a
 * message and a message2 in the translations.
 */
const ALERTS = {
  [ALERT_TYPES.MEMO]: 'memoInfoAlert',
  [ALERT_TYPES.UNITIALIZED_ACCOUNT]: 'unitializedAccountAlert',
} as const;

const Paragraph = ({ children }: { children: string }) => (
  <Text size="smaller" font="regular" lineHeight={20} align="center" color="common.quietText">
    {children}
  </Text>
);

export function BuyAlert({ alertVisible, onClose, onRetry }: Props) {
  const button = { buttonText: t('buyCrypto.selectDepositAddress.memoInfoAlert.button'), onPress: onClose };
  if (alertVisible === ALERT_TYPES.FETCH_ERROR) {
    return (
      <AlertModal
        showModal
        title={t('buyCrypto.selectDepositAddress.fetchErrorAlert.title')}
        message={
          <RetryErrorBox message={t('buyCrypto.selectDepositAddress.fetchErrorAlert.message')} onPress={onRetry} />
        }
        {...button}
      />
    );
  }
  // Leaves only the two keys of ALERTS, so the lookup below always finds a name.
  if (alertVisible !== ALERT_TYPES.MEMO && alertVisible !== ALERT_TYPES.UNITIALIZED_ACCOUNT) return null;
  const alert = ALERTS[alertVisible];
  return (
    <AlertModal
      showModal
      title={t(`buyCrypto.selectDepositAddress.${alert}.title`)}
      message={
        <View style={styles.message}>
          <Paragraph>{t(`buyCrypto.selectDepositAddress.${alert}.message`)}</Paragraph>
          <Paragraph>{t(`buyCrypto.selectDepositAddress.${alert}.message2`)}</Paragraph>
        </View>
      }
      {...button}
    />
  );
}

const styles = StyleSheet.create({ message: { gap: 12 } });
