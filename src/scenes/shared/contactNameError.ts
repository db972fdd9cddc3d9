import type { CoinId } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import { AccountHelpers } from '@/wallet/accountHelpers';

const LONGEST_NAME = 32;

/** What is wrong with a new name in the address book; empty when nothing is. */
export function contactNameError(name: string, family: CoinId) {
  if (name.length > LONGEST_NAME || !AccountHelpers.isNameValid(name)) return t('settings.addressBook.nameError');
  return AccountHelpers.isContactUnique('alias', name, family) ? '' : t('settings.addressBook.uniqueAliasError');
}
