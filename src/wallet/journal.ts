/**
 * The journal of the transactions that this wallet has sent (`wallet-sdk/broadcast.ts` describes their states). Each
 * transaction is stored in its record in the history, so that its state survives a restart of the app. The field
 * `handOver` of a record contains what is needed to broadcast the transaction again.
 */
import { type CoinId, type Journal, type Sent, tickerOf } from '@wallet-sdk';
import { normalAddress } from '@wallet-sdk/addresses';
import { logError } from '@/config/logging';
import { type DataFor, databasesStored } from '@/platform/database';
import type { Stored } from './accounts/schema';
import { SwapStatus, TransactionStatus, TransactionType } from './accounts/transactionCodes';
import { openAccountsStore } from './accountsStore';

type Entry = Stored<'Transaction'>;
type SentEntry = Entry & { handOver: NonNullable<Entry['handOver']> };
type Payment = Pick<Entry, 'type' | 'assetId' | 'amount' | 'toAddress'>;

const TRANSACTION = 'Transaction';
const database = () => openAccountsStore().db;
const find = (key: string) => database().objectForKey(TRANSACTION, key);
export const isMined = ({ block }: Pick<Entry, 'block'>) => (block ?? 0) > 0;

/**
 * Returns the asset, amount and receiver as one string. Two transactions with the same string may be the same payment,
 * repeated by mistake.
 */
export const paymentOf = ({ type, assetId, amount, toAddress }: Payment) =>
  [type, assetId, amount, toAddress].join().toLowerCase();

/**
 * Whether the journal still tracks a transaction. If no server has reported a swap for an hour, the swap is shown as
 * failed, but is still tracked: the exchange has the signed transaction and may broadcast it.
 */
const isTracked = (entry: Entry): entry is SentEntry =>
  entry.handOver !== null &&
  (entry.status === TransactionStatus.UNCONFIRMED || isMined(entry) || entry.handOver.isEntrusted);

/**
 * Returns all transactions that the journal still tracks. Every refresh of a balance needs them, so they are found by
 * an index instead of a search through thousands of records.
 */
const trackedEntries = () => database().objectsWithAny(TRANSACTION, 'handOver').records.filter(isTracked);

/** Returns the transactions of all accounts that aren't mined yet but may still be mined. */
export const pendingEntries = () => trackedEntries().filter((entry) => !isMined(entry));

function toSent(entry: SentEntry): Sent {
  const { isTaken, address, ...handOver } = entry.handOver;
  return {
    ...handOver,
    key: entry.hash,
    state: isMined(entry) ? 'mined' : isTaken ? 'taken' : 'unanswered',
    time: entry.timestamp,
    // Older versions of the app didn't store the payment.
    payment: handOver.payment || paymentOf(entry),
    // The server describes all calls of a contract that transfer nothing alike, so these may be different operations. A
    // transaction that has failed in its block has paid nothing either.
    listedPayment: entry.amount && entry.status !== TransactionStatus.FAILED ? paymentOf(entry) : undefined,
  };
}

/**
 * Changes a record. Logs an error instead of throwing it: the transaction has been sent already, so a record that can't
 * be updated mustn't look like a failed payment.
 */
function write(key: string, change: (entry: Entry | undefined) => void) {
  try {
    database().write(() => change(find(key)));
  } catch (error) {
    logError('pe_save_transaction_and_update_ui', error, { hash: key });
  }
}

const changeEntry = (key: string, change: (entry: SentEntry) => DataFor<Entry>) =>
  write(key, (entry) => {
    if (entry && isTracked(entry)) database().update<Entry>(entry, change(entry));
  });

/**
 * Replaces the record of a swap once the exchange has accepted the swap and given it an id. The new record has this id.
 * The broadcast state is kept, because the exchange's answer doesn't prove that the network has the transaction.
 */
export const renameEntry = (key: string, note: DataFor<Entry>) =>
  write(key, (entry) => {
    if (entry) database().delete(entry);
    database().save(TRANSACTION, { ...note, handOver: entry?.handOver ?? null });
  });

/** Returns a record for a transaction that was sent without a description for the history. */
const undescribedEntry = (family: CoinId): DataFor<Entry> => ({
  family,
  assetId: String(family),
  assetName: tickerOf(family),
  type: TransactionType.SMART_CONTRACT,
  amount: 0,
  status: TransactionStatus.UNCONFIRMED,
  confirmations: 0,
  toAddress: '',
});

export const journal: Journal<DataFor<Entry>> = {
  list: (coin: CoinId, address) =>
    trackedEntries()
      .filter(({ family, handOver }) => family === coin && normalAddress(coin, handOver.address) === address)
      .map(toSent)
      .sort((one, other) => one.time - other.time),

  find(key) {
    const entry = find(key);
    if (!entry) return undefined;
    if (isMined(entry) || entry.status === TransactionStatus.SUCCEED) return 'ended';
    return entry.status === TransactionStatus.FAILED ? 'failed' : 'open';
  },

  async add(coin, address, { key, time, state, ...handOver }, note) {
    const record = note ?? undescribedEntry(coin);
    const before = find(key);
    const takeBack = () =>
      write(key, (entry) => {
        // If the account's history has shown in the meantime that the transaction is settled, its record stays.
        if (!entry || !isTracked(entry)) return;
        database().delete(entry);
        if (before) database().save(TRANSACTION, before);
      });
    database().write(() => {
      // If there is an old record, the same transaction was broadcast before and failed. The old record is deleted
      // first, because saving would keep those of its fields that the new record doesn't set, such as the failed state
      // of a swap.
      if (before) database().delete(before);
      database().save(TRANSACTION, {
        ...record,
        hash: key,
        timestamp: time,
        handOver: { ...handOver, address, isTaken: state !== 'unanswered' },
        // An account's history contains the records that have its address as sender or receiver. Without a sender, this
        // transaction would be missing there until the chain's own record arrives.
        fromAddress: record.fromAddress || address,
      });
    });
    try {
      await databasesStored();
    } catch (error) {
      takeBack();
      throw error;
    }
    return takeBack;
  },

  change: (key, { time, state, ...changes }) =>
    changeEntry(key, ({ handOver, timestamp }) => ({
      timestamp: time ?? timestamp,
      handOver: { ...handOver, ...changes, isTaken: state ? state !== 'unanswered' : handOver.isTaken },
    })),

  end: (key, end) =>
    changeEntry(key, ({ swap, handOver }) => {
      if (end.state === 'failed') {
        const failedSwap = swap && { ...swap, status: SwapStatus.FAILED };
        return { status: TransactionStatus.FAILED, swap: failedSwap, handOver: null };
      }
      const status = end.isFailed ? TransactionStatus.FAILED : TransactionStatus.SUCCEED;
      // A mined deposit doesn't mean that the swap is complete. The swap stays in progress until the exchange reports
      // its result.
      const running = swap && handOver.isEntrusted ? { ...swap, status: SwapStatus.RUNNING } : swap;
      return { status, block: end.block, confirmations: 1, swap: running };
    }),
};
