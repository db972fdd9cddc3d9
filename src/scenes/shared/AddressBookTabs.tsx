import { ChipSelector } from '@ui/lists';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { setCurrentTabIndex } from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AccountsList, type AddressRow, ContactsList, type PickedAddress } from './AddressList';

interface Props {
  family: CoinId;
  accounts: readonly AddressRow[];
  contacts: readonly AddressRow[];
  hideBalance?: boolean;
  /** The current account is dimmed and can't be picked. */
  blockCurrentAddress?: boolean;
  showAddContactButton?: boolean;
  onItemPress: (item: PickedAddress) => void;
}

const TABS = ['accounts', 'contacts'] as const;

/**
 * Begins with the accounts, if any of them can be picked. Whoever shows it sets the address book's `currentTabIndex` back
 * to 0 in the end.
 */
export function AddressBookTabs({
  family,
  accounts,
  contacts,
  hideBalance,
  blockCurrentAddress,
  showAddContactButton,
  onItemPress,
}: Props) {
  const dispatch = useAppDispatch();
  const currentAddress = useAppSelector((state) => state.assetControl.currentAddress);
  const [tab, setTab] = useState<(typeof TABS)[number]>(() => {
    const isNoneLeft = accounts.length > 0 && accounts.every(({ address }) => address === currentAddress);
    return blockCurrentAddress && isNoneLeft ? 'contacts' : 'accounts';
  });
  useEffect(() => void dispatch(setCurrentTabIndex(TABS.indexOf(tab))), [tab]);
  return (
    <View style={styles.fill}>
      <View style={styles.tabs}>
        <ChipSelector
          items={[
            { value: 'accounts', label: t('settings.addressBook.accountsTitle') },
            { value: 'contacts', label: t('settings.addressBook.contactsTitle') },
          ]}
          selected={tab}
          unselectedColor="common.quietText"
          width={150}
          size="tiny"
          onPress={setTab}
        />
      </View>
      {tab === 'accounts' ? (
        <AccountsList {...{ family, accounts, hideBalance, blockCurrentAddress, onItemPress }} />
      ) : (
        <ContactsList {...{ family, contacts, showAddContactButton, onItemPress }} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  tabs: { alignItems: 'center', paddingVertical: 16 },
});
