/** Erases the wallet from this device. */
import { DEFAULT_AMOUNT_VISIBLE, DEFAULT_HOME_ORDER_BY } from '@/config/constants';
import { openAccountsStore } from '@/wallet/accountsStore';
import { openContactsStore } from '@/wallet/contactsStore';
import { getSecretsController } from '@/wallet/secretsController';
import { statusStore } from '@/wallet/status/statusStore';
import { transactionStore } from './transactionStore';

/**
 * The key store goes first: when it refuses, the wallet stays as it was, and its accounts are still there for the keys.
 */
export async function hardResetWalletData(pin: string) {
  await (await getSecretsController()).resetAccountsData(pin);
  statusStore.change({
    isActive: false,
    biometry: false,
    encryptedPin: '',
    amountVisible: DEFAULT_AMOUNT_VISIBLE,
    homeOrderBy: DEFAULT_HOME_ORDER_BY,
    referral: '',
  });
  await Promise.all([
    statusStore.setShouldShowReferralToast(true),
    statusStore.deleteExplainFee(),
    transactionStore.deleteAll(),
    openAccountsStore().deleteAll(),
    openContactsStore().deleteAll(),
  ]);
}
