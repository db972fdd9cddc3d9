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
  /** Dims the current account, so that the user can't pick it. */
  blockCurrentAddress?: boolean;
  showAddContactButton?: boolean;
  onItemPress: (item: PickedAddress) => void;
}

const TABS = ['accounts', 'contacts'] as const;

/**
 * Shows the user's accounts and contacts in two tabs. Begins with the accounts, unless the current account is the only
 * one and can't be picked.
 *
 * Stores the index of the active tab as `currentTabIndex` in the address book's state. The parent component must reset
 * that index to 0 when it closes the tabs.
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
  useEffect(() => void dispatch(setCurrentTabIndex(TABS.indexOf(tab))), [dispatch, tab]);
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
        <AccountsList
          family={family}
          accounts={accounts}
          hideBalance={hideBalance}
          blockCurrentAddress={blockCurrentAddress}
          onItemPress={onItemPress}
        />
      ) : (
        <ContactsList
          family={family}
          contacts={contacts}
          showAddContactButton={showAddContactButton}
          onItemPress={onItemPress}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  tabs: { alignItems: 'center', paddingVertical: 16 },
});
