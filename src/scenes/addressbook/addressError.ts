/*
 * Checks a typed address in stages: length after trimming, validity for the chain, then uniqueness
 * among contacts. The first failing stage decides the translated message. A thrown error is logged
 * and gives the same message as an invalid address.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { walletSdk } from '@/wallet/sdk';

const SHORTEST_ADDRESS = 16;

/** Returns what is wrong with a new contact's address, or an empty string if it can be saved. */
export async function addressError(typed: string, family: CoinId) {
  const text = typed.trim();
  if (text.length < SHORTEST_ADDRESS) return t('settings.addressBook.addressError');
  try {
    // Validation and the uniqueness check both use the formatted address, not the text as typed.
    const address = AccountHelpers.formatAddress(text, family);
    if (!(await walletSdk.validateAddress(family, address))) return t('settings.addressBook.addressError');
    const isUnique = AccountHelpers.isContactUnique('address', address, family);
    return isUnique ? '' : t('settings.addressBook.uniqueAddressError');
  } catch (error) {
    logError('pe_validate_address_address_book', error);
    return t('settings.addressBook.addressError');
  }
}
