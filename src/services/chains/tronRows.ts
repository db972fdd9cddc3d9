/** Converts records of TRON transactions to rows of the transaction lists. */
import { RUX_ADDRESS, SWAP_SMART_CONTRACT, ZEL_ADDRESS } from '@/config/tokens';
import { amountOrNothing, commonRow } from './transactionRows';
import { type Transaction, type TransactionRow, TransactionType } from './types';

const PRECISION = 6;

/**
 * A swap of RUX for ZEL is stored as a single record. The list of RUX shows it as a swap in which RUX goes out. All
 * other lists show it as a transfer in which ZEL comes in.
 */
function readSpecialSwap(record: Transaction, address: string, assetId?: string | null): Transaction {
  if (record.type !== TransactionType.SWAP_SPECIAL) return record;
  return assetId === RUX_ADDRESS
    ? {
        ...record,
        type: TransactionType.SWAP,
        assetId: RUX_ADDRESS,
        assetName: 'RUX',
        toAddress: SWAP_SMART_CONTRACT,
        fromAddress: address,
      }
    : {
        ...record,
        type: TransactionType.TRANSFER_ASSSET,
        assetId: ZEL_ADDRESS,
        assetName: 'ZEL',
        toAddress: address,
        fromAddress: SWAP_SMART_CONTRACT,
      };
}

const NAMED_TYPES: readonly TransactionType[] = [
  TransactionType.TRANSFER,
  TransactionType.TRANSFER_ASSSET,
  TransactionType.SWAP,
];

/** `assetId` is the asset whose transaction list the row is for. */
export function tronRow(stored: Transaction, address: string, assetId?: string | null): TransactionRow {
  const record = readSpecialSwap(stored, address, assetId);
  const { trx = null, smartContract } = record;
  return {
    ...commonRow(record, address, PRECISION),
    // The back end reports a vote for several representatives with all their addresses, separated by commas.
    to: record.toAddress.split(','),
    tokenName: NAMED_TYPES.includes(record.type) ? record.assetName : '',
    // The id of a token with a contract is the contract's address. Older tokens (TRC10) have a number as their id.
    contractAddress: Number.isNaN(Number(record.assetId)) && record.assetId !== 'TP' ? [record.assetId] : [],
    fees: {
      bandwidthUsed: amountOrNothing(trx?.bandwidth),
      energyUsed: amountOrNothing(trx?.energyUsed),
      trxBurned: amountOrNothing(trx?.trxBurned, ' TRX', PRECISION),
    },
    smartContract: smartContract && {
      ...smartContract,
      internalTransactions: JSON.parse(smartContract.internalTransactions || '[]'),
    },
    freeze: trx?.freeze ?? null,
    trx,
  };
}
