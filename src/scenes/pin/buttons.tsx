/*
 * The two touchable buttons of the PIN screen: one leads back, the other asks for the fingerprint
 * or face again. Both leave the action to the caller and fix only position and look, with the
 * colours of the second taken from the current theme.
 */
import { CVIcon, Gradient, Img, Touchable } from '@ui/kit';
import type { TouchableProps } from '@ui/kit/pressables';
import { useTheme } from '@ui/theme';
import { theme as modes } from '@ui/tokens';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import type { BiometricSensor } from '@/platform/biometrics';

/**
 * The style comes after the spread props, so a caller can't move the button.
 */
export const GoBackButton = (props: TouchableProps) => (
  <Touchable {...props} style={styles.back}>
    <CVIcon name="arrow-left" size={21} />
  </Touchable>
);

/** Button that starts another attempt to unlock with the fingerprint or face. */
export function BiometryButton({ type, onPress }: { type: BiometricSensor; onPress: () => void }) {
  const theme = useTheme();
  // Every type except "FaceID" gets the fingerprint picture, even "none", so the caller has to
  // hide the button in that case.
  const picture = type === 'FaceID' ? modes.faceId : modes.fingerprint;
  return (
    <Touchable aria-label={t('pin.biometrics')} onPress={onPress} style={styles.biometry}>
      <Gradient
        colors={modes.buttonGradient({ theme })}
        start={{ x: 0, y: 1 }}
        end={{ x: 1, y: 0 }}
        style={styles.gradient}
      >
        <Img source={picture({ theme })} width={30} height={30} />
      </Gradient>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  /** Same position as the back button in the headers of other screens. */
  back: { position: 'absolute', top: 7.5, right: 16, zIndex: 1, paddingHorizontal: 12, paddingVertical: 12 },
  biometry: { flex: 0.4, alignItems: 'center', justifyContent: 'center' },
  gradient: { width: 35, height: 35, borderRadius: 17.5, alignItems: 'center', justifyContent: 'center' },
});
