/**
 * Reads signed TRON transactions with the library TronWeb. Doesn't use the wallet's own code, because a mistake in that
 * code would then go unnoticed.
 */
import { utils } from 'tronweb';
import { Refusal } from './refusal.ts';

/** Fields of all supported kinds of contracts. Addresses and texts are in hexadecimal. */
export interface TronContract {
  owner_address: string;
  to_address?: string;
  amount?: number;
  asset_name?: string;
  contract_address?: string;
  call_value?: number;
  data?: string;
  frozen_balance?: number;
  frozen_duration?: number;
  resource?: 'BANDWIDTH' | 'ENERGY';
  receiver_address?: string;
  votes?: { vote_address: string; vote_count: number }[];
}

interface RawData {
  contract: [{ type: string; parameter: { value: TronContract; type_url: string } }];
  ref_block_bytes: string;
  ref_block_hash: string;
  expiration: number;
  timestamp: number;
  fee_limit: number;
}

export interface TronTransaction {
  id: string;
  hex: string;
  signatures: string[];
  type: string;
  contract: TronContract;
  content: RawData;
  /** The number of bytes that the chain charges bandwidth for. */
  size: number;
}

interface Message {
  getRawData(): { serializeBinary(): Uint8Array } | undefined;
  getSignatureList_asU8(): Uint8Array[];
}
/** TronWeb keeps the classes for TRON's Protocol Buffers messages in this global variable. */
const messages = () =>
  (globalThis as unknown as { TronWebProto: { Transaction: { deserializeBinary(bytes: Uint8Array): Message } } })
    .TronWebProto;

const hexOf = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const unreadable = () =>
  new Refusal('class com.google.protobuf.InvalidProtocolBufferException : Protocol message had invalid wire type.');

/** Splits a signed transaction into its content and its signatures, all in hexadecimal. */
export function splitTransaction(hex: string): { hex: string; signatures: string[] } {
  try {
    const message = messages().Transaction.deserializeBinary(Buffer.from(hex, 'hex'));
    const raw = message.getRawData()?.serializeBinary() as Uint8Array;
    return { hex: hexOf(raw), signatures: message.getSignatureList_asU8().map(hexOf) };
  } catch {
    throw unreadable();
  }
}

export function readTransaction(hex: string, signatures: string[]): TronTransaction {
  const bytes = Buffer.from(hex, 'hex');
  const [, type = ''] = /type\.googleapis\.com\/protocol\.(\w+Contract)/.exec(bytes.toString('latin1')) ?? [];
  let content: RawData;
  try {
    content = utils.deserializeTx.deserializeTransaction(type, hex);
  } catch {
    throw unreadable();
  }
  const id = hexOf(Uint8Array.from(utils.crypto.SHA256([...bytes])));
  const resultSize = 64;
  const size = bytes.length + signatures.join('').length / 2 + resultSize;
  return { id, hex, signatures, type, contract: content.contract[0].parameter.value, content, size };
}

export function checkSignature({ id, signatures: [signature, ...more], contract }: TronTransaction) {
  let signer = '';
  try {
    if (signature && !more.length) signer = utils.crypto.ecRecover(id, signature);
  } catch {
    // `ecRecover` throws if no key could have made the signature. The signer stays empty then, so the transaction is
    // refused below.
  }
  if (signer.toLowerCase() !== contract.owner_address.toLowerCase()) {
    throw new Refusal('Validate signature error: the signature is not signed by the owner.', 'SIGERROR');
  }
}
