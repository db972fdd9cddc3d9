/** Shows an account's private key or the wallet's twelve recovery words, so that the user can write them down. */
import { SecondaryButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, CVIcon, Text, Touchable } from '@ui/kit';
import { ChipSelector } from '@ui/lists';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { type AccountBackup, SecretsController } from '@/wallet/secretsController';
import { AddressCard, HorizontalLine, Secret, SecretCard } from '../onboarding/seedWidgets';
import { Curtain } from '../security/Curtain';
import { copySecret } from '../security/copySecret';
import { familyColor } from '../shared/AddressBookCard';
import { type SecretTab, secretOf } from './secretOf';

/**
 * Loads the backup of one account when the screen opens and keeps it in component state. The
 * chosen tab only decides which part of it secretOf turns into text, so changing tabs starts no
 * new load. What appears below the tabs follows from backup and hasFailed: a spinner while neither
 * is set, an error with a retry button after a failed load, and the card with the secret once a
 * backup is there. The retry button only clears hasFailed, which makes the effect run again.
 */
interface Props extends ScreenProps {
  pin: string;
  currentAddress: string;
  /**
   * Only displayed. It isn't a dependency of the effect, so a new name doesn't load the backup
   * again.
   */
  accountName: string;
  family: CoinId;
}

export default function SeedSaveScreen({ pin, currentAddress, accountName, family, goBack }: Props) {
  const [selectedTab, setSelectedTab] = useState<SecretTab>('privatekey');
  const [backup, setBackup] = useState<AccountBackup | null>(null);
  const [hasFailed, setFailed] = useState(false);

  // Runs again when the PIN or the account changes, and when hasFailed changes, which is how the
  // retry button works.
  useEffect(() => {
    // Setting hasFailed runs this effect again. Without this return, a failed load would start a
    // second one behind the error message.
    if (hasFailed) return;
    let isLatest = true;
    // Removes the backup of the previous account, so that the spinner replaces it while the next
    // one loads.
    setBackup(null);
    void SecretsController.accountBackup(pin, family, currentAddress).then(
      (loaded) => isLatest && setBackup(loaded),
      () => isLatest && setFailed(true),
    );
    // If the account changes from A to B while A is loading, this makes the late result of A do
    // nothing. Otherwise it could overwrite the backup of B and show the wrong key under B's
    // address.
    return () => {
      isLatest = false;
    };
  }, [pin, family, currentAddress, hasFailed]);

  // Null until the backup is there. For a watched account the text is an explanation and isSecret
  // is false, so the card shows it without a copy button.
  const secret = backup && secretOf(backup, selectedTab);
  return (
    <Container>
      <NavigationHeader title={t('settings.backupWallet.title')} onBack={goBack} />
      <View style={styles.tabs}>
        <ChipSelector
          items={[
            { value: 'privatekey', label: t('settings.backupWallet.privateKey') },
            { value: 'seed', label: t('settings.backupWallet.seed') },
          ]}
          selected={selectedTab}
          onPress={setSelectedTab}
          unselectedColor="common.quietText"
          width={150}
          size="tiny"
        />
      </View>
      {secret && (
        <ScrollView>
          <SecretCard>
            {selectedTab === 'privatekey' && (
              <>
                <AddressCard borderColor={familyColor(family) ?? 'transparent'}>
                  <View style={styles.account}>
                    <Text size="tiny" letterSpacing={0.55} color="common.quietText">
                      {t('settings.backupWallet.backupAccount')}
                    </Text>
                    <Text size="smaller" numberOfLines={1}>
                      {accountName}
                    </Text>
                    <Text size="tiny" numberOfLines={1} adjustsFontSizeToFit color="common.quietText">
                      {currentAddress}
                    </Text>
                  </View>
                </AddressCard>
                <HorizontalLine />
              </>
            )}
            {secret.isSecret && (
              <Touchable
                testID="backup-copy-button"
                hitSlop={10}
                aria-label={t('settings.addressBook.shared.copy')}
                onPress={() => copySecret(secret.text, t('receive.clipboardCopied'))}
                style={styles.copy}
              >
                <CVIcon name="copy" size={14} />
              </Touchable>
            )}
            <Secret secret={secret.text} />
          </SecretCard>
          <Text font="regular" size="tiny" align="center" lineHeight={16} color="common.quietText">
            {t('settings.backupWallet.beware')}
          </Text>
        </ScrollView>
      )}
      {!backup && (
        <View style={styles.waiting}>
          {hasFailed ? (
            <>
              <Text role="alert" align="center">
                {t('settings.backupWallet.error')}
              </Text>
              <SecondaryButton onPress={() => setFailed(false)}>{t('settings.referral.retry')}</SecondaryButton>
            </>
          ) : (
            <ActivityIndicatorStyled size="large" />
          )}
        </View>
      )}
      <Curtain />
    </Container>
  );
}

/**
 * The copy button is 30 pixels wide and its hitSlop adds 10 on each side, so it reacts to touches
 * in an area of 50 by 50.
 */
const styles = StyleSheet.create({
  tabs: { alignItems: 'center', paddingTop: 16 },
  account: { flex: 1, justifyContent: 'center', paddingHorizontal: 16 },
  copy: { width: 30, height: 30, alignSelf: 'flex-end', alignItems: 'center', justifyContent: 'center' },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24, padding: 32 },
});
