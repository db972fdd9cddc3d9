/**
 * Decodes a transaction that somebody else built, such as a web page, so that the user sees what it does before
 * signing.
 *
 * Nodes ignore fields that they don't know, use the last one of repeated fields, and cut off numbers that are too long.
 * If the wallet decoded such bytes differently, an attacker could show the user one transfer and have another one
 * signed. So a transaction with any of these is refused.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { readableTronAddress } from '../addresses/accounts.ts';
import { decodeMessage } from '../protobuf.ts';
import { type Fields, type Kind, TRON_CONTRACTS, type TronContractName } from './contracts.ts';
import { TYPE_URL, transactionId } from './transaction.ts';

/** A decoded value: a number, a flag, an address in readable form, text, or bytes in hexadecimal. */
export type TronValue = bigint | boolean | string | TronValue[] | TronRecord;
/**
 * The decoded fields by name. Empty fields and zeros are left out, except for enum values (such as 0 for BANDWIDTH).
 */
export interface TronRecord {
  [name: string]: TronValue | undefined;
}

export interface ReadTransaction {
  id: string;
  type: TronContractName;
  /** The contract's fields, with the names that they have in `TRON_CONTRACTS`. */
  contract: TronRecord;
  /** Id of the account's permission that the transaction uses. 0 is the owner's permission. */
  permission: bigint;
  /** The most that a contract call may burn, in sun. */
  feeLimit: bigint;
  memo: string;
  /** When the transaction was built, in milliseconds since 1970. */
  time: number;
  /**
   * Returns whether the transaction's JSON form says the same as its bytes. Nodes and libraries call this form
   * `raw_data`.
   */
  agreesWith(rawData: unknown): boolean;
}

const NAMES: string[] = [];
for (const [name, [type]] of Object.entries(TRON_CONTRACTS)) NAMES[type] = name;

const transactionFields = (contract: Kind): Fields => ({
  ref_block_bytes: [1, 'bytes'],
  ref_block_num: [3, 'number'],
  ref_block_hash: [4, 'bytes'],
  expiration: [8, 'number'],
  data: [10, 'text'],
  contract: [
    11,
    {
      list: {
        record: {
          type: [1, { names: NAMES }],
          parameter: [2, { record: { type_url: [1, 'text'], value: [2, contract] } }],
          Permission_id: [5, 'short'],
        },
      },
    },
  ],
  timestamp: [14, 'number'],
  fee_limit: [18, 'sun'],
});

interface Transaction extends TronRecord {
  contract?: { type?: string; parameter?: { type_url?: string; value?: TronRecord }; Permission_id?: bigint }[];
  fee_limit?: bigint;
  timestamp?: bigint;
  data?: string;
}

const unreadable = () => new Error('Not a TRON transaction');

export function readTransaction(hex: string): ReadTransaction {
  const raw = hexToBytes(hex);
  const read = (contract: Kind) => readRecord(raw, transactionFields(contract)) as Transaction;

  const type = read('bytes').contract?.[0]?.type as TronContractName | undefined;
  if (!type) throw unreadable();
  const kind: Kind = { record: TRON_CONTRACTS[type][1] };
  const transaction = read(kind);
  const [contract, ...others] = transaction.contract ?? [];
  if (!contract || others.length || contract.parameter?.type_url !== TYPE_URL + type) throw unreadable();

  return {
    id: transactionId(raw),
    type,
    contract: contract.parameter.value ?? {},
    permission: contract.Permission_id ?? 0n,
    feeLimit: transaction.fee_limit ?? 0n,
    memo: transaction.data ?? '',
    time: Number(transaction.timestamp ?? 0n),
    agreesWith: (rawData) => agree(rawData, transaction, { record: transactionFields(kind) }),
  };
}

