/** The settings tab: preferences, backup and security, support, and links to the maker's pages. */
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { type Gradient, useTheme } from '@ui/theme';
import { Toggle } from '@ui/toggles';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { CURRENCIES, type Currency } from '@/config/currencies';
import { BUY_CRYPTO_URL, SOCIAL_URI } from '@/config/links';
import { logError } from '@/config/logging';
import { Translator, t } from '@/i18n/translator';
import { open, push, type ScreenProps } from '@/navigation/open';
import { askPin } from '@/navigation/pin';
import { type BiometricSensor, biometricSensor } from '@/platform/biometrics';
import { openLink } from '@/platform/links';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { capitalizeFirstLetter } from '@/utils/texts';
import { walletSdk } from '@/wallet/sdk';
import { statusStore } from '@/wallet/status/statusStore';
import { saveBiometry } from '../security/saveBiometry';
import { chooseCurrency, chooseLanguage, chooseTheme } from './choices';
import { RightComponent, SettingsRow, type SettingsRowProps, SettingsSectionTitle } from './SettingsRow';
import { useWalletReset } from './useWalletReset';

/**
 * Describes the whole settings list as data, which is built again on every render and then mapped
 * to section titles and rows. The switches show local copies of values that live in statusStore
 * and the wallet SDK. Those for the PIN and biometry are read again whenever the screen becomes
 * visible, the one for debug mode only when it mounts. The backup row and the PIN and biometry
 * switches act only in the callback of askPin. The wallet reset comes from a hook, whose start
 * function belongs to a row and whose progress element is drawn after the list.
 */
interface Section {
  title: string;
  colors: Gradient;
  /**
   * These props have no colours. Each row gets the colours of its section when the list is drawn.
   */
  rows: SettingsRowProps[];
}

/**
 * The entry for "none" is never seen, because the row is hidden then, but it gives the lookup a
 * result for every value of the sensor state.
 */
const SENSOR_ICONS = {
  TouchID: 'menu-fingerprint',
  FaceID: 'menu-face-id',
  Biometrics: 'menu-lock',
  none: 'menu-lock',
} as const;

