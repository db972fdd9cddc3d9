/** The about screen: a description of the wallet, its partner and its versions. */
import { Version as browserVersion } from '@browser/version';
import { NavigationHeader } from '@ui/header';
import { Container, Img, Text, Touchable, VersionText } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Version as coreVersion } from '@wallet-sdk/coins';
import { useRef } from 'react';
import { Pressable, ScrollView, StyleSheet } from 'react-native';
import { TAVRIN_URL } from '@/config/links';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { writeClipboard } from '@/platform/clipboard';
import { restartApp } from '@/platform/restart';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { statusStore } from '@/wallet/status/statusStore';

/**
 * `countTap` in the screen counts up to this number and starts `diagnose` when it is reached.
 * `diagnose` works through its steps in order: clipboard, theme, restart. An error in the last two
 * ends up in the log and not on the screen.
 */
const TAPS = 6;
const { version: peloraVersion } = appManifest;
/**
 * Joined once, when the module loads. With app 1.2.0, core 3.4.0 and browser 5.6.0, the text is
 * "v1.2.0-3.4.0-5.6.0".
 */
const VERSIONS = `v${peloraVersion}-${coreVersion}-${browserVersion}`;

/**
 * Helps support staff with a user's problem. Copies the versions and the device's id for push notifications to the
 * clipboard, and restarts the wallet in the other theme. Runs after six taps on the version number.
 */
async function diagnose() {
  // Read at the time of the tap. If the id is undefined, `JSON.stringify` leaves its key out of
  // the copied text.
  const { oneSignalId } = statusStore;
  const diagnostics = { peloraVersion, coreVersion, browserVersion, oneSignalId };
  // A failed copy is ignored, so that the theme change and the restart still happen.
  await writeClipboard(JSON.stringify(diagnostics)).catch(() => {});
  // Awaited before the restart. If it rejects, the restart is skipped.
  await statusStore.toggleTheme((await statusStore.getGlobalTheme()) === 'DARK');
  await restartApp();
}

export default function AboutScreen({ goBack }: ScreenProps) {
  // A ref keeps the count between renders without causing one. The count starts at 0 again when
  // the screen is mounted anew.
  const taps = useRef(0);
  const countTap = () => {
    taps.current++;
    // Compared with `===`, so the sixth tap starts the diagnosis and a seventh doesn't start it a
    // second time.
    if (taps.current === TAPS) diagnose().catch((error) => logError('cv_diagnose_error', error));
  };
  const openPartner = () =>
    onOpenLinkOnBrowser(TAVRIN_URL, false, false).catch((error) => logError('navigation_error', error));

  return (
    <Container>
      <NavigationHeader title={t('settings.about')} uppercaseTitle onBack={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text light size="small" lineHeight={20}>
          {t('settings.aboutDescription')}
        </Text>
        <Text font="bold" size="smaller" align="center" color="common.quietText" style={styles.partners}>
          {t('settings.partners')}
        </Text>
        <Touchable role="link" aria-label="Tavrin" onPress={openPartner} style={styles.partner}>
          <Img source={useTheme().images.tavrinsponsor} contentFit="contain" width={150} height={50} />
        </Touchable>
        <Pressable accessible={false} tabIndex={-1} onPress={countTap} style={styles.version}>
          <VersionText>{VERSIONS}</VersionText>
        </Pressable>
      </ScrollView>
    </Container>
  );
}

/**
 * `flexGrow` stretches short content to the height of the scroll view, and the automatic margin
 * then pushes the version to the bottom.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 16 },
  partners: { marginTop: 32, marginBottom: 12 },
  partner: { alignSelf: 'center' },
  version: { marginTop: 'auto' },
});
