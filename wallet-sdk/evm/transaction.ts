/**
 * Encodes (RLP) and signs Ethereum's legacy transactions. The chain's id is part of the signature, so that nobody can
 * repeat the transaction on another chain (EIP-155).
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { encodeEvmAddress } from '../addresses/accounts.ts';

export interface EvmTransaction {
  nonce: bigint;
  gasPrice: bigint;
  gasLimit: bigint;
  to: Uint8Array;
  value: bigint;
  data: Uint8Array;
  chainId: bigint;
}

/**
 * Encodes the bytes to sign: the transaction's six fields, the chain's id, and two empty fields in place of the
 * signature.
 */
export function encodeUnsigned(transaction: EvmTransaction): Uint8Array {
  return encodeList([...sixFields(transaction), numberBytes(transaction.chainId), EMPTY, EMPTY]);
}

export function decodeUnsigned(raw: Uint8Array): EvmTransaction {
  const fields = decodeList(raw);
  const transaction = { ...readFields(fields), chainId: bytesNumber(fields[6] ?? EMPTY) };
  if (bytesToHex(encodeUnsigned(transaction)) !== bytesToHex(raw)) throw new Error('Not an unsigned transaction');
  return transaction;
}

/** Decodes a transaction that this wallet has signed. */
export const decodeSigned = (raw: Uint8Array) => readFields(decodeList(raw));

function readFields([nonce, gasPrice, gasLimit, to, value, data]: Uint8Array[]) {
  if (!nonce || !gasPrice || !gasLimit || !to || !value || !data) throw new Error('Fields are missing');
  return {
    nonce: bytesNumber(nonce),
    gasPrice: bytesNumber(gasPrice),
    gasLimit: bytesNumber(gasLimit),
    to,
    value: bytesNumber(value),
    data,
  };
}

/** Returns the signed transaction as the network accepts it, and its signature: r, s and the parity. */
export function signTransaction(transaction: EvmTransaction, key: Uint8Array) {
  const { r, s, parity } = sign(encodeUnsigned(transaction), key);
  const v = transaction.chainId * 2n + 35n + BigInt(parity);
  return {
    raw: encodeList([
      ...sixFields(transaction),
      numberBytes(v),
      numberBytes(bytesNumber(r)),
      numberBytes(bytesNumber(s)),
    ]),
    signature: concatBytes(r, s, Uint8Array.of(parity)),
  };
}

export function sign(content: Uint8Array, key: Uint8Array) {
  const signature = secp256k1.sign(keccak_256(content), key, { prehash: false, format: 'recovered' });
  const [parity = 0] = signature;
  return { r: signature.subarray(1, 33), s: signature.subarray(33), parity };
}

/**
 * Returns the bytes that are signed for a message. The prefix keeps the signature from being valid for a transaction
 * (EIP-191).
 */
export const messageContent = (message: Uint8Array) =>
  concatBytes(utf8ToBytes(`\x19Ethereum Signed Message:\n${message.length}`), message);

/** Returns the address whose key signed the message. `signature` is r, s and the parity, in hexadecimal. */
export function messageSigner(message: Uint8Array, signature: string): string {
  const bytes = hexToBytes(signature.replace(/^0x/i, ''));
  const parity = (bytes[64] ?? 0) % 27;
  const recovered = concatBytes(Uint8Array.of(parity), bytes.subarray(0, 64));
  return encodeEvmAddress(
    secp256k1.recoverPublicKey(recovered, keccak_256(messageContent(message)), { prehash: false }),
  );
}

export const transactionId = (signed: Uint8Array): string => `0x${bytesToHex(keccak_256(signed))}`;

/**
 * Returns the lowest gas limit that the network accepts for a transaction with this data. This much gas is used before
 * any contract code runs.
 */
export function intrinsicGas(data: Uint8Array): bigint {
  return data.reduce((gas, byte) => gas + (byte === 0 ? 4n : 16n), 21_000n);
}

const EMPTY = new Uint8Array();

const sixFields = ({ nonce, gasPrice, gasLimit, to, value, data }: EvmTransaction) => [
  numberBytes(nonce),
  numberBytes(gasPrice),
  numberBytes(gasLimit),
  to,
  numberBytes(value),
  data,
];

/** Encodes a number in big-endian order without leading zeros. Zero becomes an empty array. */
function numberBytes(value: bigint): Uint8Array {
  const digits = value.toString(16);
  return value === 0n ? EMPTY : hexToBytes(digits.length % 2 ? `0${digits}` : digits);
}

const bytesNumber = (bytes: Uint8Array): bigint => (bytes.length ? BigInt(`0x${bytesToHex(bytes)}`) : 0n);

function encodeList(items: Uint8Array[]): Uint8Array {
  const strings = items.map((item) => {
    const [first = 0] = item;
    return item.length === 1 && first < 0x80 ? item : withLength(0x80, item);
  });
  return withLength(0xc0, concatBytes(...strings));
}

function withLength(kind: number, content: Uint8Array): Uint8Array {
  if (content.length < 56) return concatBytes(Uint8Array.of(kind + content.length), content);
  const length = numberBytes(BigInt(content.length));
  return concatBytes(Uint8Array.of(kind + 55 + length.length), length, content);
}

/**
 * Decodes a list of byte strings without checking its format. To check bytes from outside the wallet, encode the result
 * again and compare, as `decodeUnsigned` does.
 */
function decodeList(raw: Uint8Array): Uint8Array[] {
  const next = (at: number): [start: number, end: number] => {
    const first = raw[at] ?? 0;
    if (first < 0x80) return [at, at + 1];
    const short = first & 0x3f;
    if (short < 56) return [at + 1, at + 1 + short];
    const start = at + 1 + short - 55;
    return [start, start + Number(bytesNumber(raw.subarray(at + 1, start)))];
  };
  const items: Uint8Array[] = [];
  for (let at = next(0)[0]; at < raw.length; ) {
    const [start, end] = next(at);
    items.push(raw.subarray(start, end));
    at = end;
  }
  return items;
}
