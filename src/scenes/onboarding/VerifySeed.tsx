/**
 * The user taps the words of the new mnemonic in the right order. Accounts are created only after that, so that nobody
 * starts to use a wallet without having written down its backup.
 */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { SafeAreaView, Text, Touchable } from '@ui/kit';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { getSecretsController } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { Curtain } from '../security/Curtain';
import { shuffleItems } from './lists';
import { Step } from './Step';
import { SeedWord, SeedWordsCard } from './seedWidgets';

interface Props extends ScreenProps {
  seed: string;
  pin: string;
  /** Called when the wallet is active. */
  onSuccess: () => void;
}

/**
 * The button is enabled when this many words are chosen, whatever the length of `seed`. A mnemonic
 * of 24 words could never be confirmed: the button would be enabled at the 12th word, and the
 * comparison would fail.
 */
const WORDS = 12;

/** Creates the accounts of the new wallet. Throws if the key store doesn't hold the words that the user has confirmed. */
async function activateWallet(pin: string, seed: string) {
  const controller = await getSecretsController();
  // Runs before anything is created. If it throws, `verify` catches the error, so no account is
  // created from words that differ from the confirmed ones, and `onSuccess` isn't called.
  if (!(await controller.holdsMnemonic(pin, seed))) throw new Error('The key store holds other words');
  await controller.createDefaultAccounts(pin);
  statusStore.initExplainFee();
  // Comes last: if creating the accounts fails, the wallet isn't activated.
  await controller.activate();
}

export default function VerifySeed({ seed, pin, goBack, onSuccess }: Props) {
  // The words are shuffled first and numbered afterwards, so an id says nothing about the right
  // position. It tells equal words apart, as a mnemonic can contain a word twice. The objects have
  // to stay the same between renders, because `chosen` is compared with them by identity.
  const words = useConstant(() => shuffleItems(seed.split(' ')).map((value, id) => ({ id, value })));
  const [chosen, setChosen] = useState<typeof words>([]);
  const [isLoading, setLoading] = useState(false);

  async function verify() {
    // Compares the text and not the ids, so two equal words may be tapped in either order: if
    // `legal` occurs twice, both of its buttons fit both places.
    if (chosen.map(({ value }) => value).join(' ') !== seed) {
      showAlert({
        title: t('createWalletStep2.warningTitle'),
        message: t('createWalletStep2.warningDescription'),
      });
      return;
    }
    // Until this is reset, the button and the chosen words are disabled and `leave` does nothing,
    // so a second tap can't create the accounts again.
    setLoading(true);
    try {
      await activateWallet(pin, seed);
      onSuccess();
    } catch (error) {
      showAlert({ title: t('createWalletStep1.seedError'), message: t('error.noRoom') });
      logError('cv_create_seed_confirm_error', error);
    }
    setLoading(false);
  }

  // Serves the arrow in the header and the back key. Leaving is refused while the accounts are
  // being created, since `activateWallet` would go on without the screen.
  const leave = () => {
    if (!isLoading) void goBack();
  };
  useBackKey(leave);

  return (
    <SafeAreaView>
      <Step
        header={
          <NavigationHeader
            title={t('createWalletStep2.title')}
            uppercaseTitle
            onBack={leave}
            testID="verify-header-title"
          />
        }
        actions={
          <GradientButton
            text={t('createWalletStep2.verifyButton')}
            disabled={chosen.length !== WORDS || isLoading}
            loading={isLoading}
            onPress={verify}
            testID="confirm-seed-btn"
          />
        }
      >
        <Text font="regular" size="smaller" lineHeight={20}>
          {t('createWalletStep2.description')}
        </Text>
        <SeedWordsCard style={styles.chosen}>
          {chosen.map((word) => (
            <Touchable
              key={word.id}
              // Marks the word as selected for screen readers: browsers use the first property, phones the second.
              aria-pressed
              accessibilityState={{ selected: true }}
              disabled={isLoading}
              onPress={() => setChosen((before) => before.filter((other) => other !== word))}
              style={styles.chosenWord}
            >
              <Text>{word.value}</Text>
            </Touchable>
          ))}
        </SeedWordsCard>
        <View style={styles.available}>
          {words
            .filter((word) => !chosen.includes(word))
            .map((word) => (
              <SeedWord
                key={word.id}
                word={word.value}
                testID={`seed-word-${word.value}`}
                onPress={() => setChosen((before) => [...before.filter((other) => other !== word), word])}
              />
            ))}
        </View>
      </Step>
      <Curtain />
    </SafeAreaView>
  );
}

/**
 * Four rows of 38 are 152. With the padding of 8 above and below, that makes 168, just within the
 * maximum height of 170 that `SeedWordsCard` sets.
 */
const styles = StyleSheet.create({
  chosen: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'flex-start',
    borderRadius: 12,
    padding: 8,
    marginVertical: 24,
    boxShadow: '0px 1px 4px rgba(0, 0, 0, 0.3)',
  },
  /** Four rows of words with this height fill the card. */
  chosenWord: { minWidth: 44, height: 38, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
  available: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 8 },
});
