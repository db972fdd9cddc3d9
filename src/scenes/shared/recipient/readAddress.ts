import type { CoinId } from '@wallet-sdk/coins';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { walletSdk } from '@/wallet/sdk';

/**
 * Resolves with the address in a text, in the usual format of its chain. Resolves with an empty text if there is no
 * valid address or if `reading` fails.
 *
 * Removes a prefix such as "bitcoin:", which QR codes often have. A payment request with an amount or a destination tag
 * isn't accepted, because the amount and the tag would be lost.
 */
export async function readAddress(reading: Promise<string>, family: CoinId): Promise<string> {
  try {
    const text = (await reading).trim().replace(/^[a-z\d]+:/i, '');
    const address = AccountHelpers.formatAddress(text, family);
    return (await walletSdk.validateAddress(family, address)) ? address : '';
  } catch {
    return '';
  }
}
