/** Screen on which the user types the PIN: to unlock the wallet, to authorise an operation, or to set a new PIN. */
import { ActivityIndicatorStyled, Container, Text } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { PinDots, type PinDotsHandle } from '@ui/numpad/PinDots';
import { createPinEntry } from '@ui/numpad/pinEntry';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { type PinModalOptions, testPin } from '@/navigation/pin';
import { Announcement } from '@/platform/announce';
import type { BiometricSensor } from '@/platform/biometrics';
import { deviceOS } from '@/platform/device';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { useIsPortrait } from '@/platform/useIsPortrait';
import { statusStore } from '@/wallet/status/statusStore';
import { BiometryButton, GoBackButton } from './buttons';
import { KeysUnreadable } from './KeysUnreadable';
import { unlockSensor } from './unlockSensor';

interface Props extends ScreenProps, Omit<PinModalOptions, 'goBack'> {
  onKeysLost: () => void;
  /**
   * Whether the screen is first drawn in portrait. By default, the size of the app's window decides. Needed when the
   * screen is drawn without a window, for the built web page.
   */
  isPortrait?: boolean;
}

const BIOMETRY_DELAY = 300;

/** After this many wrong PINs, the screen explains what to do if the PIN is forgotten. */
const FORGOTTEN_AFTER = 3;
const FORGOTTEN = deviceOS === 'web' ? 'pin.forgottenInBrowser' : 'pin.forgotten';

/**
 * Starts the slow test of the PIN early. The key store caches the derived key, so the actual test is fast. Errors are
 * ignored here because the actual test reports them.
 */
const prepareTest = (pin: string) => void testPin(pin).catch(() => {});

