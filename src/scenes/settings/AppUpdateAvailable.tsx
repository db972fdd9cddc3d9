/** Informs the user about a newer version of the app, and opens the app store on request. */
import { LegacyGradientButton } from '@ui/buttons';
import { AnimatedBackdrop } from '@ui/feedback';
import { Row, Text, Touchable, View } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { StyleSheet } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { openLink } from '@/platform/links';
import { statusStore } from '@/wallet/status/statusStore';

/**
 * Both buttons of the dialog end in `leave`, which stores `latestVersion` as the version the user
 * was notified of and then closes the dialog. The button for the store first tries to open
 * `storeUrl`.
 */
interface Props extends ScreenProps {
  latestVersion: string;
  /** URL of the app's page in the store. */
  storeUrl?: string;
}

export default function AppUpdateAvailable({ latestVersion, storeUrl, goBack }: Props) {
  // Declining and going to the store are recorded alike: what is stored says that the user has
  // seen the notice, not that the app was updated.
  function leave() {
    statusStore.lastAppVersionNotified = latestVersion;
    void goBack();
  }
  // Doesn't wait for the store to open. The dialog closes at once, and a link that fails to open
  // is only logged. Without a `storeUrl`, the button just closes the dialog.
  function goToStore() {
    if (storeUrl) openLink(storeUrl).catch((error) => logError('cv_open_store_error', error));
    leave();
  }
  return (
    <AnimatedBackdrop background="transparent" containerStyle={styles.container}>
      <View role="dialog" aria-label={t('updateAvailable.title')} background="common.background" style={styles.card}>
        <Text role="heading" size="small" align="center">
          {t('updateAvailable.title').toUpperCase()}
        </Text>
        <Text size="smaller" lineHeight={22} align="justify">
          {t('updateAvailable.message')}
        </Text>
        <Row justify="space-between">
          <Touchable role="button" onPress={leave} testID="update-not-now" style={[styles.choice, styles.notNow]}>
            <Text size="tiny" color="white">
              {t('updateAvailable.notNow')}
            </Text>
          </Touchable>
          <View style={styles.choice}>
            <LegacyGradientButton
              size="big"
              text={t('updateAvailable.goToAppStore')}
              textSize="tiny"
              onPress={goToStore}
              testID="update-go-to-store"
            />
          </View>
        </Row>
      </View>
    </AnimatedBackdrop>
  );
}

/**
 * The card takes 90% of the width up to 480: 360 on a screen 400 wide, and 480 from a width of
 * about 534 on. The two choices take 45% each, and `space-between` turns the remaining 10% into
 * the gap between them.
 */
const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.7)' },
  card: { width: '90%', maxWidth: 480, borderRadius: 8, padding: Spacing.big, gap: Spacing.big },
  choice: { width: '45%' },
  notNow: { height: 45, borderRadius: 4, alignItems: 'center', justifyContent: 'center', backgroundColor: '#66698c' },
});
