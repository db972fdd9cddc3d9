/** Addresses of Bitcoin and its kin, and the output scripts that they stand for. */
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

/** The script that pays an address; fails when it is none of this coin. */
export function outputScript(coin: UtxoCoin, address: string): Uint8Array {
  const { addresses, hasTaproot } = chainFacts(coin);
  const target =
    addresses === 'cashaddr' ? decodeCashAddress(address) : Address({ ...addresses, wif: 0 }).decode(address);
  if (target.type === 'p2a' || (target.type === 'tr' && !hasTaproot)) throw new Error('Nobody owns this address');
  return OutScript.encode(target);
}
