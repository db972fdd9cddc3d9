/** Reads what a TRON transaction does from its bytes, without asking a server. */
import type { SdkTransaction } from '@wallet-sdk';
import { TRON_CONTRACTS } from '@wallet-sdk/tron/contracts';
import { readTransaction, type TronRecord, type TronValue } from '@wallet-sdk/tron/reading';

/** Amounts are in base units. For TRX, that is sun. */
export interface TransactionDetails {
  hash: string;
  time: number;
  /** TRON's number for the type of the transaction. */
  contractType: number;
  ownerAddress?: string;
  toAddress?: string;
  amount?: number;
  frozenBalance?: number;
  frozenDuration?: number;
  votesList?: { voteAddress: string; voteCount: number }[];
  [field: string]: unknown;
}

/**
 * Returns what a transaction does. `transaction` is either the transaction in hexadecimal or the result of signing it.
 */
export async function getTransactionDetails(
  transaction: string | Pick<SdkTransaction, 'rawTX'>,
): Promise<TransactionDetails> {
  const { id, type, time, contract, memo } = readTransaction(
    typeof transaction === 'string' ? transaction : transaction.rawTX,
  );
  const { votes, ...fields } = readable(contract) as Record<string, unknown>;
  const [contractType] = TRON_CONTRACTS[type];
  const details = { hash: id, time, contractType, ...fields, ...(memo !== '' && { data: memo }) };
  return votes ? { ...details, votesList: votes as TransactionDetails['votesList'] } : details;
}

/**
 * Converts field names to camel case, as in the wallet's records, and big integers to numbers. An integer that is too
 * large for an exact number becomes text.
 */
function readable(value: TronValue | undefined): unknown {
  if (typeof value === 'bigint') return Number.isSafeInteger(Number(value)) ? Number(value) : String(value);
  if (Array.isArray(value)) return value.map(readable);
  if (typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value as TronRecord).map(([name, one]) => [camelCase(name), readable(one)]));
}

const camelCase = (name: string) => name.replace(/_(\w)/g, (_, letter) => letter.toUpperCase());
