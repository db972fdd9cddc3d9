/** What the user must know about the recipient. */
import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { withReserve } from '@/services/chains/accountOpening';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';
import type { Send } from './sendFlow';

const { MEMO, UNITIALIZED_ACCOUNT, FETCH_ERROR, CLOSED } = ALERT_TYPES;

/**
 * Decides which alerts are shown at all: a type without an entry here, such as `CLOSED`, keeps the
 * modal hidden. `FETCH_ERROR` has no paragraphs because its message is a box with a retry button.
 */
const ALERTS: Partial<Record<AlertType, { title: TextKey; paragraphs: readonly TextKey[] }>> = {
  [MEMO]: {
    title: 'send.step2.memoInfoAlert.title',
    paragraphs: ['send.step2.memoInfoAlert.message', 'send.step2.memoInfoAlert.message2'],
  },
  [UNITIALIZED_ACCOUNT]: {
    title: 'send.step2.unitializedAccountAlert.title',
    paragraphs: ['send.step2.unitializedAccountAlert.message', 'send.step2.unitializedAccountAlert.message2'],
  },
  [FETCH_ERROR]: { title: 'send.step2.fetchErrorAlert.title', paragraphs: [] },
};

interface Props {
  send: Send;
  alertVisible: AlertType;
  /** What the recipient must get to become an account. */
  openingAmount: string;
}

export function SendAlert({ send, alertVisible, openingAmount }: Props) {
  // Undefined while no alert is to be shown. The title and the paragraphs below must therefore
  // cope with a missing entry, as the modal is still rendered then.
  const alert = ALERTS[alertVisible];
  const close = () => send.showAlert(CLOSED);
  // Closes the alert before the new check starts. In the opposite order, an alert raised by the
  // check could be closed straight away.
  function retry() {
    close();
    send.recipient.checkAccountStatus();
  }
  // Every paragraph passes through `withReserve` with the opening amount, whichever alert it
  // belongs to. The text keys also serve as React keys, so a paragraph must not be listed twice in
  // one alert.
  return (
    <AlertModal
      showModal={alert !== undefined}
      title={alert && t(alert.title).trim()}
      message={
        alertVisible === FETCH_ERROR ? (
          <RetryErrorBox message={t('send.step2.fetchErrorAlert.message')} onPress={retry} />
        ) : (
          <View style={styles.message}>
            {alert?.paragraphs.map((paragraph) => (
              <Text
                key={paragraph}
                size="smaller"
                font="regular"
                lineHeight={20}
                align="center"
                color="common.quietText"
              >
                {withReserve(t(paragraph).trim(), openingAmount)}
              </Text>
            ))}
          </View>
        )
      }
      buttonText={t('send.step2.memoInfoAlert.button')}
      onPress={close}
    />
  );
}

const styles = StyleSheet.create({ message: { gap: 12 } });
