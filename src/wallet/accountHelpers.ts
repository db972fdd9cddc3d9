/** What a valid name is, whether a name or address is taken, how an address is written, and which name it goes by. */

import { COIN, toChecksumAddress } from '@wallet-sdk';
import { logError } from '@/config/logging';
import { removeBCHPrefix } from '@/utils/texts';
import { openAccountsStore } from './accountsStore';
import { openContactsStore } from './contactsStore';
import { statusStore } from './status/statusStore';

export const AccountHelpers = {
  isNameValid: (name: string) => /^[a-z][a-z\d ]{0,32}$/i.test(name),

  /** Among the user's accounts and contacts together. */
  isContactUnique(kind: 'address' | 'alias', value: string, family: number): boolean {
    const stores = [openContactsStore(), openAccountsStore()];
    if (kind === 'address') return stores.every((store) => store.isAddressUnique(value, family));
    return kind === 'alias' && stores.every((store) => store.isAliasUnique(value));
  },

  isAliasUniqueByFamily: (alias: string, family: number): boolean =>
    [openContactsStore(), openAccountsStore()].every((store) => store.isAliasUniqueByFamily(alias, family)),

  /** A name for each address: a contact's, an account's, the system's, else the address itself. */
  getAliasByAddress(addresses: string | readonly string[], family: number): string[] {
    const [contacts, accounts, { systemAddress }] = [openContactsStore(), openAccountsStore(), statusStore];
    return [addresses]
      .flat()
      .map(
        (address) =>
          address &&
          (contacts.getAlias(address, family) ||
            accounts.getAlias(address, family) ||
            systemAddress.getNameByAddress(address) ||
            address),
      );
  },

  /** The form in which addresses are compared and stored; empty when it isn't one. */
  formatAddress(address: string | null | undefined, family: number): string {
    if (!address) return '';
    if (family === COIN.BCH) return removeBCHPrefix(address);
    if (family !== COIN.ETH && family !== COIN.BSC) return address;
    try {
      // Refuses an address that was typed with a checksum which doesn't fit.
      return toChecksumAddress(address);
    } catch (error) {
      logError('zel_eth_check_sum_error', error);
      return '';
    }
  },
};
