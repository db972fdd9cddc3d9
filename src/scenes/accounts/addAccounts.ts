import type { CoinId } from '@wallet-sdk/coins';
import { addNewAccount } from '@/store/slices/addAccount';
import type { Account2 } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AddAccountType } from './types';

interface NewAccounts {
  type: AddAccountType;
  family: CoinId;
  /** Several get names from the wallet. */
  count: number;
  name: string;
  /** Of a watched account. */
  address: string;
  /** Of an imported account. */
  privateKey?: string;
  showOnHome: boolean;
}

/** Adds one after the other, and answers those that could be added. */
export async function addAccounts(pin: string, { count, name, ...account }: NewAccounts): Promise<Account2[]> {
  const { type, family, address, privateKey, showOnHome } = account;
  const added: Account2[] = [];
  for (let number = 0; number < count; number++) {
    const givenName = count > 1 ? '' : name.trim();
    const result = await addNewAccount(pin, type, family, givenName, address, privateKey, showOnHome);
    if ('address' in result) added.push(result);
  }
  if (added.length > 0) openAccountsStore().registerDevice();
  return added;
}