export default function PinScreen(props: Props) {
  const { shouldDoubleCheck = false, shouldGoBack = false, goBack, currentScreen = '', screensRotation = [] } = props;
  const dots = useRef<PinDotsHandle>(null);
  const [refusals, setRefusals] = useState(0);
  const shake = () => dots.current?.shake();
  function refuse() {
    shake();
    setRefusals((count) => count + 1);
  }
  const [failure, setFailure] = useState<unknown>(null);
  const entry = useConstant(() => createPinEntry({ ...props, prepareTest, onRefused: refuse, onFailed: setFailure }));
  const { digits, isDoubleChecking, isTesting } = useSyncExternalStore(entry.subscribe, entry.get, entry.get);
  const [biometryType, setBiometryType] = useState<BiometricSensor>('none');
  const isUpright = useIsPortrait(props.isPortrait);

  useEffect(() => {
    Keyboard.dismiss();
    entry.open();
    return entry.close;
  }, []);
  // A text field that was tapped just before this screen opened may still open the keyboard. The keyboard is then
  // closed at once, because it would cover the digits.
  useEffect(() => {
    const subscription = Keyboard.addListener('keyboardDidShow', Keyboard.dismiss);
    return () => subscription.remove();
  }, []);
  const leave = () => {
    entry.close();
    void goBack();
  };
  useBackKey(() => {
    if (shouldGoBack) leave();
  });

  async function askForBiometry() {
    try {
      const pin = await statusStore.getEncryptedPin();
      if (!pin) return turnBiometryOff();
      await entry.submitBiometricPin(pin);
    } catch (error) {
      shake();
      logError('cv_handlebiometric_error', error);
    }
  }
  /**
   * Called if the fingerprints or faces that the phone accepts have changed. Somebody else may have added theirs, so
   * biometric unlock is turned off until the user turns it on again.
   */
  function turnBiometryOff() {
    statusStore.biometry = false;
    setBiometryType('none');
    showAlert({ title: t('settings.biometry.auth.title'), message: t('pin.biometryChanged') });
  }
  const askAtOnce = useEffectEvent(askForBiometry);
  useEffect(() => {
    if (shouldDoubleCheck) return;
    let isOpen = true;
    const timer = setTimeout(async () => {
      const sensor = await unlockSensor();
      // The screen may have closed in the meantime. The phone must not ask for a fingerprint then.
      if (!isOpen) return;
      setBiometryType(sensor);
      if (sensor !== 'none') await askAtOnce();
    }, BIOMETRY_DELAY);
    return () => {
      isOpen = false;
      clearTimeout(timer);
    };
  }, [shouldDoubleCheck]);

  const isForgotten = !shouldDoubleCheck && refusals >= FORGOTTEN_AFTER;
  const title = isDoubleChecking ? 'pin.reenter' : shouldDoubleCheck ? 'pin.new' : 'pin.enter';
  const heading = (
    <View style={styles.heading}>
      <Text size="tiny" color="common.quietText" letterSpacing={1}>
        {t('pin.title').toUpperCase()}
      </Text>
      <Text role="heading" size="medium" align="center" marginTop="small">
        {t(title)}
      </Text>
      <Announcement>{t(title)}</Announcement>
    </View>
  );
  const typed = (
    <View>
      <PinDots ref={dots} pin={digits} name={t('pin.title')} />
      {/* The message disappears when the user types the next digit. */}
      {refusals > 0 && digits.length === 0 && (
        <Text
          role="alert"
          size="xsmall"
          align="center"
          color={isForgotten ? 'common.quietText' : 'common.errorText'}
          adjustsFontSizeToFit={isForgotten}
          style={isForgotten ? styles.forgottenHint : styles.refusal}
        >
          {t(isForgotten ? FORGOTTEN : 'pin.wrong')}
        </Text>
      )}
      {isTesting && <ActivityIndicatorStyled style={styles.spinner} />}
    </View>
  );
  const pad = (
    <NumPad
      onChange={entry.press}
      onDelete={entry.delete}
      onClear={entry.clear}
      pointerEvents={digits.length > 0 ? 'auto' : 'none'}
    />
  );
  const biometry = biometryType !== 'none' && <BiometryButton type={biometryType} onPress={askForBiometry} />;

  if (failure) return <KeysUnreadable error={failure} onRetry={() => setFailure(null)} onKeysLost={props.onKeysLost} />;
  return (
    <Container>
      {(isDoubleChecking || shouldGoBack) && (
        <GoBackButton
          aria-label={t('review.reason.back')}
          testID="pin-pad-back-button"
          onPress={isDoubleChecking ? entry.startOver : leave}
        />
      )}
      {isUpright || !screensRotation.includes(currentScreen) ? (
        <>
          <View style={styles.top}>{heading}</View>
          {typed}
          {pad}
          <View style={styles.biometry}>{biometry}</View>
        </>
      ) : (
        <View style={styles.sideways}>
          <View style={styles.left}>
            {heading}
            {typed}
            <View style={[styles.biometry, styles.biometryOnTop]}>{biometry}</View>
          </View>
          <View style={styles.right}>{pad}</View>
        </View>
      )}
    </Container>
  );
}

const styles = StyleSheet.create({
  top: { flex: 1, justifyContent: 'flex-end' },
  heading: { alignItems: 'center', paddingHorizontal: Spacing.huge },
  refusal: { position: 'absolute', bottom: Spacing.small, left: Spacing.medium, right: Spacing.medium },
  /** Fills the space between the dots and the keypad. On phones, large letters shrink to fit into it. */
  forgottenHint: { position: 'absolute', top: 98, bottom: -8, left: Spacing.medium, right: Spacing.medium },
  spinner: { position: 'absolute', bottom: Spacing.small, alignSelf: 'center' },
  biometry: { height: 100, justifyContent: 'center' },
  sideways: { flex: 1, flexDirection: 'row' },
  left: { flex: 1, justifyContent: 'center' },
  biometryOnTop: { justifyContent: 'flex-start', paddingTop: Spacing.large },
  right: { flex: 1, justifyContent: 'flex-end' },
});
