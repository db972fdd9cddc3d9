/** Returns a store of the accounts. All stores from this function use the same open database file. */
import { openDatabase } from '@/platform/database';
import { AccountsStore } from './accounts/AccountsStore';
import { migrateAccounts } from './accounts/migration';
import { accountsDatabase } from './accounts/schema';

export const openAccountsStore = () => new AccountsStore(openDatabase(accountsDatabase, migrateAccounts));
