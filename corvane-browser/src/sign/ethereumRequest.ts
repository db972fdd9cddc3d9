/**
 * Reads what an Ethereum page wants signed. Throws if a request could be understood in two ways, so that the user sees
 * exactly what is signed.
 */
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { toChecksumAddress } from '@wallet-sdk/addresses/accounts';
import { readTypedData, type TypedMessage } from '@wallet-sdk/evm/typedData';
import type { DappRequest } from '../types';
import { ethereumMessage, LONGEST_MESSAGE } from './messages';

/** Ethereum's main net. Requests for other chains are refused. */
const CHAIN_ID = 1n;
/** The gas limit of a transfer that calls no contract. */
const TRANSFER_GAS = 21_000n;

export interface PageTransaction {
  /** The recipient's address, with upper and lower case as its checksum requires. */
  to: string;
  value: bigint;
  gas: bigint;
  /** Hexadecimal, without "0x". */
  data: string;
}

export interface PageMessage {
  /** The text to be signed. For typed data, this is its JSON. */
  text: string;
  /** Undefined for plain text. */
  typed?: TypedMessage;
}

export function readTransaction({ params, data }: DappRequest): PageTransaction {
  const call = (params?.[0] ?? {}) as Record<string, unknown>;
  if (call.chainId !== undefined && quantity(call.chainId) !== CHAIN_ID) throw new Error('This is another chain');
  return {
    to: toChecksumAddress(String(call.to)),
    value: quantity(call.value) ?? 0n,
    gas: quantity(call.gas) ?? TRANSFER_GAS,
    data: callData([data, call.data, call.input]),
  };
}

/**
 * Reads a number, which pages write in hexadecimal. Returns undefined if the value is missing, and throws if it can't
 * be read.
 */
function quantity(value: unknown): bigint | undefined {
  if (value === undefined || value === null || value === '') return undefined;
  if (!/^0x[\da-f]{1,64}$/i.test(String(value))) throw new Error('This is no number');
  return BigInt(String(value));
}

/**
 * Returns the data of a contract call. Pages pass the data as `data` or `input`. Throws if a page passes both and they
 * differ.
 */
function callData(values: unknown[]): string {
  const [data = '', ...others] = new Set(values.filter(Boolean).map((value) => String(value).toLowerCase()));
  if (others.length || !/^(0x([\da-f]{2})*)?$/.test(data)) throw new Error("The contract's data can't be read");
  return data.slice(2);
}

export function readMessageRequest({ data }: DappRequest): PageMessage {
  const text = typeof data === 'object' ? JSON.stringify(data) : data;
  if (typeof text !== 'string' || ethereumMessage(text).length > LONGEST_MESSAGE) throw new Error('This is no message');
  const typed = readTypedData(text);
  if (typeof data === 'object' && !typed) throw new Error('This is no message');
  const chain = typed?.domain.find(({ name }) => name === 'chainId')?.value;
  if (chain !== undefined && chain !== String(CHAIN_ID)) throw new Error('This is another chain');
  return { text, typed };
}

/**
 * Prepares a message that the page wants signed as plain text. If the text looks like typed data, it is converted to
 * hexadecimal, so that it isn't signed as typed data.
 */
export function plainMessage(data: unknown): unknown {
  const isStructured = typeof data === 'string' && /^\s*\{/.test(data);
  return isStructured ? `0x${bytesToHex(utf8ToBytes(data))}` : data;
}
