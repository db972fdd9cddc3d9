/** Creates the key store of a new wallet and shows its mnemonic of twelve words, which the user has to write down. */
import { GradientButton } from '@ui/buttons';
import { InfoBalloon } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, CVIcon, InputError, Row, Text, Touchable } from '@ui/kit';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { getSecretsController } from '@/wallet/secretsController';
import { Curtain } from '../security/Curtain';
import { copySecret } from '../security/copySecret';
import { Step } from './Step';
import { GetNewSeedButton, SeedWord } from './seedWidgets';

interface Props extends ScreenProps {
  pin: string;
  /** Called when the user has confirmed the mnemonic and the wallet is active. */
  onSuccess: () => void;
}

export default function CreateSeedScreen({ componentId, pin, goBack, onSuccess }: Props) {
  // Together with `isLoading`, this gives three states. Empty while loading shows the spinner,
  // empty after loading shows the error, and a filled string shows the words. The buttons to go on
  // and to copy are disabled as long as it is empty.
  const [seed, setSeed] = useState('');
  // Starts as true, because the effect that loads the mnemonic runs only after the first render.
  // With false, that render would show the error message.
  const [isLoading, setLoading] = useState(true);

  // Runs once when the screen opens and again for each press of the button for a new mnemonic.
  // That button is disabled during loading, so two runs can't overlap and leave the words of the
  // slower one on the screen.
  async function loadSeed() {
    // Takes the old words away before new ones are requested. This also disables the button to go
    // on, so the user can't verify a mnemonic that is about to be replaced.
    setSeed('');
    setLoading(true);
    try {
      const controller = await getSecretsController();
      // The PIN goes into the same call that makes the mnemonic, so it must be known before this
      // screen opens. Only the mnemonic is taken from the result and kept in the state.
      setSeed((await controller.generate(pin)).mnemonic);
    } catch (error) {
      showAlert({ title: t('createWalletStep1.seedError'), message: t('error.noRoom') });
      logError('cv_create_seed_get_mnemonic_error', error);
    }
    // Reached after success and after failure, since the catch block doesn't throw again. After a
    // failure the mnemonic is still empty, so the error appears and the user can ask for a new
    // one.
    setLoading(false);
  }
  // As an effect event, the function needs no place in the dependency list. The effect can
  // therefore keep an empty list and doesn't make another mnemonic when the screen renders again.
  const loadFirstSeed = useEffectEvent(() => void loadSeed());
  useEffect(() => loadFirstSeed(), []);

  // Shared by the arrow in the header and the back key, so that neither can close the screen while
  // the key store is being created.
  const leave = () => {
    if (!isLoading) void goBack();
  };
  useBackKey(leave);

  return (
    <>
      <Step
        header={
          <NavigationHeader
            title={t('createWalletStep1.title')}
            uppercaseTitle
            onBack={leave}
            testID="navigation-header-title"
          />
        }
        actions={
          <>
            <GradientButton
              text={t('createWalletStep1.writtenButton')}
              disabled={seed === ''}
              onPress={() => push(componentId, 'VerifySeed', { seed, pin, onSuccess })}
              testID="confirm-btn"
            />
            <GetNewSeedButton disabled={isLoading} onPress={loadSeed} testID="new-seed-btn" />
          </>
        }
      >
        <Row align="center" testID="seed-alert-text">
          <Text flex={1} font="regular" size="smaller" lineHeight={20}>
            {t('createWalletStep1.description')}
          </Text>
          <Touchable
            disabled={seed === ''}
            onPress={() => copySecret(seed, t('createWalletStep1.clipboardCopied'))}
            aria-label={t('settings.addressBook.shared.copy')}
            testID="seed-copy-button"
            style={styles.copy}
          >
            <CVIcon name="copy" size={16} color="common.quietText" />
          </Touchable>
        </Row>
        <View role="list" style={styles.words}>
          {seed !== '' &&
            seed.split(' ').map((word, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a word may come twice, and its place is what counts.
              <View key={index} style={styles.word}>
                <SeedWord word={word} number={index + 1} disabled testID={`seed-word-${index + 1}`} />
              </View>
            ))}
          {isLoading && <ActivityIndicatorStyled size="large" />}
          {!isLoading && seed === '' && <InputError role="alert">{t('createWalletStep1.seedError')}</InputError>}
        </View>
        <InfoBalloon text={t('createWalletStep1.seedExplanation')} testID="seed-explanation" />
      </Step>
      <Curtain />
    </>
  );
}

/**
 * Three words fit in a row, because 3 × 31% is 93%. In a width of 360, about 25 remain for the two
 * gaps of 8, so twelve words fill four rows.
 */
const styles = StyleSheet.create({
  copy: { width: 50, height: 50, alignItems: 'center', justifyContent: 'center' },
  words: {
    flexGrow: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 200,
  },
  word: { width: '31%' },
});
