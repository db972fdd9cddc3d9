/** Picks a recipient among the user's accounts of a chain and the contacts. Its host shows it, and closes it. */
import { NavigationHeader } from '@ui/header';
import { SafeAreaView, Text } from '@ui/kit';
import { ChipSelector } from '@ui/lists';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { setCurrentTabIndex } from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AddressBookCard, familyColor } from './AddressBookCard';

export interface ListedAccount {
  address: string;
  name: string;
  alias?: string | null;
  type?: number;
  hide?: boolean;
}

interface Props {
  accounts: readonly ListedAccount[];
  contacts: readonly ListedAccount[];
  /** The current account is dimmed and can't be picked. */
  blockCurrentAddress?: boolean;
  onItemPress: (item: ListedAccount & { isUserAccount: boolean }) => void;
  onClose: () => void;
}

const TABS = ['accounts', 'contacts'] as const;

export function SelectAccountModal({ accounts, contacts, blockCurrentAddress = false, onItemPress, onClose }: Props) {
  const dispatch = useAppDispatch();
  const { currentAddress, family } = useAppSelector((state) => state.assetControl);
  const [tab, setTab] = useState<(typeof TABS)[number]>('accounts');
  useBackKey(onClose);
  const isUserAccount = tab === 'accounts';
  const isBlocked = ({ address }: ListedAccount) => isUserAccount && blockCurrentAddress && address === currentAddress;

  return (
    <SafeAreaView>
      <NavigationHeader title={t('selectAccount.title')} onBack={onClose} />
      <View style={styles.tabs}>
        <ChipSelector
          items={[
            { value: 'accounts', label: t('settings.addressBook.accountsTitle') },
            { value: 'contacts', label: t('settings.addressBook.contactsTitle') },
          ]}
          selected={tab}
          unselectedColor="common.secondaryText"
          width={150}
          size="tiny"
          onPress={(value) => {
            dispatch(setCurrentTabIndex(TABS.indexOf(value)));
            setTab(value);
          }}
        />
      </View>
      <FlatList
        data={isUserAccount ? accounts : contacts}
        keyExtractor={({ address }) => address}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.list}
        renderItem={({ item, index }) => (
          <AddressBookCard
            item={item}
            index={index}
            hide={item.hide || isBlocked(item)}
            borderColor={familyColor(family)}
            onCardPress={() => {
              if (!isBlocked(item)) onItemPress({ ...item, isUserAccount });
            }}
          />
        )}
        ListEmptyComponent={
          <Text align="center" padding={40}>
            {t('settings.addressBook.contactsEmpty')}
          </Text>
        }
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  tabs: { alignItems: 'center', paddingVertical: 16 },
  list: { flexGrow: 1, gap: 16, paddingBottom: 16 },
});
