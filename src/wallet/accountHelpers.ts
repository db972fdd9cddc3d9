/** What a valid name is, whether a name or address is taken, how an address is written, and which name it goes by. */

import { type CoinId, isEvm, toChecksumAddress } from '@wallet-sdk';
import { isAddress, normalAddress } from '@wallet-sdk/addresses';
import { logError } from '@/config/logging';
import { openAccountsStore } from './accountsStore';
import { openContactsStore } from './contactsStore';
import { walletSdk } from './sdk';
import { statusStore } from './status/statusStore';

export const AccountHelpers = {
  isNameValid: (name: string) => /^[a-z][a-z\d ]{0,32}$/i.test(name),

  /** Among the user's accounts and contacts together. */
  isContactUnique(kind: 'address' | 'alias', value: string, family: CoinId): boolean {
    const stores = [openContactsStore(), openAccountsStore()];
    if (kind === 'address') return stores.every((store) => store.isAddressUnique(value, family));
    return kind === 'alias' && stores.every((store) => store.isAliasUnique(value));
  },

  isAliasUniqueByFamily: (alias: string, family: CoinId): boolean =>
    [openContactsStore(), openAccountsStore()].every((store) => store.isAliasUniqueByFamily(alias, family)),

  /** A name for each address: a contact's, an account's, the system's, else the address itself. */
  getAliasByAddress(addresses: string | readonly string[], family: CoinId): string[] {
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
  formatAddress(address: string | null | undefined, family: CoinId): string {
    if (!address) return '';
    if (!isEvm(family)) {
      // Codes often hold addresses in capitals.
      return isAddress(family, address) ? normalAddress(family, address) : address;
    }
    try {
      // Refuses an address that was typed with a checksum which doesn't fit.
      return toChecksumAddress(address);
    } catch (error) {
      logError('zel_eth_check_sum_error', error);
      return '';
    }
  },

  isAddress: (address: string, family: CoinId): Promise<boolean> => walletSdk.validateAddress(family, address),

  /** Plain copies, which may be changed. */
  mapRealm: <Item extends object>({ records }: { records: readonly Item[] }): Item[] =>
    records.map((record) => ({ ...record })),

  /** For a record that shall stand last. */
  greaterLastPosition: ({ records }: { records: readonly { position: number }[] }): number =>
    records.reduce((next, { position }) => Math.max(next, position + 1), 0),

  /** Both lists, joined by a field. Where both have an item, the first one's fields win. */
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
