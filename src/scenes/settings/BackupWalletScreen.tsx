/** Shows two warnings, and then lets the user choose the account whose private key or recovery words will be shown. */
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { setFamily } from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import SecurityModal from '../security/SecurityModal';
import { AccountsList } from '../shared/AddressList';
import { FamilyChooser } from '../shared/FamilyChooser';
import { useFreshAccounts } from '../shared/useFreshAccounts';

interface Props extends ScreenProps {
  /** The wallet's PIN, already checked. */
  pin: string;
}

export default function BackupWalletScreen({ pin, goBack }: Props) {
  const dispatch = useAppDispatch();
  // This screen and the address book share the selected chain: each of them opens with the chain that was last selected
  // in either of them.
  const { accounts, family } = useAppSelector((state) => state.addressbook);
  const [alertConfirmation, setAlertConfirmation] = useState(true);
  useFreshAccounts(family, { isShown: !alertConfirmation, hideWatchMode: true });

  return (
    <Container>
      <NavigationHeader title={t('settings.backupWallet.title')} onBack={goBack} />
      {alertConfirmation ? (
        <SecurityModal onConfirm={() => setAlertConfirmation(false)} />
      ) : (
        <>
          <FamilyChooser family={family} onSelect={(chosen) => dispatch(setFamily(chosen))} />
          <View style={styles.accounts}>
            <AccountsList
              hideWatchMode
              accounts={accounts}
              family={family}
              onItemPress={({ address, name, family: chain }) =>
                open('seedsave', { pin, currentAddress: address, accountName: name, family: chain })
              }
            />
          </View>
        </>
      )}
    </Container>
  );
}

const styles = StyleSheet.create({ accounts: { flex: 1, marginTop: 24 } });
