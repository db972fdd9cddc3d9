/** The way to an account's secret: two warnings, then the accounts of a chain. */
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
  /** Has just been checked. */
  pin: string;
}

export default function BackupWalletScreen({ pin, goBack }: Props) {
  const dispatch = useAppDispatch();
  // The address book's chain, too: each opens on the one that was last looked at in the other.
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
