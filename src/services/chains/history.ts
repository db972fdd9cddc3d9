/** Converts transactions from the wallet's back end to the records that the wallet stores. */
import { CHAINS, type CoinId, TICKERS, type TickerOf } from '@wallet-sdk/coins';
import { removeBCHPrefix } from '@/utils/texts';
import type { HistoryTransaction } from '../api/ApiClient';
import { type Transaction, TransactionType, type TrxOptions } from './types';

/** Returns null for an empty object. The back end sends empty objects for the parts that a transaction doesn't have. */
const orNull = <Part extends object>(part: Part | null | undefined) =>
  part && Object.keys(part).length > 0 ? part : null;

type Votes = NonNullable<TrxOptions['voteList']>;

type UtxoName = Lowercase<TickerOf<'utxo'>>;
const UTXO_NAMES = TICKERS.filter((ticker) => CHAINS[ticker].kind === 'utxo').map(
  (ticker) => ticker.toLowerCase() as UtxoName,
);

/** Fields that have another name in the back end's answers than in the stored records. */
interface OtherNames extends Partial<Record<Exclude<UtxoName, 'btc'>, Transaction['btc']>> {
  trx?: (TrxOptions & { votesList?: Votes }) | null;
  bnb?: (NonNullable<Transaction['bnb']> & { fee?: number | null }) | null;
}

/**
 * Returns the fields that only transactions on UTXO chains have. The back end sends them under the coin's ticker, such
 * as `ltc`, but the wallet always stores them as `btc`.
 */
const bitcoinPart = (transaction: HistoryTransaction & OtherNames) =>
  UTXO_NAMES.map((name) => orNull(transaction[name])).find(Boolean) ?? null;

/**
 * Returns whether a transaction belongs to the address's history. A contract can pay the address in a call that
 * somebody else made. Then only the details of that call contain the address.
 */
export function concerns({ fromAddress, toAddress, smartContract }: HistoryTransaction, address: string): boolean {
  const named = [fromAddress, toAddress, JSON.stringify(smartContract ?? '')].join().toLowerCase();
  return (!fromAddress && !toAddress) || named.includes(removeBCHPrefix(address).toLowerCase());
}

export function readTransaction(
  transaction: HistoryTransaction & OtherNames,
  family: CoinId,
  askedId?: string | null,
): Transaction {
  const { assetId, type, precision, eth, xrp, swap } = transaction;
  const trx = orNull(transaction.trx);
  const bnb = orNull(transaction.bnb);
  const smartContract = orNull(transaction.smartContract);
  return {
    ...transaction,
    assetId: (type === TransactionType.SMART_CONTRACT && !assetId && askedId) || assetId,
    smartContract: smartContract && {
      ...smartContract,
      internalTransactions: JSON.stringify(smartContract.internalTransactions ?? []),
    },
    family,
    precision: Number.isInteger(precision) ? precision : null,
    btc: bitcoinPart(transaction),
    eth: orNull(eth),
    trx: trx && { ...trx, voteList: trx.voteList ?? trx.votesList },
    xrp: orNull(xrp),
    bnb: bnb && { ...bnb, fees: bnb.fees ?? bnb.fee ?? null },
    swap: orNull(swap),
    handOver: null,
  };
}
