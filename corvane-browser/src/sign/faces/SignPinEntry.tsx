/** The side of the sign card on which the user confirms a request with the PIN, a fingerprint or face recognition. */
import { CVIcon, Gradient, Touchable, View } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { PinDots, type PinDotsHandle } from '@ui/numpad/PinDots';
import { createPinEntry } from '@ui/numpad/pinEntry';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { Announcement, announce } from '@/platform/announce';
import { type BiometricSensor, biometricSensor } from '@/platform/biometrics';
import { useConstant } from '@/platform/useConstant';
import { showUnreadableAlert } from '@/store/showUnreadableAlert';
import { useTerms } from '../../base/contexts';
import { OrientationSwitch } from './OrientationSwitch';
import { Title } from './parts';

interface Props {
  isPortrait: boolean;
  /** False while this side of the card is turned away. Then it accepts no digits. */
  isInFront: boolean;
  /** Checks the PIN. Resolves with true if it is correct. */
  onComplete: (pin: string) => Promise<boolean>;
  requestBiometrics?: () => Promise<string>;
}

const PROMPT_DELAY = 500;
const GLYPHS: Partial<Record<BiometricSensor, 'face-id' | 'fingerprint'>> = {
  FaceID: 'face-id',
  TouchID: 'fingerprint',
};
const DOTS = { digit: 'browser.sign.pin.digit', digitFilled: 'browser.sign.pin.digitFilled' } as const;

interface Parts {
  title: ReactNode;
  typed: ReactNode;
  pad: ReactNode;
  biometry: ReactNode;
}

export function SignPinEntry({ isPortrait, isInFront, onComplete, requestBiometrics }: Props) {
  const { get } = useTerms();
  const dots = useRef<PinDotsHandle>(null);
  function refuse() {
    dots.current?.shake();
    announce(t('pin.wrong'));
  }
  const entry = useConstant(() =>
    createPinEntry({ testInput: onComplete, onRefused: refuse, onFailed: showUnreadableAlert }),
  );
  const { digits, isTesting } = useSyncExternalStore(entry.subscribe, entry.get);
  const [glyph, setGlyph] = useState<'face-id' | 'fingerprint'>();

  /**
   * How often this side of the card has been turned away. The result of a biometric prompt is ignored if the card was
   * turned away after the prompt had opened.
   */
  const turns = useRef(0);

  async function askForBiometry() {
    const turn = turns.current;
    // If this fails, the user can still type the PIN.
    const pin = await requestBiometrics?.().catch(() => null);
    if (pin && turn === turns.current) await entry.submitBiometricPin(pin);
  }
  const askAtOnce = useEffectEvent(askForBiometry);
  useEffect(() => {
    biometricSensor().then(
      (sensor) => setGlyph(GLYPHS[sensor]),
      () => {},
    );
  }, []);
  useEffect(() => entry.close, []);
  useEffect(() => {
    if (!isInFront && turns.current > 0) return entry.clear();
    // Lets the user enter a PIN. After a correct PIN, `entry` accepts no more digits, so it must be opened again when
    // the user comes back to this side of the card.
    entry.open();
    const timer = setTimeout(() => void askAtOnce(), PROMPT_DELAY);
    return () => {
      clearTimeout(timer);
      if (isInFront) turns.current += 1;
    };
  }, [isInFront]);

  const parts: Parts = {
    title: <Title>{get('sign.pin.title')}</Title>,
    typed: (
      <View>
        {isInFront && <Announcement>{get('sign.pin.title')}</Announcement>}
        <PinDots ref={dots} pin={digits} name={get('sign.pin.title')} colors={DOTS} minHeight={56} />
        {isTesting && <ActivityIndicator color="#fff" style={styles.spinner} />}
      </View>
    ),
    pad: (
      <NumPad
        onChange={entry.press}
        onDelete={entry.delete}
        onClear={entry.clear}
        disabled={!isInFront}
        heightContainer={240}
        pointerEvents={digits.length > 0 ? 'auto' : 'none'}
      />
    ),
    biometry: requestBiometrics && glyph && (
      <Touchable aria-label={get('sign.pin.title')} onPress={askForBiometry} testID="sign-biometry">
        <Gradient style={styles.biometry}>
          <CVIcon name={glyph} size={24} color="#fff" />
        </Gradient>
      </Touchable>
    ),
  };
  return (
    <OrientationSwitch
      initOrientation={isPortrait}
      itemProps={parts}
      renderPortrait={renderPortrait}
      renderLandcape={renderLandscape}
    />
  );
}

const renderPortrait = ({ title, typed, pad, biometry }: Parts) => (
  <View>
    <View align="center">{title}</View>
    <View justify="center" style={styles.typed}>
      {typed}
    </View>
    {pad}
    {biometry && (
      <View align="center" justify="center" style={styles.below}>
        {biometry}
      </View>
    )}
  </View>
);

const renderLandscape = ({ title, typed, pad, biometry }: Parts) => (
  <View vertical>
    <View flex={1} align="center">
      <View justify="center" style={styles.heading}>
        {title}
      </View>
      {typed}
      {biometry}
    </View>
    <View justify="center" style={styles.beside}>
      {pad}
    </View>
  </View>
);

const styles = StyleSheet.create({
  typed: { height: 96 },
  spinner: { position: 'absolute', bottom: 0, alignSelf: 'center' },
  biometry: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  below: { height: 56 },
  heading: { height: 40 },
  beside: { width: 300 },
});
