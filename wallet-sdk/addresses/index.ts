/** The address forms of all coins: from a public key to its address, and from an address to what transactions hold. */
import { type ChainKind, COIN, type CoinId, chainFacts, isEvm } from '../coins.ts';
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
import { encodeUtxoAddress, outputScript } from './utxo.ts';

interface AddressForm {
  /** Takes the public key in its short or its long form. */
  encode(publicKey: Uint8Array): string;
  /** Fails when the text is no address of this coin's main net. */
  decode(address: string): unknown;
}

const FORMS: Record<Exclude<ChainKind, 'utxo'>, AddressForm> = {
  tron: { encode: encodeTronAddress, decode: decodeTronAddress },
  evm: { encode: encodeEvmAddress, decode: decodeEvmAddress },
  xrp: { encode: encodeXrpAddress, decode: decodeXrpAddress },
  bnb: { encode: encodeBnbAddress, decode: decodeBnbAddress },
};

function formOf(coin: CoinId): AddressForm {
  const { id, kind } = chainFacts(coin);
  if (kind !== 'utxo') return FORMS[kind];
  return { encode: (publicKey) => encodeUtxoAddress(id, publicKey), decode: (address) => outputScript(id, address) };
}

export const derivationPath = (coin: CoinId, vault: number) => chainFacts(coin).path.replace('#', String(vault));

export const encodeAddress = (coin: CoinId, publicKey: Uint8Array) => formOf(coin).encode(publicKey);

/** The one spelling under which an address is kept and compared; fails when the text is none of this coin. */
export function normalAddress(coin: CoinId, address: string): string {
  if (!isAddress(coin, address)) throw new Error('Not an address of this coin');
  if (isEvm(coin)) return toChecksumAddress(address);
  // Addresses that may be written in capitals throughout keep their meaning in small letters; no other does.
  const bare = address.replace(/^bitcoincash:/i, '');
  const small = bare.toLowerCase();
  return bare === bare.toUpperCase() && isAddress(coin, small) ? small : bare;
}

/** The destination tag that an address of XRP may bring along. */
export function tagWithin(address: string): number | undefined {
  return isAddress(COIN.XRP, address) ? decodeXrpAddress(address).tag : undefined;
}

export function isAddress(coin: CoinId, address: string): boolean {
  try {
    formOf(coin).decode(address);
    return true;
  } catch {
    return false;
  }
}
