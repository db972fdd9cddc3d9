/** What a TRON transaction will do, read from its bytes: nobody else is asked. */
import type { SdkTransaction } from '@wallet-sdk';
import { TRON_CONTRACTS } from '@wallet-sdk/tron/contracts';
import { readTransaction, type TronRecord, type TronValue } from '@wallet-sdk/tron/reading';

/** Amounts as the chain counts them, TRX in sun. */
export interface TransactionDetails {
  hash: string;
  time: number;
  /** The chain's number of its kind. */
  contractType: number;
  ownerAddress?: string;
  toAddress?: string;
  amount?: number;
  frozenBalance?: number;
  frozenDuration?: number;
  votesList?: { voteAddress: string; voteCount: number }[];
  [field: string]: unknown;
}

/** `transaction` is one in hexadecimal, or one that was signed. */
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

/** With the names of the wallet's records, and numbers that can be counted with. */
function readable(value: TronValue | undefined): unknown {
  if (typeof value === 'bigint') return Number.isSafeInteger(Number(value)) ? Number(value) : String(value);
  if (Array.isArray(value)) return value.map(readable);
  if (typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value as TronRecord).map(([name, one]) => [camelCase(name), readable(one)]));
}

const camelCase = (name: string) => name.replace(/_(\w)/g, (_, letter) => letter.toUpperCase());
