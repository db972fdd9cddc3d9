/** Shown instead of the PIN screen if the key store can't be read. Explains what happened and what the user can do. */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { Container, CVIcon, Text } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { explainUnreadable } from '@/store/showUnreadableAlert';

interface Props {
  error: unknown;
  onRetry: () => void;
  /** Opens the screen on which the wallet is restored from its mnemonic. */
  onKeysLost: () => void;
}

export function KeysUnreadable({ error, onRetry, onKeysLost }: Props) {
  const { title, message, isLost } = explainUnreadable(error);
  return (
    <Container>
      <ScrollView contentContainerStyle={styles.content}>
        <CVIcon name="lock" size={48} color="common.quietText" />
        <Text role="heading" size="medium" align="center">
          {t(title)}
        </Text>
        <Text role="alert" font="regular" size="smaller" align="center" color="common.quietText" lineHeight={22}>
          {t(message)}
        </Text>
      </ScrollView>
      <View style={styles.actions}>
        {isLost && (
          <GradientButton
            text={t('welcome.restoreWalletButton')}
            onPress={onKeysLost}
            testID="restore-lost-wallet-btn"
          />
        )}
        <SecondaryButton full onPress={onRetry} testID="retry-keys-btn">
          {t('settings.referral.retry')}
        </SecondaryButton>
      </View>
    </Container>
  );
}

const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: Spacing.medium,
    padding: Spacing.large,
  },
  actions: { gap: Spacing.medium, padding: Spacing.medium },
});
