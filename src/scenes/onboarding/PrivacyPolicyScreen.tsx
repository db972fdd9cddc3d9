/** Shows the privacy policy, which the user has to accept before creating or restoring a wallet. */
import { LegacyGradientButton, SecondaryButton } from '@ui/buttons';
import { ThemedRefreshControl } from '@ui/feedback';
import { Container, InputError, Text } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { LabeledToggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import type { Token } from 'marked';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { USER_PRIVACY } from '@/config/storageKeys';
import { Translator, t } from '@/i18n/translator';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { exitApp } from '@/platform/restart';
import { CmsClient } from '@/services/cms/CmsClient';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { Markdown, readMarkdown } from './Markdown';
import { useOnce } from './useOnce';

export default function PrivacyPolicyScreen({ onSuccess }: { onSuccess: () => void }) {
  const { common } = useTheme();
  const [userAccepted, setUserAccepted] = useState(false);
  const [policy, setPolicy] = useState<Token[]>([]);
  // Starts as true, so the button to go on is disabled from the first render, before the effect
  // has started to load.
  const [refreshing, setRefreshing] = useState(true);
  const [error, setError] = useState(false);
  const finish = useOnce(onSuccess);
  // The user can't go back past the policy. The back key closes the app.
  useBackKey(exitApp);

  // Runs when the screen opens, when the user pulls the text down and when they press the retry
  // button. It ends either with a text to accept or with the error set.
  async function load() {
    setRefreshing(true);
    const answer = await CmsClient.fetchPrivacyPolicy(Translator.locale.toLowerCase());
    if (!answer) logError('cv_privacy_policy_error');
    // A missing answer, an empty description and a parser that fails all lead to an empty list, so
    // the next lines need only one check for them.
    const text = await readMarkdown(answer?.description ?? '').catch(() => []);
    setPolicy(text);
    // Without an answer, the left side is undefined and the empty list makes this true. An answer
    // that reports an error counts as failed even if it came with a text, which is then shown
    // below the message.
    setError(answer?.error || text.length === 0);
    // The error message is shown only when this is false, so a message from an earlier attempt
    // stays hidden during a retry.
    setRefreshing(false);
  }
  // Lets the effect run only once, when the screen opens, without listing the function as a
  // dependency.
  const loadFirst = useEffectEvent(() => void load());
  useEffect(() => loadFirst(), []);

  async function confirm() {
    // The button isn't disabled while the toggle is off, so a press can explain what is missing.
    // It is disabled while the policy is loading or has failed to load, so a text that couldn't be
    // shown can't be accepted.
    if (!userAccepted) {
      showAlert({ title: t('privacyPolicy.warningTitle'), message: t('privacyPolicy.warningSubtitle') });
      return;
    }
    // Waits until the consent is written before the next step opens. A failed write is only logged
    // and doesn't keep the user on this screen.
    await keyValueStorage.setJSON(USER_PRIVACY, true).catch((failure) => logError('cv_privacy_policy_error', failure));
    finish();
  }

  return (
    <Container>
      <View style={[styles.panel, { backgroundColor: common.logoBackground }]}>
        <Text role="heading" size="medium" align="center">
          {t('privacyPolicy.title')}
        </Text>
        <Text font="light" size="smaller" align="center" numberOfLines={2} color="common.quietText" marginTop="small">
          {t('privacyPolicy.subtitle')}
        </Text>
        <View style={[styles.bar, { backgroundColor: common.quietText }]} />
        <ScrollView
          // Lets the text take the focus, so that it can be scrolled with a keyboard, too.
          tabIndex={0}
          style={styles.text}
          refreshControl={<ThemedRefreshControl refreshing={refreshing} onRefresh={load} />}
        >
          {error && !refreshing && (
            <View style={styles.error}>
              <InputError role="alert">{t('privacyPolicy.errorLoad')}</InputError>
              <SecondaryButton onPress={load}>{t('settings.referral.retry')}</SecondaryButton>
            </View>
          )}
          <View testID="privacy-policy-no-text">
            <Markdown tokens={policy} />
          </View>
        </ScrollView>
        <LabeledToggle
          label={t('privacyPolicy.toggle')}
          value={userAccepted}
          onSyncPress={setUserAccepted}
          paddingY="medium"
          testID="privacy-policy-switch"
        />
        <LegacyGradientButton
          size="average"
          text={t('privacyPolicy.button')}
          disabled={refreshing || error}
          onPress={confirm}
          testID="privacy-policy-confirm-btn"
        />
      </View>
    </Container>
  );
}

/**
 * The panel fills the screen and the scrolling text takes the height that is left. The toggle and
 * the button therefore stay visible below it, however long the policy is.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, margin: Spacing.medium, padding: Spacing.medium, borderRadius: 16 },
  bar: { alignSelf: 'center', width: 8, height: 1, marginVertical: Spacing.medium },
  text: { flex: 1 },
  error: { gap: Spacing.small },
});