export default function SettingsScreen({ componentId }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { currency, remoteConfig } = useAppSelector((state) => state.globals);
  const languages = useAppSelector((state) => state.translations.languages);
  // Undefined if the list has no entry for the current locale, for example while it is empty. The
  // language row then shows "English".
  const language = languages.find(({ key }) => key === Translator.locale)?.value;
  const isLight = useTheme().mode === 'light';
  // Starts as "none", so the biometry row stays hidden until a sensor has been found.
  const [sensor, setSensor] = useState<BiometricSensor>('none');
  const [useBiometry, setUseBiometry] = useState(false);
  const [alwaysAskPin, setAlwaysAskPin] = useState(() => statusStore.alwaysAskPin);
  const [isDebugEnabled, setDebugEnabled] = useState(false);
  const reset = useWalletReset();

  // The switch shows "off" until the SDK has answered.
  useEffect(() => {
    void walletSdk.getDebugMode().then(({ status }) => setDebugEnabled(status));
  }, []);

  // Looks for the sensor first and then copies the stored choice, so the switch gets the value
  // that is valid after the wait. It handles its own errors, which is why the caller doesn't need
  // to wait for it.
  async function loadBiometrics() {
    try {
      setSensor(await biometricSensor());
      setUseBiometry(statusStore.biometry);
    } catch (error) {
      // Hides the row, even if an earlier visit to this screen had found a sensor.
      setSensor('none');
      logError('cv_settings_biometrics_error', error);
    }
  }
  // The local copies don't follow statusStore by themselves. Without reading them again here, a
  // value that changed while the screen was hidden would show as the old one.
  useVisibility(componentId, (isVisible) => {
    if (!isVisible) return;
    setAlwaysAskPin(statusStore.alwaysAskPin);
    void loadBiometrics();
  });

  // Logs a failed opening, so that a press on a row can't end in an unhandled rejection.
  const report = (opening: Promise<void>) => opening.catch((error) => logError('navigation_error', error));
  const openPage = (url: string) => report(onOpenLinkOnBrowser(url, false, false));
  // Takes the new state from the SDK's answer and not from the request. If the switch is off and
  // the call fails, the error is logged and the switch stays off.
  const changeDebugMode = () =>
    walletSdk.setDebugMode(!isDebugEnabled).then(
      ({ status }) => setDebugEnabled(status),
      (error) => logError('pe_change_debug_mode', error),
    );

  const sections: Section[] = [
    {
      title: t('settings.sectionTitles.wallet'),
      colors: 'common.gradient.orangeGradient',
      rows: [
        {
          title: t('settings.addressBook.title'),
          icon: 'menu-notebook',
          onPress: () => push(componentId, 'addressbook'),
          testID: 'settings-address-book-button',
        },
        {
          title: t('settings.referral.title'),
          icon: 'menu-referral',
          hide: !remoteConfig.isReferalActive,
          onPress: () => push(componentId, 'referral'),
          testID: 'settings-referral-button',
        },
        {
          title: t('settings.buyCrypto.simplexTitle'),
          icon: 'buy',
          hide: !remoteConfig.enableSimplex,
          onPress: () => open('BuyCrypto'),
          testID: 'settings-buy-simplex-button',
        },
        {
          title: t('settings.buyCrypto.transakTitle'),
          icon: 'menu-currency',
          hide: !remoteConfig.isBuyCriptoActive,
          onPress: () => report(onOpenLinkOnBrowser(BUY_CRYPTO_URL, true, true)),
          testID: 'settings-buy-cripto-button',
        },
        {
          title: t('settings.lightTheme'),
          icon: 'menu-theme',
          right: <Toggle name={t('settings.lightTheme')} value={isLight} onSyncPress={chooseTheme} />,
          testID: 'settings-light-thee',
        },
      ],
    },
    {
      title: t('settings.sectionTitles.languageAndLocalization'),
      colors: 'common.gradient.blueGradient',
      rows: [
        {
          title: t('settings.language.title'),
          icon: 'menu-language',
          right: <RightComponent text={capitalizeFirstLetter(language ?? 'English')} />,
          // Needs the complete list, because chooseLanguage drops the first entry itself. Dropping
          // it here as well would lose a real language.
          onPress: () => chooseLanguage(languages),
          testID: 'settings-language-button',
        },
        {
          title: t('settings.currency.title'),
          icon: 'menu-currency',
          right: <RightComponent text={CURRENCIES.includes(currency as Currency) ? currency : ''} />,
          // The current currency is passed to mark it in the action sheet. The row needs no
          // callback for the new one: it arrives through the globals slice, after the user has
          // confirmed the message.
          onPress: () => chooseCurrency(dispatch, currency),
          testID: 'settings-currency-button',
        },
      ],
    },
    {
      title: t('settings.sectionTitles.security'),
      colors: 'common.gradient.redGradient',
      rows: [
        {
          title: t('settings.backupWallet.title'),
          icon: 'menu-backup',
          // The backup screen opens from the callback of askPin and receives the entered PIN as a
          // parameter.
          onPress: () => askPin((pin) => open('backupWallet', { pin })),
          testID: 'settings-backup-wallet-button',
        },
        {
          title: t('settings.resetWallet'),
          icon: 'menu-reset',
          onPress: reset.start,
          testID: 'settings-reset-wallet-button',
        },
        {
          title: t('settings.alwaysAskPin'),
          icon: 'menu-pin',
          right: (
            <Toggle
              name={t('settings.alwaysAskPin')}
              value={alwaysAskPin}
              onAsyncPress={(decide) =>
                askPin(() =>
                  decide(true, (isOn) => {
                    // Both lines are needed: the store keeps the value that the next visit reads,
                    // and the state redraws the switch now.
                    statusStore.alwaysAskPin = isOn;
                    setAlwaysAskPin(isOn);
                  }),
                )
              }
            />
          ),
          testID: 'settings-ask-pin-button',
        },
        {
          title: t('settings.askBiometry'),
          icon: SENSOR_ICONS[sensor],
          hide: sensor === 'none',
          right: (
            <Toggle
              name={t('settings.askBiometry')}
              value={useBiometry}
              onAsyncPress={() => askPin((pin) => saveBiometry(pin, !useBiometry, setUseBiometry))}
            />
          ),
          testID: 'settings-activate-biometry-button',
        },
      ],
    },
    {
      title: t('settings.sectionTitles.support'),
      colors: 'common.gradient.violetGradient',
      rows: [
        {
          title: t('settings.helpCenter'),
          icon: 'menu-helpcenter',
          onPress: () => openPage(SOCIAL_URI.helpCenter),
          testID: 'settings-help-center-button',
        },
        {
          title: t('settings.debug'),
          icon: 'bug',
          right: <Toggle name={t('settings.debug')} value={isDebugEnabled} onAsyncPress={changeDebugMode} />,
          testID: 'settings-activate-debug-button',
        },
        {
          title: t('settings.about'),
          icon: 'menu-about',
          onPress: () => push(componentId, 'about'),
          testID: 'settings-about-button',
        },
      ],
    },
    {
      title: t('settings.sectionTitles.social'),
      colors: 'common.gradient.darkBlueGradient',
      rows: [
        {
          title: t('settings.social.telegram'),
          icon: 'telegram',
          // This link opens the Telegram app. The other links open in the wallet's browser.
          onPress: () => report(openLink(SOCIAL_URI.telegram)),
          testID: 'settings-social-telegram-button',
        },
        ...PAGES.map(([name, icon]) => ({
          title: t(`settings.social.${name}`),
          icon,
          onPress: () => openPage(SOCIAL_URI[name]),
          testID: `settings-social-${name}-button`,
        })),
      ],
    },
  ];

  // Each section becomes one array with its title and its rows. The test IDs serve as React keys
  // in it, so two rows of a section must not share one.
  return (
    <Container>
      <NavigationHeader title={t('settings.title')} />
      <ScrollView contentContainerStyle={styles.list}>
        {sections.map(({ title, colors, rows }, index) => [
          <SettingsSectionTitle key={title} title={title} isFirst={index === 0} />,
          ...rows.map((row) => <SettingsRow key={row.testID} colors={colors} {...row} />),
        ])}
      </ScrollView>
      {reset.progress}
    </Container>
  );
}

/**
 * Pairs of a page name and an icon. The name selects the link, the translation and the test ID, so
 * it must exist as a key in SOCIAL_URI and in the texts. The icon can differ: "newsletter" gives
 * "settings-social-newsletter-button" but uses the icon "substack".
 */
const PAGES = [
  ['twitter', 'twitter'],
  ['facebook', 'facebook'],
  ['instagram', 'instagram'],
  ['newsletter', 'substack'],
  ['youtube', 'youtube'],
] as const;

const styles = StyleSheet.create({ list: { paddingHorizontal: 16, paddingBottom: 24 } });
