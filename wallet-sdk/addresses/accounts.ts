/**
 * Addresses of TRON, ETH, BSC, XRP and BNB. Each address represents the 20 bytes that identify an account on the chain.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, createView, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58xrp, bech32, createBase58check } from '@scure/base';
import { equalBytes } from '@scure/btc-signer/utils.js';

const { Point } = secp256k1;
const LENGTH = 20;

/**
 * Returns the RIPEMD-160 hash of the SHA-256 hash of a public key. An uncompressed key is compressed first. Callers
 * that handle every coin pass the uncompressed key, because ETH, BSC and TRON addresses need it and compressing is
 * cheap.
 */
export const hash160OfKey = (publicKey: Uint8Array) =>
  ripemd160(sha256(publicKey.length === 33 ? publicKey : Point.fromBytes(publicKey).toBytes()));

// --- ETH, BSC ---

const keccakOfKey = (publicKey: Uint8Array) =>
  keccak_256(Point.fromBytes(publicKey).toBytes(false).subarray(1)).subarray(-LENGTH);

export const encodeEvmAddress = (publicKey: Uint8Array) => toChecksumAddress(bytesToHex(keccakOfKey(publicKey)));

/**
 * Returns an address in the mixed case of EIP-55, which serves as a checksum. Throws if the text isn't an address, or
 * if its upper and lower case doesn't match the checksum.
 */
export function toChecksumAddress(address: string): string {
  const digits = /^(?:0x)?([\da-f]{40})$/i.exec(address)?.[1];
  if (!digits) throw new Error('Not an address of 20 bytes');
  const small = digits.toLowerCase();
  const hash = bytesToHex(keccak_256(utf8ToBytes(small)));
  const mixed = small.replace(/[a-f]/g, (letter, place) => (hash.charAt(place) >= '8' ? letter.toUpperCase() : letter));
  if (![small, small.toUpperCase(), mixed].includes(digits)) throw new Error("The address's checksum is wrong");
  return `0x${mixed}`;
}

export function decodeEvmAddress(address: string): Uint8Array {
  if (!address.startsWith('0x')) throw new Error('The address lacks its 0x');
  return hexToBytes(toChecksumAddress(address).slice(2));
}

// --- TRON ---

/** First byte of every TRON address. The other 20 bytes are calculated as on Ethereum. */
const TRON = 0x41;
const base58check = createBase58check(sha256);

export const encodeTronAddress = (publicKey: Uint8Array) =>
  base58check.encode(concatBytes(Uint8Array.of(TRON), keccakOfKey(publicKey)));

/** Returns all 21 bytes of an address, as transactions contain them. */
export function decodeTronAddress(address: string): Uint8Array {
  const bytes = /^T\w{33}$/.test(address) && base58check.decode(address);
  if (!bytes || bytes.length !== LENGTH + 1 || bytes[0] !== TRON) throw new Error('Not a TRON address');
  return bytes;
}

/**
 * Converts a hexadecimal address, as nodes may return it, to the usual form, which begins with "T". Returns any other
 * text unchanged.
 */
export const readableTronAddress = (address: string) =>
  /^41[\da-f]{40}$/i.test(address) ? base58check.encode(hexToBytes(address)) : address;

// --- BNB ---

export const bnbAddress = (account: Uint8Array) => bech32.encodeFromBytes('bnb', account);

export const encodeBnbAddress = (publicKey: Uint8Array) => bnbAddress(hash160OfKey(publicKey));

export function decodeBnbAddress(address: string): Uint8Array {
  const { prefix, bytes } = bech32.decodeToBytes(address);
  if (prefix !== 'bnb' || bytes.length !== LENGTH) throw new Error('Not a BNB address');
  return bytes;
}

// --- XRP ---

const withChecksum = (payload: Uint8Array) => concatBytes(payload, sha256(sha256(payload)).subarray(0, 4));

export interface XrpDestination {
  account: Uint8Array;
  /**
   * The destination tag, by which an exchange recognises its customer. Only X-addresses, the newer form, can contain a
   * tag.
   */
  tag?: number;
}

/** Returns the older form of an address, which contains the account but no tag. */
export const classicXrpAddress = (account: Uint8Array) => base58xrp.encode(withChecksum(concatBytes(CLASSIC, account)));

export const encodeXrpAddress = (publicKey: Uint8Array) => classicXrpAddress(hash160OfKey(publicKey));

export function decodeXrpAddress(address: string): XrpDestination {
  // Cuts the text to 50 characters, because decoding long text from base58 is very slow. No address is longer than
  // that.
  const checked = base58xrp.decode(address.slice(0, 50));
  const bytes = checked.subarray(0, -4);
  if (!equalBytes(withChecksum(bytes), checked)) throw new Error("The address's checksum is wrong");
  if (bytes.length === LENGTH + 1 && bytes[0] === CLASSIC[0]) return { account: bytes.subarray(1) };

  const account = bytes.subarray(2, 22);
  const tag = bytes.subarray(23, 27);
  const reserved = bytes.subarray(27);
  const isKnown = bytes.length === 31 && equalBytes(bytes.subarray(0, 2), X_ADDRESS) && reserved.every((byte) => !byte);
  if (isKnown && bytes[22] === 0 && tag.every((byte) => !byte)) return { account };
  if (isKnown && bytes[22] === 1) return { account, tag: createView(tag).getUint32(0, true) };
  throw new Error('Not an XRP address');
}

const CLASSIC = Uint8Array.of(0);
/**
 * First bytes of an X-address. After them come the account, a byte that says whether there is a tag, the tag in
 * little-endian order, and four zero bytes.
 */
const X_ADDRESS = Uint8Array.of(0x05, 0x44);
