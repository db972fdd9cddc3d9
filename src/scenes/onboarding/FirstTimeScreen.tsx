/** First screen on a phone without a wallet. Opens the steps that create or restore a wallet, one after the other. */
import { GradientButton, SecondaryButton } from '@ui/buttons';
import { Container, VersionText } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';
import { appManifest } from '@/config/manifest';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { pinModal } from '@/navigation/pin';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { exitApp } from '@/platform/restart';
import { availableSensor } from '../pin/unlockSensor';
import { WelcomeSwiper } from './WelcomeSwiper';

interface Props extends ScreenProps {
  /** True if this phone had a wallet whose keys are lost. Then only a restore from the mnemonic is offered. */
  mustRestore?: boolean;
  /** Called when the wallet is active. The last steps of the set-up follow. */
  onActive: () => void;
  /** Called when the set-up is complete. */
  onSuccess: () => void;
}

const VERSION = `v${appManifest.version}`;

export default function FirstTimeScreen({ componentId, mustRestore = false, onActive, onSuccess }: Props) {
  useBackKey(exitApp);

  async function offerBiometry(pin: string) {
    if ((await availableSensor()) === 'none') onSuccess();
    else void push(componentId, 'addBiometry', { pin, onSuccess });
  }
  const askForReferral = (pin: string) => push(componentId, 'addReferralCode', { onSuccess: () => offerBiometry(pin) });
  const warn = (pin: string) => push(componentId, 'SecurityModal', { onConfirm: () => askForReferral(pin) });

  /**
   * Returns a function that asks for a new PIN and then opens the given screen for the mnemonic. Once that screen has
   * activated the wallet, `next` is called.
   */
  const begin = (screen: 'createseed' | 'seedrestore', next: (pin: string) => void) => () =>
    pinModal({
      testInput: async () => true,
      shouldDoubleCheck: true,
      shouldGoBack: true,
      onSuccess: (pin) =>
        push(componentId, screen, {
          pin,
          onSuccess: () => {
            onActive();
            next(pin);
          },
        }),
    });

  const restore = begin('seedrestore', offerBiometry);
  const beginRestore = useEffectEvent(() => void restore());
  useEffect(() => {
    if (mustRestore) beginRestore();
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
              onPress={begin('createseed', warn)}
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
