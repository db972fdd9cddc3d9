/** Addresses of Bitcoin and similar coins, and the output scripts that pay to them. */
import { Address, OutScript } from '@scure/btc-signer/payment.js';
import { type CoinId, chainFacts } from '../coins.ts';
import { hash160OfKey } from './accounts.ts';
import { decodeCashAddress, encodeCashAddress } from './cashaddr.ts';

export type UtxoCoin = CoinId<'utxo'>;

export function encodeUtxoAddress(coin: UtxoCoin, publicKey: Uint8Array): string {
  const hash = hash160OfKey(publicKey);
  const { addresses } = chainFacts(coin);
  if (addresses === 'cashaddr') return encodeCashAddress(hash);
  return Address({ ...addresses, wif: 0 }).encode({ type: addresses.bech32 ? 'wpkh' : 'pkh', hash });
}

/**
 * Returns the script that pays to an address. Throws if the text isn't an address of this coin, or if anybody could
 * spend the coins that are sent to this address.
 */
export function outputScript(coin: UtxoCoin, address: string): Uint8Array {
  const { addresses, hasTaproot } = chainFacts(coin);
  const target =
    addresses === 'cashaddr' ? decodeCashAddress(address) : Address({ ...addresses, wif: 0 }).decode(address);
  if (target.type === 'p2a' || (target.type === 'tr' && !hasTaproot)) throw new Error('Nobody owns this address');
  return OutScript.encode(target);
}
