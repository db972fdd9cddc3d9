/** The address forms of all coins: from a public key to its address, and from an address to what transactions hold. */
import { COIN, type CoinId } from '../coins.ts';
import {
  decodeBnbAddress,
  decodeEvmAddress,
  decodeTronAddress,
  decodeXrpAddress,
  encodeBnbAddress,
  encodeEvmAddress,
  encodeTronAddress,
  encodeXrpAddress,
  toChecksumAddress,
} from './accounts.ts';
import { encodeUtxoAddress, outputScript, type UtxoCoin } from './utxo.ts';

interface AddressForm {
  /** Where the wallet's account of this number stands in the tree of keys. */
  path(vault: number): string;
  /** Takes the public key in its short or its long form. */
  encode(publicKey: Uint8Array): string;
  /** Fails when the text is no address of this coin's main net. */
  decode(address: string): unknown;
}

const utxo = (coin: UtxoCoin, purpose: number, coinType: number): AddressForm => ({
  path: (vault) => `${purpose}'/${coinType}'/0'/0/${vault}`,
  encode: (publicKey) => encodeUtxoAddress(coin, publicKey),
  decode: (address) => outputScript(coin, address),
});

const ethereum = { path: account(60), encode: encodeEvmAddress, decode: decodeEvmAddress };

const FORMS: Record<CoinId, AddressForm> = {
  [COIN.TRX]: { path: (vault) => `44'/195'/${vault}'`, encode: encodeTronAddress, decode: decodeTronAddress },
  [COIN.BTC]: utxo(COIN.BTC, 84, 0),
  [COIN.ETH]: ethereum,
  [COIN.XRP]: { path: account(144), encode: encodeXrpAddress, decode: decodeXrpAddress },
  [COIN.LTC]: utxo(COIN.LTC, 84, 2),
  [COIN.DASH]: utxo(COIN.DASH, 44, 5),
  [COIN.DOGE]: utxo(COIN.DOGE, 44, 3),
  [COIN.DGB]: utxo(COIN.DGB, 84, 20),
  [COIN.BNB]: { path: account(714), encode: encodeBnbAddress, decode: decodeBnbAddress },
  [COIN.BCH]: utxo(COIN.BCH, 44, 145),
  [COIN.BSC]: ethereum,
};

function account(coinType: number) {
  return (vault: number) => `44'/${coinType}'/0'/0/${vault}`;
}

function formOf(coin: CoinId): AddressForm {
  if (!Object.hasOwn(FORMS, coin)) throw new Error('There is no such coin');
  return FORMS[coin];
}

export const derivationPath = (coin: CoinId, vault: number) => formOf(coin).path(vault);

export const encodeAddress = (coin: CoinId, publicKey: Uint8Array) => formOf(coin).encode(publicKey);

/** The one spelling under which an address is kept and compared; fails when the text is none of this coin. */
export function normalAddress(coin: CoinId, address: string): string {
  if (!isAddress(coin, address)) throw new Error('Not an address of this coin');
  if (FORMS[coin] === ethereum) return toChecksumAddress(address);
  // Addresses that may be written in capitals throughout keep their meaning in small letters; no other does.
  const bare = address.replace(/^bitcoincash:/i, '');
  const small = bare.toLowerCase();
  return bare === bare.toUpperCase() && isAddress(coin, small) ? small : bare;
}

export function isAddress(coin: CoinId, address: string): boolean {
  try {
    formOf(coin).decode(address);
    return true;
  } catch {
    return false;
  }
}
