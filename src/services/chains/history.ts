/** Turns the wallet back end's transactions into records as they are stored. */
import { CHAINS, type CoinId, TICKERS, type TickerOf } from '@wallet-sdk/coins';
import { removeBCHPrefix } from '@/utils/texts';
import type { HistoryTransaction } from '../api/ApiClient';
import { type Transaction, TransactionType, type TrxOptions } from './types';

/** The back end writes the parts that a transaction doesn't have as empty records. */
const orNull = <Part extends object>(part: Part | null | undefined) =>
  part && Object.keys(part).length > 0 ? part : null;

type Votes = NonNullable<TrxOptions['voteList']>;

type UtxoName = Lowercase<TickerOf<'utxo'>>;
const UTXO_NAMES = TICKERS.filter((ticker) => CHAINS[ticker].kind === 'utxo').map(
  (ticker) => ticker.toLowerCase() as UtxoName,
);

/** The back end has names of its own for some of what is stored. */
interface OtherNames extends Partial<Record<Exclude<UtxoName, 'btc'>, Transaction['btc']>> {
  trx?: (TrxOptions & { votesList?: Votes }) | null;
  bnb?: (NonNullable<Transaction['bnb']> & { fee?: number | null }) | null;
}

/** All chains of Bitcoin's kind are stored alike. */
const bitcoinPart = (transaction: HistoryTransaction & OtherNames) =>
  UTXO_NAMES.map((name) => orNull(transaction[name])).find(Boolean) ?? null;

/** Contracts pay people in calls that others make: only the parts of such a call name the address. */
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
  const [trx, bnb] = [orNull(transaction.trx), orNull(transaction.bnb)];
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
