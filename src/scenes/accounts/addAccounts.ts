import type { CoinId } from '@wallet-sdk/coins';
import { addNewAccount } from '@/store/slices/addAccount';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AddAccountType } from './types';

interface NewAccounts {
  type: AddAccountType;
  family: CoinId;
  /** How many accounts to add. If there are several, `name` is ignored and the wallet names them. */
  count: number;
  name: string;
  /** Address of an account that is only watched. Ignored for accounts with keys. */
  address: string;
  /** Private key to import. Used only for accounts that are imported from a private key. */
  privateKey?: string;
  showOnHome: boolean;
}

/**
 * Adds the accounts one after the other. Returns those that could be added. If there are fewer than `count`, the others
 * have failed.
 */
export async function addAccounts(pin: string, { count, name, ...account }: NewAccounts): Promise<Account2[]> {
  const { type, family, address, privateKey, showOnHome } = account;
  const added: Account2[] = [];
  for (let number = 0; number < count; number++) {
    const givenName = count > 1 ? '' : name.trim();
    const result = await addNewAccount(pin, type, family, givenName, address, privateKey, showOnHome);
    if ('address' in result) added.push(result);
  }
  if (added.length > 0) void openAccountsStore().registerDevice();
  return added;
}
