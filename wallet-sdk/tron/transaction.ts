/** Encodes and signs TRON transactions, and signs messages. */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { decodeMessage, encodeMessage, type Value } from '../protobuf.ts';
import type { MessageOptions } from '../types.ts';
import { type FieldOf, TRON_CONTRACTS, type TronContractName } from './contracts.ts';

export type ContractFields<Name extends TronContractName> = { [Field in FieldOf<Name>]?: Value | Value[] };

const VOTE = { representative: 1, count: 2 };
const TRANSACTION = { blockNumber: 1, blockHash: 4, expiration: 8, contract: 11, time: 14, feeLimit: 18 };
const CONTRACT = { type: 1, parameter: 2 };
const ANY = { typeUrl: 1, value: 2 };
const SIGNED = { transaction: 1, signature: 2 };
export const TYPE_URL = 'type.googleapis.com/protocol.';

/**
 * How long the network accepts a transaction after it was built, in milliseconds. Because of this limit, a transfer
 * that seemed lost can't be mined later, after the user has paid again.
 */
const TRANSACTION_LIFETIME = 5 * 60_000;

export interface Block {
  /** In hexadecimal. Begins with the block's number. */
  id: string;
  number: number;
  /** Milliseconds since 1970. */
  time: number;
}

export function encodeTransaction<Name extends TronContractName>(
  name: Name,
  contract: ContractFields<Name>,
  feeLimit: bigint,
  block: Block,
): Uint8Array {
  const [type, fields] = TRON_CONTRACTS[name];
  const schema = Object.fromEntries(Object.entries(fields).map(([field, [id]]) => [field, id]));
  const parameter = encodeMessage(ANY, { typeUrl: TYPE_URL + name, value: encodeMessage(schema, contract) });
  const blockId = hexToBytes(block.id);
  return encodeMessage(TRANSACTION, {
    blockNumber: blockId.subarray(6, 8),
    blockHash: blockId.subarray(8, 16),
    expiration: block.time + TRANSACTION_LIFETIME,
    contract: encodeMessage(CONTRACT, { type, parameter }),
    // The time makes each transaction unique. Without it, two transfers of the same amount to the same address would be
    // the same transaction.
    time: Date.now(),
    feeLimit,
  });
}

export const encodeVote = (representative: Uint8Array, count: bigint) => encodeMessage(VOTE, { representative, count });

/**
 * Throws if the bytes aren't a valid transaction. A valid one contains a single contract of any type, refers to a
 * block, and has an expiry time.
 */
export function checkTransaction(raw: Uint8Array): void {
  const transaction = decodeMessage(raw);
  const contracts = transaction.get(TRANSACTION.contract) ?? [];
  const [parameter] = decodeMessage(asBytes(contracts[0])).get(CONTRACT.parameter) ?? [];
  const [typeUrl, value] = [ANY.typeUrl, ANY.value].map((id) =>
    asBytes(decodeMessage(asBytes(parameter)).get(id)?.[0]),
  );
  const isWhole =
    contracts.length === 1 &&
    new TextDecoder().decode(typeUrl).startsWith(TYPE_URL) &&
    decodeMessage(asBytes(value)).size > 0 &&
    asBytes(transaction.get(TRANSACTION.blockNumber)?.[0]).length === 2 &&
    asBytes(transaction.get(TRANSACTION.blockHash)?.[0]).length === 8 &&
    transaction.has(TRANSACTION.expiration);
  if (!isWhole) throw new Error('Not a TRON transaction');
}

function asBytes(value: bigint | Uint8Array | undefined): Uint8Array {
  if (!(value instanceof Uint8Array)) throw new Error('Not a TRON transaction');
  return value;
}

/** Returns a transaction's expiry time, in milliseconds since 1970. No later block can contain the transaction. */
export const expirationOf = (raw: Uint8Array) => Number(decodeMessage(raw).get(TRANSACTION.expiration)?.[0]);

/** Returns when a transaction was built, by the chain's clock. In milliseconds since 1970. */
export const buildTimeOf = (raw: Uint8Array) => expirationOf(raw) - TRANSACTION_LIFETIME;

export const transactionId = (raw: Uint8Array) => bytesToHex(sha256(raw));

export const signTransaction = (raw: Uint8Array, key: Uint8Array) => sign(sha256(raw), key);

/** Encodes a transaction and its signature in the form that nodes accept. */
export const encodeSigned = (transaction: Uint8Array, signature: Uint8Array) =>
  encodeMessage(SIGNED, { transaction, signature });

/**
 * TRON's older libraries write 32 into the prefix of a signed message, however long the message is. Web pages check
 * signatures with these libraries.
 */
const OLD_LENGTH = 32;

export function signMessage(message: Uint8Array, key: Uint8Array, { version }: MessageOptions = {}) {
  const length = version === 2 ? message.length : OLD_LENGTH;
  return sign(keccak_256(concatBytes(utf8ToBytes(`\x19TRON Signed Message:\n${length}`), message)), key);
}

/**
 * Prefix of a user configuration before it is signed. Web pages can ask for the signature of any message, but messages
 * have another prefix. So no page can get a signature with which it could replace the configuration.
 */
const CONFIGS_PREFIX = utf8ToBytes('\x19Pelora User Configuration:\n');

export const signConfigs = (configs: string, key: Uint8Array) =>
  `0x${bytesToHex(sign(keccak_256(concatBytes(CONFIGS_PREFIX, utf8ToBytes(configs))), key))}`;

function sign(digest: Uint8Array, key: Uint8Array): Uint8Array {
  const signature = secp256k1.sign(digest, key, { prehash: false, format: 'recovered' });
  const recovery = signature.subarray(0, 1);
  return concatBytes(
    signature.subarray(1),
    recovery.map((value) => 27 + value),
  );
}
