import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import type { AccountBackup } from '@/wallet/secretsController';

export type SecretTab = 'privatekey' | 'seed';

type Secrets = Pick<AccountBackup, 'type' | 'privatekey' | 'mnemonic'>;

/** Returns the text of a tab on the backup screen: the secret itself, or an explanation why the account has none. */
export function secretOf({ type, privatekey, mnemonic }: Secrets, tab: SecretTab): { text: string; isSecret: boolean } {
  if (type === ACCOUNT_TYPE.READONLY) return { text: t('settings.backupWallet.watchModeAlert'), isSecret: false };
  if (tab === 'privatekey') return { text: privatekey.replace(/^0x/i, ''), isSecret: true };
  // The wallet's recovery words can't restore an imported key, so they aren't shown for this account.
  if (type === ACCOUNT_TYPE.PRIVATEKEY) {
    return { text: t('settings.backupWallet.privateKeyModeAlert'), isSecret: false };
  }
  return { text: mnemonic, isSecret: true };
}
