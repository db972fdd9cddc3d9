import type { CoinId } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import { AccountHelpers } from '@/wallet/accountHelpers';

const LONGEST_NAME = 32;

/** Returns the error message for a new name in the address book, or an empty text if the name is valid. */
export function contactNameError(name: string, family: CoinId) {
  if (name.length > LONGEST_NAME || !AccountHelpers.isNameValid(name)) return t('settings.addressBook.nameError');
  return AccountHelpers.isContactUnique('alias', name, family) ? '' : t('settings.addressBook.uniqueAliasError');
}
