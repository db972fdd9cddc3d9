/** Addresses of Bitcoin and its kin, and the output scripts that they stand for. */
import { Address, OutScript } from '@scure/btc-signer/payment.js';
import { COIN } from '../coins.ts';
import { hash160OfKey } from './accounts.ts';
import { decodeCashAddress, encodeCashAddress } from './cashaddr.ts';

/** First byte of an older address, for keys and for scripts; first letters of a SegWit one. */
const NETWORKS = {
  [COIN.BTC]: { pubKeyHash: 0x00, scriptHash: 0x05, bech32: 'bc' },
  [COIN.LTC]: { pubKeyHash: 0x30, scriptHash: 0x32, bech32: 'ltc' },
  [COIN.DGB]: { pubKeyHash: 0x1e, scriptHash: 0x3f, bech32: 'dgb' },
  [COIN.DOGE]: { pubKeyHash: 0x1e, scriptHash: 0x16, bech32: '' },
  [COIN.DASH]: { pubKeyHash: 0x4c, scriptHash: 0x10, bech32: '' },
};
type CoinOfNetwork = keyof typeof NETWORKS;
export type UtxoCoin = CoinOfNetwork | typeof COIN.BCH;

/** Where Taproot is in force: elsewhere anybody could take what such an address gets. */
const TAPROOT: UtxoCoin[] = [COIN.BTC, COIN.LTC];

const coder = (coin: CoinOfNetwork) => Address({ ...NETWORKS[coin], wif: 0 });

export function encodeUtxoAddress(coin: UtxoCoin, publicKey: Uint8Array): string {
  const hash = hash160OfKey(publicKey);
  if (coin === COIN.BCH) return encodeCashAddress(hash);
  return coder(coin).encode({ type: NETWORKS[coin].bech32 ? 'wpkh' : 'pkh', hash });
}

/** The script that pays an address; fails when it is none of this coin. */
export function outputScript(coin: UtxoCoin, address: string): Uint8Array {
  const target = coin === COIN.BCH ? decodeCashAddress(address) : coder(coin).decode(address);
  if (target.type === 'p2a' || (target.type === 'tr' && !TAPROOT.includes(coin)))
    throw new Error('Nobody owns this address');
  return OutScript.encode(target);
}
