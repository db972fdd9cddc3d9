/** Address book: the user's accounts and contacts on one chain, with a menu of actions for each entry. */
import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { useVisibility } from '@/platform/navigation/useVisibility';
import {
  deleteAccount,
  deleteContact,
  loadAllContacts,
  setCurrentTabIndex,
  setFamily,
  syncAddressBook,
  toggleHideAccount,
  toggleShowOnHome,
  updateAccount,
  updateContact,
} from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { AddressActionsCard } from '../shared/AddressActionsCard';
import { AddressBookTabs } from '../shared/AddressBookTabs';
import type { PickedAddress } from '../shared/AddressList';
import { copyAddress } from '../shared/copyAddress';
import { FamilyChooser } from '../shared/FamilyChooser';
import { useFreshAccounts } from '../shared/useFreshAccounts';

/**
 * A tap on an entry stores it in `contact` and opens the card of actions. Each action on the card
 * works on that stored entry, while the lists come from the store.
 */
export default function AddressBookScreen({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { syncing, family, accounts, contacts } = useAppSelector((state) => state.addressbook);
  // Kept apart from `contact`, so that hiding the card doesn't discard the entry: the card stays
  // mounted with its content and only its `visible` changes.
  const [isVisible, setVisible] = useState(false);
  // The entry as it was when tapped; undefined until the first tap, and no card is rendered until
  // then. Later changes in the store don't reach this copy.
  const [contact, setContact] = useState<PickedAddress>();

  // The tab index lives in the store and would outlast the screen. Resetting it on unmount makes
  // the next visit start with the first tab.
  useEffect(() => () => void dispatch(setCurrentTabIndex(0)), [dispatch]);
  // Reloads accounts and contacts whenever the screen appears: another tab of the app may have changed them.
  const [isShown, setShown] = useState(false);
  useVisibility(componentId, setShown);
  useFreshAccounts(family, { isShown });
  // Runs when the screen appears and when the family changes while it is shown. While it is
  // hidden, a change of family loads nothing until the screen appears again.
  useEffect(() => {
    if (isShown) dispatch(loadAllContacts(family));
  }, [dispatch, isShown, family]);

  const hide = () => setVisible(false);

  function copy({ address }: PickedAddress) {
    hide();
    void copyAddress(address, t('settings.addressBook.clipboard'), { duration: 1000 });
  }

  // Accounts and contacts share one form, which saves nothing itself, so the matching update
  // action is chosen here and dispatched with the result. In "EDIT" mode the form returns the
  // address unchanged, so only the name can differ.
  function edit({ name, address, isUserAccount, ...picked }: PickedAddress) {
    hide();
    const update = isUserAccount ? updateAccount : updateContact;
    // `as const` keeps "EDIT" as a literal type. As a plain string it wouldn't fit the form's
    // `type` property.
    const form = { type: 'EDIT', name, address, family: picked.family } as const;
    open('addressbook.addcontact', { ...form, onSubmit: (changed) => dispatch(update(changed)) });
  }

  // Entries of the two lists are deleted by different actions. An account gets here only if it is
  // read-only, see `canDelete`.
  function remove(entry: PickedAddress) {
    hide();
    void dispatch(entry.isUserAccount ? deleteAccount(entry) : deleteContact(entry));
  }

  // Looks the account up in the current list instead of using the tapped copy, so that the
  // switches on the card follow the store after each toggle. Undefined for contacts, and for an
  // account that is no longer in the list.
  const account = contact?.isUserAccount ? accounts.find(({ address }) => address === contact.address) : undefined;
  // Contacts can be deleted, and so can accounts that are only watched. For an account of another
  // type, such as one derived from a mnemonic, the card gets no delete action.
  const canDelete = !contact?.isUserAccount || contact.type === ACCOUNT_TYPE.READONLY;
  // The first account is the chain's main account. The user can't hide the main account, so its dialog has no switches.
  const hideable = account === accounts[0] ? undefined : account;

  return (
    <Container>
      <NavigationHeader
        title={t('settings.addressBook.title')}
        onBack={goBack}
        rightComponent={
          <SyncButton loading={syncing} onPress={() => dispatch(syncAddressBook())} testID="address-book-sync-button" />
        }
      />
      <View style={styles.families}>
        <FamilyChooser family={family} onSelect={(chosen) => dispatch(setFamily(chosen))} />
      </View>
      <View style={styles.fill}>
        <AddressBookTabs
          family={family}
          accounts={accounts}
          contacts={contacts}
          showAddContactButton
          onItemPress={(entry) => {
            // Both updates take effect in the same render, so the card never opens with the
            // previously tapped entry.
            setContact(entry);
            setVisible(true);
          }}
        />
      </View>
      {contact && (
        <AddressActionsCard
          visible={isVisible}
          onClose={hide}
          actions={{
            edit: () => edit(contact),
            delete: canDelete ? () => remove(contact) : undefined,
            copy: () => copy(contact),
          }}
          toggles={
            hideable && {
              isHidden: hideable.hide,
              isShownOnHome: hideable.showOnHome,
              // Ignores the error, which was logged where it occurred.
              onToggleHide: () => dispatch(toggleHideAccount(hideable)).catch(() => {}),
              onToggleShowOnHome: () => dispatch(toggleShowOnHome(hideable)),
            }
          }
        />
      )}
    </Container>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, families: { paddingVertical: 8 } });
