/** Turns the wallet back end's transactions into records as they are stored. */
import type { CoinId } from '@wallet-sdk';
import type { HistoryTransaction } from '../api/ApiClient';
import { type Transaction, TransactionType } from './types';

/** The back end writes the parts that a transaction doesn't have as empty records. */
const orNull = <Part extends object>(part: Part | null | undefined) =>
  part && Object.keys(part).length > 0 ? part : null;

export function readTransaction(transaction: HistoryTransaction, family: CoinId, askedId?: string | null): Transaction {
  const { assetId, type, btc, eth, trx, xrp, bnb, swap } = transaction;
  const smartContract = orNull(transaction.smartContract);
  return {
    ...transaction,
    assetId: (type === TransactionType.SMART_CONTRACT && !assetId && askedId) || assetId,
    smartContract: smartContract && {
      ...smartContract,
      internalTransactions: JSON.stringify(smartContract.internalTransactions ?? []),
    },
    family,
    btc: orNull(btc),
    eth: orNull(eth),
    trx: orNull(trx),
    xrp: orNull(xrp),
    bnb: orNull(bnb),
    swap: orNull(swap),
  };
}
