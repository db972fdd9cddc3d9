/*
 * Lays out an icon, a message and a retry button in one row, and leaves both the retry and its
 * `loading` state to the parent.
 */
import { SyncButton } from '@ui/feedback';
import { CVIcon, Row, Text } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';

interface Props {
  /** True while a retry is running. */
  loading?: boolean;
  onPress: () => void;
  /**
   * The default text is looked up on each render, not once on import.
   */
  message?: string;
}

/** Error message with a button that tries again. */
export const RetryError = ({ loading = false, onPress, message = t('tokenFilter.fetchError') }: Props) => (
  <Row align="center" style={styles.line}>
    <CVIcon name="info-ballon" size={24} color="common.errorText" />
    <Text role="alert" size="smaller" lineHeight={24} style={styles.message}>
      {message}
    </Text>
    <SyncButton loading={loading} onPress={onPress} />
  </Row>
);

/**
 * The message takes all the free width, which keeps the button at the right edge.
 */
const styles = StyleSheet.create({
  line: { minHeight: 45 },
  message: { flex: 1, marginLeft: 12 },
});