function readRecord(bytes: Uint8Array, fields: Fields): TronRecord {
  const found = decodeMessage(bytes);
  const record: TronRecord = {};
  for (const [name, [id, kind]] of Object.entries(fields)) {
    const values = found.get(id) ?? [];
    found.delete(id);
    if (typeof kind === 'object' && 'list' in kind) {
      if (values.length) record[name] = values.map((value) => readValue(value, kind.list) ?? '');
    } else {
      if (values.length > 1) throw unreadable();
      const value = readValue(values[0], kind);
      if (value !== undefined) record[name] = value;
    }
  }
  if (found.size) throw unreadable();
  return record;
}

const LIMITS: Partial<Record<string, bigint>> = { number: 2n ** 63n, sun: 2n ** 63n, short: 2n ** 31n, flag: 2n };

function readValue(value: bigint | Uint8Array = 0n, kind: Kind): TronValue | undefined {
  if (typeof kind === 'object' && 'names' in kind) {
    const name = typeof value === 'bigint' && kind.names[Number(value)];
    if (!name) throw unreadable();
    return name;
  }
  if (value === 0n) return undefined;
  if (typeof value === 'bigint') {
    if (typeof kind !== 'string' || value >= (LIMITS[kind] ?? 0n)) throw unreadable();
    return kind === 'flag' || value;
  }
  if (value.length === 0) return undefined;
  if (typeof kind === 'object' && 'record' in kind) return readRecord(value, kind.record);
  if (kind === 'address') return readAddress(value);
  if (kind === 'text') return readText(value);
  if (kind !== 'bytes' && kind !== 'unread') throw unreadable();
  return bytesToHex(value);
}

function readAddress(bytes: Uint8Array): string {
  const address = readableTronAddress(bytesToHex(bytes));
  if (!address.startsWith('T')) throw unreadable();
  return address;
}

/**
 * Decodes a name or a memo, which can be any bytes on the chain. Bytes that aren't valid text are returned in
 * hexadecimal.
 */
function readText(bytes: Uint8Array): string {
  const text = new TextDecoder().decode(bytes);
  const hex = bytesToHex(bytes);
  return bytesToHex(utf8ToBytes(text)) === hex ? text : `0x${hex}`;
}

/**
 * Returns whether a part of the transaction's JSON form says the same as the value decoded from its bytes. The JSON
 * form may contain addresses and text in hexadecimal.
 */
function agree(json: unknown, read: TronValue | undefined, kind: Kind): boolean {
  if (kind === 'unread') return true;
  if (typeof kind === 'object') {
    if ('names' in kind) {
      return [read, kind.names.indexOf(read as string)].includes((json || kind.names[0]) as string);
    }
    if ('list' in kind) {
      const items = json ?? [];
      const decodedItems = (read ?? []) as TronValue[];
      return (
        Array.isArray(items) &&
        items.length === decodedItems.length &&
        decodedItems.every((item, at) => agree(items[at], item, kind.list))
      );
    }
    if (!json && !read) return true;
    const fields = (json ?? {}) as Record<string, unknown>;
    const decodedFields = (read ?? {}) as TronRecord;
    const names = new Set([...Object.keys(fields), ...Object.keys(kind.record)]);
    return [...names].every((name) => agree(fields[name], decodedFields[name], kind.record[name]?.[1] ?? 'bytes'));
  }
  if (!json || (json === '0' && typeof read !== 'string')) return read === undefined;
  if (read === undefined) return false;
  if (typeof read === 'boolean') return json === read;
  // JSON numbers are exact to 16 digits only, so the decoded number is rounded in the same way.
  if (typeof read === 'bigint') return typeof json === 'number' ? json === Number(read) : String(json) === String(read);

  const shown = String(json);
  const decoded = read as string;
  const hex = shown.replace(/^0x/, '');
  if (kind === 'address') return readableTronAddress(hex) === decoded;
  return shown === decoded || hex.toLowerCase() === (kind === 'text' ? bytesToHex(utf8ToBytes(decoded)) : decoded);
}
