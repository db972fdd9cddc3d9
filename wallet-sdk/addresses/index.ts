/**
 * The address formats of all coins: creates the address of a public key, and decodes an address into the bytes that
 * transactions contain.
 */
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
  /** Returns the address of a public key, which may be compressed or not. */
  encode(publicKey: Uint8Array): string;
  /** Throws if the text isn't an address of this coin's main network. */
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

/**
 * Returns an address in its standard spelling, in which addresses are stored and compared. Throws if the text isn't an
 * address of this coin.
 */
export function normalAddress(coin: CoinId, address: string): string {
  if (!isAddress(coin, address)) throw new Error('Not an address of this coin');
  if (isEvm(coin)) return toChecksumAddress(address);
  // Some formats allow an address entirely in upper case, which means the same in lower case. In all other formats,
  // lower case would make the address invalid.
  const bare = address.replace(/^bitcoincash:/i, '');
  const small = bare.toLowerCase();
  return bare === bare.toUpperCase() && isAddress(coin, small) ? small : bare;
}

/** Returns the destination tag that an XRP address contains, if there is one. */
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
