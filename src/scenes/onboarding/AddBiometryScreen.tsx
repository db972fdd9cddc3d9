/** Last step of the set-up: offers to unlock the wallet with a fingerprint or face instead of the PIN. */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Img, Text } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { theme as modes } from '@ui/tokens';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { saveBiometry } from '../security/saveBiometry';
import { SkipArrowButton } from './SkipArrowButton';
import { Step } from './Step';
import { useOnce } from './useOnce';

interface Props {
  /**
   * The PIN chosen at the start of the set-up. FirstTimeScreen hands it from step to step, and
   * here it is only passed on to saveBiometry.
   */
  pin: string;
  onSuccess: () => void;
}

/**
 * FirstTimeScreen opens this step only if the phone has a usable sensor. Otherwise it ends the
 * set-up without it.
 */
export default function AddBiometryScreen({ pin, onSuccess }: Props) {
  const theme = useTheme();
  // Both skip buttons and saveBiometry get this same function, so useOnce covers all the ways out
  // of this step together, not each one separately.
  const finish = useOnce(onSuccess);
  const [isAsking, setAsking] = useState(false);
  // Disables the back key: the wallet exists by now, so the previous steps can't be repeated.
  useBackKey(() => {});

  function turnOn() {
    // Marks only the main button as loading. The two skip buttons don't depend on this flag, so
    // the user can still leave the step in the meantime.
    setAsking(true);
    // The promise isn't awaited, because the step ends through the callback and not through a
    // result. Skipping calls the same callback directly and so never reaches saveBiometry.
    void saveBiometry(pin, true, finish);
  }

  return (
    <Step
      header={
        <NavigationHeader
          title={t('enableBiometry.pageTitle')}
          rightComponent={<SkipArrowButton onPress={finish} testSkipBtn="add-biometry-skip-button" />}
        />
      }
      actions={
        <>
          <GradientButton
            text={t('enableBiometry.enableButton')}
            loading={isAsking}
            onPress={turnOn}
            testID="create-wallet-btn"
          />
          <SecondaryButton full onPress={finish} testID="restore-wallet-btn">
            {t('enableBiometry.skipButton')}
          </SecondaryButton>
        </>
      }
    >
      <View style={styles.content}>
        <Img source={modes.biometry({ theme })} contentFit="contain" width={178} height={178} />
        <Text role="heading" size="medium" align="center">
          {t('enableBiometry.title')}
        </Text>
        <Text font="regular" size="smaller" align="center" color="common.quietText">
          {t('enableBiometry.subtitle')}
        </Text>
      </View>
    </Step>
  );
}

/**
 * The content can fill the height and centre itself because Step lets its scroll content grow to
 * the size of the scroll area.
 */
const styles = StyleSheet.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
});
