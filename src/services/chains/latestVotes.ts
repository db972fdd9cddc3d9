/** Finds out how a TRON account votes. The indexer isn't enough, because it may be minutes behind the chain. */
import { hexToBytes } from '@noble/hashes/utils.js';
import { COIN } from '@wallet-sdk/coins';
import { inTime } from '@wallet-sdk/inTime';
import { expirationOf } from '@wallet-sdk/tron/transaction';
import { openAccountsStore } from '@/wallet/accountsStore';
import { isMined } from '@/wallet/journal';
import { walletSdk } from '@/wallet/sdk';
import { type TronAccount, votesOf } from '../api/tronIndexer';
import { TransactionStatus, TransactionType } from './types';

/** A node may be behind the chain by almost this long, in milliseconds. */
const MAX_NODE_LAG = 60_000;
const BLOCK_TIME = 3_000;

/** How long the wallet waits for a node if the votes are only shown, in milliseconds. */
const TIME_LIMIT = 5_000;

/**
 * Returns the account's latest vote, or undefined if there is none or if the account has unfrozen TRX since. Pending
 * transactions are the latest ones. The others are sorted by block, because the phone's clock may have been wrong.
 */
function findLatestVote(address: string) {
  const changes = openAccountsStore()
    .db.objects('Transaction')
    .filtered('fromAddress == $0 AND type IN $1', address, [TransactionType.VOTE, TransactionType.UNFREEZE])
    .filtered('status != $0', TransactionStatus.FAILED)
    .sorted([
      ['block', true],
      ['timestamp', true],
    ]).records;
  const latest = changes.find((record) => record.handOver && !isMined(record)) ?? changes.find(isMined);
  return latest?.type === TransactionType.VOTE ? latest : undefined;
}

/**
 * Returns the account's votes by representative. Rejects if no node answers, because they are unknown then. The wallet's
 * own latest vote counts until every node must know whether it was mined.
 */
async function fetchVotes(address: string): Promise<Record<string, number>> {
  const latest = findLatestVote(address);
  const sent = latest?.trx?.voteList;
  if (!latest || !sent?.length) return walletSdk.votes(address);
  const [reported, newest, found] = await Promise.all([
    walletSdk.votes(address),
    walletSdk.latestBlock(),
    isMined(latest) ? { block: latest.block, isFailed: false } : walletSdk.findTransaction(COIN.TRX, latest.hash),
  ]);
  // All times are those of the chain, because the phone's clock may be wrong. A vote that no block contains can still be
  // mined until it expires.
  const settledFor = found
    ? (newest.number - (found.block ?? newest.number)) * BLOCK_TIME
    : newest.time - expirationOf(hexToBytes(latest.handOver?.rawTX ?? ''));
  if (found?.isFailed || settledFor >= MAX_NODE_LAG) return reported;
  return Object.fromEntries(sent.map(({ voteAddress, amount }) => [voteAddress, amount]));
}

/**
 * Replaces the votes that the indexer lists by the account's current ones. A new vote replaces all earlier ones, so it
 * would delete those that are missing here. If the votes are only shown, those of the indexer stay if no node answers.
 */
export async function withLatestVotes(account: TronAccount, isOnlyShown: boolean): Promise<TronAccount> {
  const listed = votesOf(account);
  const votes = fetchVotes(account.address);
  const voteList = isOnlyShown ? ((await inTime(votes, TIME_LIMIT).catch(() => null)) ?? listed) : await votes;
  return { ...account, details: { ...account.details, voteList } };
}
