/**
 * Brings the stored history of an account up to date with the first page that its chain tells. Servers may be behind
 * others that were asked before, and leave gaps between their pages: what a page lacks may be there all the same, and
 * whoever misses a payment makes it again.
 */

import type { CoinId } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import type { Collection } from '@/platform/database';
import { failReplaced } from '@/services/chains/broadcast';
import { noteEmptyTransfers } from '@/services/chains/fakes';
import { SwapStatus, type Transaction, TransactionStatus, TransactionType } from '@/services/chains/types';
import { convertReadable } from '@/services/logged';
import { openAccountsStore } from '@/wallet/accountsStore';
import { isMined } from '@/wallet/journal';

/** Milliseconds after which a swap that nobody has heard of has failed. */
export const SWAP_PATIENCE = 3_600_000;

/** Of each asset of an account. More would make every look at the history slower. */
const MOST_STORED = 1000;

export const OF_ADDRESS = '(fromAddress CONTAINS[c] $0 OR toAddress CONTAINS[c] $0)';
const PENDING = '(block < 1 OR block == null)';

const TRANSACTION = 'Transaction';
const database = () => openAccountsStore().db;

interface FirstPage {
  family: CoinId;
  address: string;
  /** Null when its records are of every asset. */
  assetId: string | null;
  /** There are no further pages. */
  isWhole: boolean;
}

/** Answers what could be stored: one record that is incomplete must not hide the others. */
export function reconcile(fetched: readonly Transaction[], page: FirstPage): Transaction[] {
  const { family, address, assetId, isWhole } = page;
  const ofChain = database()
    .objects<Transaction>(TRANSACTION)
    .filtered(`${OF_ADDRESS} AND family == $1`, address, family);
  const stored = ofChain.filtered('assetId == $0', assetId ?? String(family));
  return database().write(() => {
    const mined = fetched.filter(isMined);
    const oldest = isWhole || mined.length === 0 ? 0 : Math.min(...mined.map(blockOf));
    deleteCovered(stored, mined, oldest, isWhole);
    const passed = endHandOvers(page, oldest);
    const save = (record: Transaction) => saveTold(record, stored);
    const kept = convertReadable(fetched, save, (error) => logError('syncTransactions_error', error));
    deleteRenamed(stored, kept);
    failOverdueSwaps(stored, kept);
    failReplaced(kept.filter(isMined));
    deleteReplaced(assetId ? stored : ofChain, kept);
    noteEmptyTransfers([...kept, ...passed]);
    database().delete(stored.filtered('block > 0').sorted('block', true).slice(MOST_STORED));
    return kept;
  });
}

const blockOf = ({ block }: Transaction) => block ?? 0;

function isMissingIn(kept: readonly Transaction[]) {
  const hashes = new Set(kept.map(({ hash }) => hash));
  return ({ hash }: Transaction) => !hashes.has(hash);
}

/** The chain's records take the place of the stored ones from the same blocks. What is in a later block isn't gone. */
function deleteCovered(
  stored: Collection<Transaction>,
  mined: readonly Transaction[],
  oldest: number,
  isWhole: boolean,
) {
  const start = Math.min(...mined.map(({ timestamp }) => timestamp));
  // Pages go by time, and blocks take some transactions later than others. One's own have the phone's time at first.
  const isDue = ({ timestamp, handOver }: Transaction) => isWhole || (timestamp > start && !handOver);
  const covered = stored.filtered('block > $0 AND block <= $1', oldest, Math.max(0, ...mined.map(blockOf)));
  database().delete(covered.records.filter(isDue));
}

/** One's own that the history has on a later page need nobody's care any more. Answers them. */
function endHandOvers({ family, address, assetId }: FirstPage, oldest: number) {
  const passed = database()
    .objectsWithAny<Transaction>(TRANSACTION, 'handOver')
    .filtered(`${OF_ADDRESS} AND family == $1 AND block > 0 AND block <= $2`, address, family, oldest)
    .records.filter((record) => !assetId || record.assetId === assetId);
  for (const record of passed) database().update(record, { handOver: null });
  return passed;
}

/** Answers the record that counts from now on. */
function saveTold(record: Transaction, stored: Collection<Transaction>): Transaction {
  const own = isMined(record) ? undefined : findOwn(record, stored);
  // A server that is behind others takes nothing out of its block.
  if (own && isMined(own) && (own.handOver || own.hash === record.hash)) return own;
  // One's own may get lost while it waits: it keeps what it takes to be handed over again, and its time.
  const { handOver, timestamp } = own?.handOver ? own : record;
  database().save<Transaction>(TRANSACTION, { ...record, handOver, timestamp });
  return record;
}

/** A swap may be stored under the name that the exchange had for it. */
function findOwn({ hash, swap }: Transaction, stored: Collection<Transaction>) {
  const sameHash = database().objectForKey<Transaction>(TRANSACTION, hash);
  if (sameHash || !swap?.broadcastId) return sameHash;
  return stored.records.find((one) => one.swap?.broadcastId === swap.broadcastId);
}

/** Swaps that the history tells under another name than the exchange did. */
function deleteRenamed(stored: Collection<Transaction>, kept: readonly Transaction[]) {
  const arrived = kept.flatMap(({ swap }) => swap?.broadcastId || []);
  database().delete(stored.filtered('swap.broadcastId IN $0', arrived).records.filter(isMissingIn(kept)));
}

function failOverdueSwaps(stored: Collection<Transaction>, kept: readonly Transaction[]) {
  // What was paid for, the exchange may still do.
  const isOverdue = ({ type, timestamp, swap, confirmations }: Transaction) =>
    type === TransactionType.SWAP &&
    swap?.status === SwapStatus.RUNNING &&
    confirmations === 0 &&
    timestamp + SWAP_PATIENCE < Date.now();
  for (const record of stored.filtered(PENDING).records.filter(isMissingIn(kept)).filter(isOverdue)) {
    const swap = record.swap && { ...record.swap, status: SwapStatus.FAILED };
    // Whoever is told so may want to pay it again.
    const handOver = record.handOver && { ...record.handOver, isTaken: false, wasUnanswered: true };
    database().update(record, { status: TransactionStatus.FAILED, block: -1, swap, handOver });
  }
}

/** What others sent, or another device, stands before all others while it waits: it is in a block by now, or replaced. */
function deleteReplaced(stored: Collection<Transaction>, kept: readonly Transaction[]) {
  const isOfOthers = ({ handOver, swap, status }: Transaction) =>
    !handOver && !swap && status === TransactionStatus.UNCONFIRMED;
  database().delete(stored.filtered(PENDING).records.filter(isOfOthers).filter(isMissingIn(kept)));
}
