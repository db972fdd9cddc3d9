/** Where a phone without a wallet begins, and the order of the steps from here to the open wallet. */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { Container, VersionText } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { appManifest } from '@/config/manifest';
import { t } from '@/i18n/translator';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { exitApp } from '@/platform/restart';
import type { PinModalOptions } from '@/store/openers';
import { availableSensor } from '../pin/unlockSensor';
import type { StackProps } from '../scenes';
import { WelcomeSwiper } from './WelcomeSwiper';

interface Props extends StackProps {
  pinModal: (options: PinModalOptions) => void;
  /** A wallet was lost here, and only its words bring it back. */
  mustRestore?: boolean;
  /** The wallet is ready. */
  onSuccess: () => void;
}

const VERSION = `v${appManifest.version}`;

export function FirstTimeScreen({ scenes, navigate, mustRestore = false, pinModal, onSuccess }: Props) {
  useBackKey(exitApp);

  async function offerBiometry(pin: string) {
    if ((await availableSensor()) === 'none') onSuccess();
    else navigate(scenes.addBiometry, { pin, onSuccess });
  }
  const askForReferral = (pin: string) => navigate(scenes.addReferralCode, { onSuccess: () => offerBiometry(pin) });

  /** The new PIN, then the way to the wallet's words, then what is left to ask. */
  const begin = (screen: string, next: (pin: string) => void) => () =>
    pinModal({
      testInput: async () => true,
      shouldDoubleCheck: true,
      shouldGoBack: true,
      onSuccess: (pin) => navigate(screen, { pin, onSuccess: () => next(pin) }),
    });

  const restore = begin(scenes.seedRestoreID, offerBiometry);
  useEffect(() => {
    if (mustRestore) restore();
  }, [mustRestore]);

  return (
    <Container>
      <WelcomeSwiper />
      <View style={styles.actions}>
        {mustRestore ? (
          <GradientButton text={t('welcome.restoreWalletButton')} onPress={restore} testID="restore-wallet-btn" />
        ) : (
          <>
            <GradientButton
              text={t('welcome.createWalletButton')}
              onPress={begin(scenes.createSeedID, askForReferral)}
              testID="create-wallet-btn"
            />
            <SecondaryButton full onPress={restore} testID="restore-wallet-btn">
              {t('welcome.restoreWalletButton')}
            </SecondaryButton>
          </>
        )}
      </View>
      <VersionText>{VERSION}</VersionText>
    </Container>
  );
}

const styles = StyleSheet.create({ actions: { paddingHorizontal: Spacing.medium, gap: Spacing.medium } });
