/** Restores a wallet from its mnemonic of twelve words and encrypts the keys with the new PIN. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { FormInput, Text } from '@ui/kit';
import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { restartApp } from '@/platform/restart';
import { savePublishedTokensWithBalance } from '@/store/slices/restore';
import { useAppDispatch } from '@/store/store';
import { countWords } from '@/utils/texts';
import { walletSdk } from '@/wallet/sdk';
import { getSecretsController, MISSING_ACCOUNTS, WALLET_EXISTS } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { Curtain } from '../security/Curtain';
import { Step } from './Step';

interface Props extends ScreenProps {
  pin: string;
  /** Called when the wallet is restored and active. */
  onSuccess: () => void;
}

const WORDS = 12;
const CHECK_DELAY = 400;

export default function SeedRestoreScreen({ pin, goBack, onSuccess }: Props) {
  const dispatch = useAppDispatch();
  const [seed, setSeed] = useState('');
  const [isValidSeed, setValidSeed] = useState(false);
  const [isLoading, setLoading] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => setValidSeed(countWords(seed) === WORDS), CHECK_DELAY);
    return () => clearTimeout(timer);
  }, [seed]);

  const warn = (message: string) => showAlert({ title: t('restoreWallet.warningTitle'), message });

  async function restore() {
    setLoading(true);
    const controller = await getSecretsController();
    try {
      const areAllMade = await controller.restoreDefaultAccounts(pin, seed).then(
        () => true,
        (error: Error) => {
          if (error.message !== MISSING_ACCOUNTS) throw error;
          return false;
        },
      );
      await controller.activate();
      if (!areAllMade) warn(t('restoreWallet.error.subAccounts'));
    } catch (error) {
      logError('zel_restore_error', error);
      // This phone already has a wallet. Its keys seemed to be lost but can be read again, so the wallet must not be
      // replaced. After a restart of the app, the user can unlock it.
      if ((error as Error).message === WALLET_EXISTS) return restartApp();
      setLoading(false);
      // If the mnemonic is valid, the cause lies elsewhere, such as a full device. Calling it invalid would make the
      // user doubt their only backup.
      if (await walletSdk.validateMnemonic(seed)) return warn(t('error.noRoom'));
      const word = walletSdk.findUnknownWord(seed);
      warn([t('restoreWallet.error.invalidSeed'), word && t('restoreWallet.unknownWord', { word })].join(' ').trim());
      return;
    }
    onSuccess();
    void dispatch(savePublishedTokensWithBalance());
    statusStore.initExplainFee();
  }

  function confirm() {
    Keyboard.dismiss();
    showAlert({
      title: t('restoreWallet.warningTitle'),
      message: t('restoreWallet.warningDescription'),
      buttons: [
        { text: t('restoreWallet.warningCancelButton'), style: 'cancel' },
        { text: t('restoreWallet.warningOkbutton'), onPress: restore },
      ],
    });
  }

  const leave = () => {
    if (!isLoading) void goBack();
  };
  useBackKey(leave);

  return (
    <>
      <Step
        header={<NavigationHeader title={t('restoreWallet.title')} onBack={leave} testID="navigation-header-title" />}
        actions={
          <GradientButton
            text={t(isLoading ? 'restoreWallet.loading' : 'restoreWallet.restoreButton')}
            disabled={!isValidSeed || isLoading}
            loading={isLoading}
            onPress={confirm}
            testID="execute-restore-btn"
          />
        }
      >
        <FormInput
          autoFocus
          multiline
          numberOfLines={4}
          height={90}
          placeholder={t('restoreWallet.placeholder')}
          value={seed}
          onChangeText={setSeed}
          editable={!isLoading}
          // Keeps the mnemonic away from spelling services and from the keyboard's suggestions, which could leak it.
          autoCorrect={false}
          spellCheck={false}
          autoComplete="off"
          autoCapitalize="none"
          keyboardAppearance="dark"
          underlineColorAndroid="transparent"
          blurOnSubmit
          returnKeyType="done"
          onSubmitEditing={confirm}
          testID="minemonic-input"
          aria-label={t('restoreWallet.placeholder')}
        />
        <Text font="light" size="smaller" color="common.quietText" lineHeight={20} testID="explanation-text">
          {t('restoreWallet.description')}
        </Text>
      </Step>
      <Curtain />
    </>
  );
}
