/** Opens the accounts file; every user opens the store afresh. */
import { openDatabase } from '@/platform/database';
import { AccountsStore } from './accounts/AccountsStore';
import { migrateAccounts } from './accounts/migration';
import { accountsDatabase } from './accounts/schema';

export const openAccountsStore = () => new AccountsStore(openDatabase(accountsDatabase, migrateAccounts));
