/**
 * Two pages that warn the user never to share the mnemonic. They appear before the mnemonic of an existing wallet is
 * shown, and after the user has confirmed the mnemonic of a new wallet.
 */
import { GradientButton } from '@ui/buttons';
import { Img, SafeAreaView, Text } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { LabeledToggle } from '@ui/toggles';
import { getAdjustedFontSize, Spacing } from '@ui/tokens';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { TapGuard } from '@/platform/navigation/TapGuard';
import { useBackKey } from '@/platform/navigation/useBackKey';

/**
 * Both fields go through unchanged to the second page, so the callback runs at the very end of the
 * two pages and not after the first one.
 */
interface Props {
  onConfirm?: () => void;
}

/**
 * Serves as the default for `onConfirm` and as the back key handler in `Warning`. Because it is
 * defined outside the components, it stays the same function in every render.
 */
const doNothing = () => {};

/**
 * Starts with the agreement page and switches to the confirmation page once `userConfirmed` is
 * set. Nothing sets it back to false, so the user can't return to the first page while this
 * component stays mounted.
 */
export default function SecurityModal({ onConfirm = doNothing }: Props) {
  // Follows the toggle in both directions: switching it off again disables the button again.
  const [userAgreed, setUserAgreed] = useState(false);
  const [userConfirmed, setUserConfirmed] = useState(false);

  // The space at the end separates the description from the bold text that follows in the same
  // paragraph.
  const description = `${t('securityModal.description')} `;
  // Both pages use the same layout with the button in the same place, so a quick second tap on the
  // first button could land on the button of this page. The guard is added only here; code that
  // renders `SecurityModalConfirmation` directly gets the page without it.
  if (userConfirmed) {
    return (
      <TapGuard>
        <SecurityModalConfirmation onConfirm={onConfirm} />
      </TapGuard>
    );
  }
  // Used as the toggle's name and as its visible text, so that the two can't differ.
  const agreement = `${t('securityModal.acceptTextOne')} ${t('securityModal.acceptTextTwo')}`;
  return (
    <Warning
      title={t('securityModal.title')}
      subtitle={t('securityModal.titleSpan')}
      action={
        <GradientButton
          text={t('securityModal.nextButton')}
          disabled={!userAgreed}
          onPress={() => setUserConfirmed(true)}
          testID="security-ok-button"
        />
      }
    >
      <Paragraph>
        {description}
        <Text size="small" font="bold">
          {t('securityModal.never')}
        </Text>
      </Paragraph>
      <View style={styles.agreement}>
        <LabeledToggle
          value={userAgreed}
          onSyncPress={setUserAgreed}
          name={agreement}
          testID="security-switch"
          label={() => <Text size="xsmall">{agreement}</Text>}
        />
      </View>
    </Warning>
  );
}

/**
 * The second page asks for no agreement, and its button is enabled from the start.
 */
export const SecurityModalConfirmation = ({ onConfirm = doNothing }: Props) => (
  <Warning
    title={t('securityModal.titleTwo')}
    subtitle={t('securityModal.titleSpanTwo')}
    action={<GradientButton text={t('securityModal.confirmButton')} onPress={onConfirm} testID="security-ok-button" />}
  >
    <Paragraph>{t('securityModal.descriptionTwo')}</Paragraph>
    <Paragraph>{t('securityModal.descriptionThree')}</Paragraph>
  </Warning>
);

interface WarningProps {
  title: string;
  subtitle: string;
  children: ReactNode;
  action: ReactNode;
}

/**
 * Layout shared by both pages. The action is placed outside the scroll view, so the button stays
 * visible however long the translated text is.
 */
function Warning({ title, subtitle, children, action }: WarningProps) {
  // Disables the back key, so that the user can't skip the warning.
  useBackKey(doNothing);
  return (
    <SafeAreaView>
      <ScrollView contentContainerStyle={styles.content}>
        <Img
          source={useTheme().images.sireneSecurity}
          contentFit="contain"
          width={getAdjustedFontSize(156)}
          height={getAdjustedFontSize(160)}
          testID="seed-security-img"
        />
        <Text role="heading" size="medium" align="center">
          {title}
        </Text>
        <Text size="xsmall" align="center">
          {subtitle}
        </Text>
        {children}
      </ScrollView>
      <View style={styles.action}>{action}</View>
    </SafeAreaView>
  );
}

const Paragraph = ({ children }: { children: ReactNode }) => (
  <Text font="regular" size="smaller" align="center" lineHeight={25}>
    {children}
  </Text>
);

/**
 * `flexGrow` makes the content at least as tall as the scroll view. This is what lets
 * `justifyContent` centre a short text, while a longer one still scrolls.
 */
const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: Spacing.medium,
    gap: Spacing.medium,
  },
  agreement: { width: '90%' },
  action: { padding: Spacing.medium },
});
