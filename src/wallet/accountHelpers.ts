/**
 * Helpers for the names and addresses of accounts and contacts: checks whether they are valid and unique, formats
 * addresses, and finds the name of an address.
 */

import { type CoinId, isEvm, toChecksumAddress } from '@wallet-sdk';
import { isAddress, normalAddress } from '@wallet-sdk/addresses';
import { logError } from '@/config/logging';
import { openAccountsStore } from './accountsStore';
import { openContactsStore } from './contactsStore';
import { walletSdk } from './sdk';
import { statusStore } from './status/statusStore';

export const AccountHelpers = {
  isNameValid: (name: string) => /^[a-z][a-z\d ]{0,32}$/i.test(name),

  /** Whether none of the user's accounts and contacts has this address or alias yet. */
  isContactUnique(kind: 'address' | 'alias', value: string, family: CoinId): boolean {
    const stores = [openContactsStore(), openAccountsStore()];
    if (kind === 'address') return stores.every((store) => store.isAddressUnique(value, family));
    return kind === 'alias' && stores.every((store) => store.isAliasUnique(value));
  },

  isAliasUniqueByFamily: (alias: string, family: CoinId): boolean =>
    [openContactsStore(), openAccountsStore()].every((store) => store.isAliasUniqueByFamily(alias, family)),

  /**
   * Returns a name for each address: the alias of the contact or account with this address, or the name in
   * `statusStore.systemAddress`, or else the address itself.
   */
  getAliasByAddress(addresses: string | readonly string[], family: CoinId): string[] {
    const contacts = openContactsStore();
    const accounts = openAccountsStore();
    const { systemAddress } = statusStore;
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

  /**
   * Returns an address in the form in which the wallet stores and compares addresses. Returns an empty string for an
   * invalid EVM address. Returns an invalid address of another chain unchanged.
   */
  formatAddress(address: string | null | undefined, family: CoinId): string {
    if (!address) return '';
    if (!isEvm(family)) {
      // QR codes often contain addresses in upper case, so valid addresses are converted to their usual form.
      return isAddress(family, address) ? normalAddress(family, address) : address;
    }
    try {
      // Throws if the checksum of the address is wrong, which means that the address was mistyped.
      return toChecksumAddress(address);
    } catch (error) {
      logError('zel_eth_check_sum_error', error);
      return '';
    }
  },

  isAddress: (address: string, family: CoinId): Promise<boolean> => walletSdk.validateAddress(family, address),

  /** Returns the records as plain copies, which the caller may change. */
  mapRealm: <Item extends object>({ records }: { records: readonly Item[] }): Item[] =>
    records.map((record) => ({ ...record })),

  /** Returns the position for a new record at the end of the list. */
  greaterLastPosition: ({ records }: { records: readonly { position: number }[] }): number =>
    records.reduce((next, { position }) => Math.max(next, position + 1), 0),

  /**
   * Merges two lists. Items with the same value in the field `key` become one item. If both have a field, the value
   * from the first list is used.
   */
  unionWith<Item extends object>(first: readonly Item[] = [], second: readonly Item[] = [], key: keyof Item): Item[] {
    const others = new Map(second.map((item) => [item[key], item]));
    const known = new Set(first.map((item) => item[key]));
    return [
      ...first.map((item) => ({ ...others.get(item[key]), ...item })),
      ...second.filter((item) => !known.has(item[key])),
    ];
  },

  parseAssetMap: <Item extends { id: string; isTrc20?: boolean }>(
    assets: readonly Item[],
    family: CoinId,
    isTrc20 = false,
  ) =>
    assets.map((asset) => ({
      ...asset,
      isTrc20: asset.isTrc20 || isTrc20,
      ruid: `asset_${family}_${asset.id}`,
    })),
};
