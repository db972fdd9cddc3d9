/**
 * What the wallet handed over, as its history holds it: a transaction's own record tells how it stands, also after the
 * app was started anew.
 */
import { type CoinId, type Journal, type Sent, tickerOf } from '@wallet-sdk';
import { normalAddress } from '@wallet-sdk/addresses';
import { logError } from '@/config/logging';
import { databasesStored } from '@/platform/database';
import type { Stored } from './accounts/schema';
import { SwapStatus, TransactionStatus, TransactionType } from './accounts/transactionCodes';
import { openAccountsStore } from './accountsStore';

type Entry = Stored<'Transaction'>;
type Leaving = Entry & { handOver: NonNullable<Entry['handOver']> };
type Payment = Pick<Entry, 'type' | 'assetId' | 'amount' | 'toAddress'>;

const TRANSACTION = 'Transaction';
const database = () => openAccountsStore().db;
const find = (key: string) => database().objectForKey<Entry>(TRANSACTION, key);
export const isMined = ({ block }: Pick<Entry, 'block'>) => (block ?? 0) > 0;

/** Who pays the same once more may mean the same payment. */
export const paymentOf = ({ type, assetId, amount, toAddress }: Payment) =>
  [type, assetId, amount, toAddress].join().toLowerCase();

/** A swap that failed because nobody heard of it can still be paid: the exchange has what was signed. */
const isOpen = (entry: Entry): entry is Leaving =>
  entry.handOver !== null &&
  (entry.status === TransactionStatus.UNCONFIRMED || isMined(entry) || entry.handOver.isEntrusted);

/** There are few among thousands, and each look at a balance asks for them. */
const allOpen = () => database().objectsWithAny<Entry>(TRANSACTION, 'handOver').records.filter(isOpen);

/** Of every account, what may still get into a block. */
export const openEntries = () => allOpen().filter((entry) => !isMined(entry));

function toSent(entry: Leaving): Sent {
  const { isTaken, address, ...handOver } = entry.handOver;
  return {
    ...handOver,
    key: entry.hash,
    state: isMined(entry) ? 'mined' : isTaken ? 'taken' : 'unanswered',
    time: entry.timestamp,
    payment: paymentOf(entry),
  };
}

/** What left stays out, whatever happens to its record. */
function write(key: string, change: (entry: Entry | undefined) => void) {
  try {
    database().write(() => change(find(key)));
  } catch (error) {
    logError('pe_save_transaction_and_update_ui', error, { hash: key });
  }
}

const changeEntry = (key: string, change: (entry: Leaving) => Partial<Entry>) =>
  write(key, (entry) => {
    if (entry && isOpen(entry)) database().update<Entry>(entry, change(entry));
  });

/** An exchange has it, and a name of its own for it. Whether the network has it, too, only the network tells. */
export const renameEntry = (key: string, note: object) =>
  write(key, (entry) => {
    if (entry) database().delete(entry);
    database().save<Entry>(TRANSACTION, { ...note, handOver: entry?.handOver ?? null });
  });

/** For one that nobody describes. */
const nameless = (family: CoinId): Partial<Entry> => ({
  ...{ family, assetId: String(family), assetName: tickerOf(family), type: TransactionType.SMART_CONTRACT, amount: 0 },
  ...{ status: TransactionStatus.UNCONFIRMED, confirmations: 0, toAddress: '' },
});

export const journal: Journal<object> = {
  list: (coin: CoinId, address) =>
    allOpen()
      .filter(({ family, handOver }) => family === coin && normalAddress(coin, handOver.address) === address)
      .map(toSent)
      .sort((one, other) => one.time - other.time),

  find(key) {
    const entry = find(key);
    if (!entry) return undefined;
    if (isMined(entry) || entry.status === TransactionStatus.SUCCEED) return 'ended';
    return entry.status === TransactionStatus.FAILED ? 'failed' : 'open';
  },

  async add(coin, address, { key, time, state, payment, ...handOver }, note) {
    const record: Partial<Entry> = note ?? nameless(coin);
    const before = find(key);
    const takeBack = () =>
      write(key, (entry) => {
        // Its history may know it by now.
        if (!entry || !isOpen(entry)) return;
        database().delete(entry);
        if (before) database().save<Entry>(TRANSACTION, before);
      });
    database().write(() => {
      // The same transfer once more: one record, with nothing left of the failure.
      if (before) database().delete(before);
      database().save<Entry>(TRANSACTION, {
        ...record,
        ...{ hash: key, timestamp: time, handOver: { ...handOver, address, isTaken: state !== 'unanswered' } },
        // Without a sender it would be in nobody's history until the chain's own record comes.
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

  change: (key, { time, state, payment, ...changes }) =>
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
      // What the exchange does for a deposit, it tells itself.
      const running = swap && handOver.isEntrusted ? { ...swap, status: SwapStatus.RUNNING } : swap;
      return { status, block: end.block, confirmations: 1, swap: running };
    }),
};
