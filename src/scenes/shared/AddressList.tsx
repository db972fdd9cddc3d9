/** Lists of the user's accounts and contacts on one chain. */

import { LightButton, Text } from '@ui/kit';
import type { CoinId } from '@wallet-sdk/coins';
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { RowsList } from '@/platform/RowsList';
import { addContact, loadAllAccounts, loadAllContacts } from '@/store/slices/addressbook';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { formatNumber, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { AddressBookCard, familyColor } from './AddressBookCard';

/**
 * `address` is also the key of the row, so it must be unique within a list.
 */
export interface AddressRow {
  address: string;
  name: string;
  alias?: string | null;
  family: CoinId;
  type?: number;
  /**
   * Dims the card, but the user can still pick it. Only the blocked address is disabled as well.
   */
  hide?: boolean;
  /** Balance of the account in its chain's coin. */
  value?: string;
  /**
   * If true, `UNKNOWN_AMOUNT` is shown in place of `value`, so that a balance that wasn't read
   * doesn't look like 0.
   */
  isUnread?: boolean;
  precision?: number;
}

/** The account or contact that the user has picked. */
export type PickedAddress = AddressRow & { isUserAccount: boolean };

interface Props {
  items: readonly AddressRow[];
  /**
   * Copied into the picked item, so that one `onItemPress` can tell accounts from contacts.
   * Balances are shown only if this is true and `hideBalance` is false.
   */
  isUserAccount: boolean;
  hideBalance?: boolean;
  /** Address that is dimmed and can't be picked. */
  blockedAddress?: string | null;
  /** Space below the last card, in pixels. */
  bottomSpace?: number;
  onItemPress: (item: PickedAddress) => void;
}

const GAP = 16;
/**
 * Height of a row including its gap: 64 + 16 = 80. `getItemLayout` and `styles.row` must both use
 * it, because the list computes positions without measuring: the row with index 3 is expected at
 * 240.
 */
const ROW = AddressBookCard.HEIGHT + GAP;

/** @public */
export const AddressList = ({
  items,
  isUserAccount,
  hideBalance = false,
  blockedAddress,
  bottomSpace = GAP,
  onItemPress,
}: Props) => (
  <RowsList
    data={items}
    keyExtractor={({ address }) => address}
    getItemLayout={(_, index) => ({ index, length: ROW, offset: ROW * index })}
    showsVerticalScrollIndicator={false}
    contentContainerStyle={{ flexGrow: 1, paddingBottom: bottomSpace }}
    renderItem={({ item, index }) => {
      // Compares the exact strings. If `blockedAddress` is null or missing, no row matches and all
      // rows can be pressed.
      const isBlocked = item.address === blockedAddress;
      return (
        <View style={styles.row}>
          <AddressBookCard
            item={item}
            index={index}
            hide={isBlocked || item.hide}
            disabled={isBlocked}
            borderColor={familyColor(item.family)}
            rightContent={isUserAccount && !hideBalance ? () => <Value {...item} /> : undefined}
            onCardPress={() => onItemPress({ ...item, isUserAccount })}
          />
        </View>
      );
    }}
    ListEmptyComponent={
      <Text align="center" padding={40} style={styles.empty}>
        {t('settings.addressBook.contactsEmpty')}
      </Text>
    }
  />
);

/**
 * A missing `value` is shown as zero, and a missing `precision` counts as 2.
 */
const Value = ({ value = '0', isUnread = false, precision = 2 }: AddressRow) => (
  <Text size="xsmall" align="right" numberOfLines={1} style={styles.value}>
    {isUnread ? UNKNOWN_AMOUNT : formatNumber(value, true, precision)}
  </Text>
);

interface AccountsListProps extends Pick<Props, 'hideBalance' | 'onItemPress'> {
  family: CoinId;
  accounts: readonly AddressRow[];
  /** Leaves out watch-only accounts. */
  hideWatchMode?: boolean;
  blockCurrentAddress?: boolean;
}

/**
 * Shows `accounts`, which the parent component takes from the address book's state. Loads the accounts of this chain
 * into that state.
 */
export function AccountsList({
  family,
  accounts,
  hideWatchMode = false,
  blockCurrentAddress = false,
  ...list
}: AccountsListProps) {
  const dispatch = useAppDispatch();
  // Read in any case, but passed to the list only if `blockCurrentAddress` is true.
  const currentAddress = useAppSelector((state) => state.assetControl.currentAddress);
  // Runs before the next paint, so that accounts of the previous chain never appear.
  useLayoutEffect(() => dispatch(loadAllAccounts(family, hideWatchMode)), [dispatch, family, hideWatchMode]);
  return (
    <AddressList
      {...list}
      items={accounts}
      isUserAccount
      blockedAddress={blockCurrentAddress ? currentAddress : null}
    />
  );
}

interface ContactsListProps extends Pick<Props, 'onItemPress'> {
  family: CoinId;
  contacts: readonly AddressRow[];
  showAddContactButton?: boolean;
}

/**
 * Loads the contacts of this chain into the address book's state, but doesn't read them from
 * there: the parent must pass them back as `contacts`. The rows have no balance, because they
 * aren't accounts of the user.
 */
export function ContactsList({ family, contacts, showAddContactButton = false, onItemPress }: ContactsListProps) {
  const dispatch = useAppDispatch();
  // Runs again when the chain changes. The effect returns the result of `dispatch`, and React
  // would call a returned function as cleanup, so the loader must return either nothing or a
  // cleanup function.
  useLayoutEffect(() => dispatch(loadAllContacts(family)), [dispatch, family]);
  return (
    <>
      <AddressList
        items={contacts}
        isUserAccount={false}
        onItemPress={onItemPress}
        bottomSpace={showAddContactButton ? 90 : undefined}
      />
      {showAddContactButton && (
        <View style={styles.addContact}>
          <LightButton paddingY="xaverage" hitSlop={4} onPress={() => dispatch(addContact(family))}>
            <Text color="white" weight="700" size="button">
              {t('settings.addressBook.addContact')}
            </Text>
          </LightButton>
        </View>
      )}
    </>
  );
}

/**
 * `addContact` floats over the list. The 90 pixels of `bottomSpace` let the last contact scroll
 * clear of the button.
 */
const styles = StyleSheet.create({
  row: { height: ROW },
  value: { paddingRight: 16 },
  empty: { marginTop: 30 },
  addContact: { position: 'absolute', bottom: 20, alignSelf: 'center' },
});
