/** Adds the votes that a TRON account has just sent to the votes that the indexer lists. */
import { hexToBytes } from '@noble/hashes/utils.js';
import { COIN } from '@wallet-sdk/coins';
import { buildTimeOf, TRANSACTION_LIFETIME } from '@wallet-sdk/tron/transaction';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { listedVotes, type TronAccount } from '../api/tronIndexer';
import { isTaken } from './broadcast';
import { type Transaction, TransactionStatus, TransactionType } from './types';

/** The indexer may be behind the chain by almost this long, in milliseconds. */
const MAX_INDEXER_LAG = 5 * 60_000;

/**
 * Transactions older than this by the phone's clock, in milliseconds, aren't looked at. All others are compared by the
 * chain's clock, because the phone's clock may be wrong by hours, and the user may change it between two votes.
 */
const DAY = 24 * 60 * 60_000;

/**
 * Returns whether the account's next vote has to build on this transaction, in case the indexer doesn't know yet what
 * the transaction did to the votes.
 */
function changesVotes(record: Transaction) {
  if (record.status === TransactionStatus.FAILED) return false;
  // A vote counts even if no server could say whether it arrived. If the next vote repeats votes that didn't arrive,
  // the account votes as the user wanted. If the next vote left out votes that did arrive, it would delete them.
  return record.type === TransactionType.VOTE || (record.type === TransactionType.UNFREEZE && isTaken(record));
}

/**
 * Returns when a transaction was built, and the latest time at which the indexer may not know it yet. Both by the
 * chain's clock.
 */
function timesOf({ handOver, timestamp }: Transaction) {
  // Once the chain's history has shown the transaction, the record has the time of its block. Until then, the
  // transaction may have been mined at any time before it expired.
  if (!handOver) return { time: timestamp, end: timestamp + MAX_INDEXER_LAG };
  const time = buildTimeOf(hexToBytes(handOver.rawTX));
  return { time, end: time + TRANSACTION_LIFETIME + MAX_INDEXER_LAG };
}

/**
 * Replaces the account's votes with those that it sent in the last minutes, if there are any. The indexer may be behind
 * and not have them yet, or not even know a new account. A new vote replaces all earlier ones, so the next vote would
 * delete those that are missing. Rejects if no node says what time it is on the chain, because the votes are unknown
 * then.
 */
export async function withLatestVotes(account: TronAccount): Promise<TronAccount> {
  const { address, details } = account;
  const [latest] = openAccountsStore()
    .db.objects('Transaction')
    .filtered('family == $0 AND fromAddress == $1 AND timestamp > $2', COIN.TRX, address, Date.now() - DAY)
    .records.filter(changesVotes)
    .map((record) => ({ ...timesOf(record), record }))
    // Two transactions that were built on the same block have the same time on the chain.
    .sort((one, other) => other.time - one.time || other.record.timestamp - one.record.timestamp);
  if (!latest || !listedVotes(account) || latest.end <= (await walletSdk.latestBlockTime())) return account;
  // Unfreezing can delete the votes. A node knows whether it did.
  const sent = latest.record.type === TransactionType.VOTE ? latest.record.trx?.voteList : undefined;
  const voteList = sent?.length
    ? Object.fromEntries(sent.map(({ voteAddress, amount }) => [voteAddress, amount]))
    : await walletSdk.votes(address);
  return { ...account, details: { ...details, voteList } };
}
