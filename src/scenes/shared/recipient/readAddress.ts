import type { CoinId } from '@wallet-sdk/coins';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { walletSdk } from '@/wallet/sdk';

/**
 * The address that a text is, in its chain's common form; empty when it is none or can't be read. The chain's scheme may
 * stand before it, as in codes. One that asks for an amount or a tag is refused: both would be lost.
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
