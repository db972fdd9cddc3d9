/**
 * Updates the stored history of an account with the first page of the history that the server returns. The response may
 * come from a server that is behind the others, so a payment that is missing on the page may exist all the same. Such
 * payments are kept, because a user who doesn't see a payment might make it again.
 */

import type { CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import type { Collection } from '@/platform/database';
import { failReplaced } from '@/services/chains/broadcast';
import { noteEmptyTransfers } from '@/services/chains/fakes';
import { isSwapOverdue } from '@/services/chains/swapTimeout';
import { SwapStatus, type Transaction, TransactionStatus, TransactionType } from '@/services/chains/types';
import { convertReadable } from '@/services/logged';
import type { Stored } from '@/wallet/accounts/schema';
import { openAccountsStore } from '@/wallet/accountsStore';
import { isMined } from '@/wallet/journal';

/**
 * The highest number of transactions that are stored for each asset of an account. More would slow down every refresh
 * of the history.
 */
const MAX_STORED = 1000;

export const OF_ADDRESS = '(fromAddress CONTAINS[c] $0 OR toAddress CONTAINS[c] $0)';
const PENDING = '(block < 1 OR block == null)';

const TRANSACTION = 'Transaction';
const database = () => openAccountsStore().db;

type StoredHistory = Collection<Stored<'Transaction'>>;

interface FirstPage {
  family: CoinId;
  address: string;
  /** The asset whose transactions the page contains, or null if it contains those of all assets. */
  assetId: string | null;
  /** True if this page contains the whole history. */
  isWhole: boolean;
}

/**
 * Updates the stored history with the first page of the server's history. Returns the transactions that could be saved:
 * an incomplete record is skipped, so that it doesn't prevent the others from being saved.
 */
export function reconcile(fetched: readonly Transaction[], page: FirstPage): Transaction[] {
  const { family, address, assetId, isWhole } = page;
  const ofChain = database().objects(TRANSACTION).filtered(`${OF_ADDRESS} AND family == $1`, address, family);
  const stored = ofChain.filtered('assetId == $0', assetId ?? String(family));
  return database().write(() => {
    const mined = fetched.filter(isMined);
    const oldest = isWhole || mined.length === 0 ? 0 : Math.min(...mined.map(blockOf));
    deleteCovered(stored, mined, oldest, isWhole);
    const settled = settleOldPayments(page, oldest);
    const save = (record: Transaction) => saveFetched(record, stored);
    const kept = convertReadable(fetched, save, (error) => logError('syncTransactions_error', error));
    deleteRenamed(stored, kept);
    failOverdueSwaps(stored, kept);
    failReplaced(kept.filter(isMined));
    deleteReplaced(assetId ? stored : ofChain, kept);
    noteEmptyTransfers([...kept, ...settled]);
    database().delete(stored.filtered('block > 0').sorted('block', true).slice(MAX_STORED));
    return kept;
  });
}

const blockOf = ({ block }: Transaction) => block ?? 0;

function isMissingIn(kept: readonly Transaction[]) {
  const hashes = new Set(kept.map(({ hash }) => hash));
  return ({ hash }: Transaction) => !hashes.has(hash);
}

/**
 * Deletes the stored transactions from the blocks that the page covers, because the page's records replace them.
 * Transactions in later blocks are kept, because the server may be behind.
 */
function deleteCovered(stored: StoredHistory, mined: readonly Transaction[], oldest: number, isWhole: boolean) {
  const start = Math.min(...mined.map(({ timestamp }) => timestamp));
  // The server sorts transactions by time, and a block may contain a transaction that is much older than the block.
  // Such a transaction is on a later page, so only transactions that are newer than the oldest one on this page are
  // deleted. Payments sent from this wallet have a `handOver` field. They are kept, because their time comes from the
  // phone's clock at first, which may be wrong.
  const isDue = ({ timestamp, handOver }: Transaction) => isWhole || (timestamp > start && !handOver);
  const covered = stored.filtered('block > $0 AND block <= $1', oldest, Math.max(0, ...mined.map(blockOf)));
  database().delete(covered.records.filter(isDue));
}

/**
 * Finds the payments sent from this wallet that were mined in block `oldest` or earlier, and returns them. `oldest` is
 * the oldest block on the first page, so these payments may not appear there any more. They are settled, so the data
 * for broadcasting them again (`handOver`) is deleted.
 */
function settleOldPayments({ family, address, assetId }: FirstPage, oldest: number) {
  const settled = database()
    .objectsWithAny(TRANSACTION, 'handOver')
    .filtered(`${OF_ADDRESS} AND family == $1 AND block > 0 AND block <= $2`, address, family, oldest)
    .records.filter((record) => !assetId || record.assetId === assetId);
  for (const record of settled) database().update(record, { handOver: null });
  return settled;
}

/**
 * Saves a transaction that the server has returned, and returns it. If the server is behind and the stored record is
 * newer, keeps the stored record and returns that one.
 */
function saveFetched(record: Transaction, stored: StoredHistory): Transaction {
  const own = isMined(record) ? undefined : findOwn(record, stored);
  // The stored record says that the transaction is mined, but the server still shows it as pending. So the server is
  // behind, and the stored record stays.
  if (own && isMined(own) && (own.handOver || own.hash === record.hash)) return own;
  // The network may still drop a pending payment. So a payment sent from this wallet keeps the data that is needed to
  // broadcast it again, and the time at which it was sent. It also keeps its votes, because the account's next vote has
  // to repeat them, and the server may not list them before the transaction is mined.
  const { handOver, timestamp, trx } = own?.handOver ? own : record;
  database().save(TRANSACTION, { ...record, handOver, timestamp, trx });
  return record;
}

/**
 * Finds the stored record of a transaction. The record of a swap may be stored under the id that the exchange gave the
 * swap, instead of the id of the transaction.
 */
function findOwn({ hash, swap }: Transaction, stored: StoredHistory) {
  const sameHash = database().objectForKey(TRANSACTION, hash);
  if (sameHash || !swap?.broadcastId) return sameHash;
  return stored.records.find((one) => one.swap?.broadcastId === swap.broadcastId);
}

/**
 * Deletes swap records stored under the id that the exchange gave them, if the fetched history page (`kept`) has the
 * same swaps under their transaction ids. Otherwise the history would show these swaps twice.
 */
function deleteRenamed(stored: StoredHistory, kept: readonly Transaction[]) {
  const arrived = kept.flatMap(({ swap }) => swap?.broadcastId || []);
  database().delete(stored.filtered('swap.broadcastId IN $0', arrived).records.filter(isMissingIn(kept)));
}

function failOverdueSwaps(stored: StoredHistory, kept: readonly Transaction[]) {
  const isDue = (record: Transaction) =>
    record.type === TransactionType.SWAP && isSwapOverdue(record, record.confirmations > 0);
  for (const record of stored.filtered(PENDING).records.filter(isMissingIn(kept)).filter(isDue)) {
    const swap = record.swap && { ...record.swap, status: SwapStatus.FAILED };
    // The user sees that the swap has failed, and may pay again. The deposit is marked as unanswered, so that the
    // wallet prevents a double payment if the exchange broadcasts the deposit after all.
    const handOver = record.handOver && { ...record.handOver, isTaken: false, wasUnanswered: true };
    database().update(record, { status: TransactionStatus.FAILED, block: -1, swap, handOver });
  }
}

/**
 * Deletes pending transactions that the page doesn't contain, unless they were sent from this wallet. Servers list
 * pending transactions before all others. So a transaction that is missing on the first page isn't pending any more: it
 * was mined or replaced.
 */
function deleteReplaced(stored: StoredHistory, kept: readonly Transaction[]) {
  const isOfOthers = ({ handOver, swap, status }: Transaction) =>
    !handOver && !swap && status === TransactionStatus.UNCONFIRMED;
  database().delete(stored.filtered(PENDING).records.filter(isOfOthers).filter(isMissingIn(kept)));
}
