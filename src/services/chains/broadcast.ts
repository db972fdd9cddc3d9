/**
 * Signs and broadcasts the wallet's transactions. Each one is stored in the history before it is broadcast, under the
 * id that the network will use. So the history shows it even if the server's answer is lost or the app is closed, and
 * the user doesn't pay again by mistake.
 */
import type { CoinId, SdkBuild, SdkTransaction } from '@wallet-sdk';
import { logError } from '@/config/logging';
import { sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { paymentOf, pendingEntries, renameEntry } from '@/wallet/journal';
import { walletSdk } from '@/wallet/sdk';
import { ERROR_TYPES, OperationError, refusalOf } from './errors';
import { gasOf } from './pending';
import { type Transaction, TransactionStatus } from './types';

const TRANSACTION = 'Transaction';

const database = () => openAccountsStore().db;
const find = (hash: string) => database().objectForKey(TRANSACTION, hash);

/**
 * Returns whether the network accepted a transaction. False means that no server could say whether the transaction
 * arrived, so it may still be mined.
 */
export const isTaken = ({ handOver }: Pick<Transaction, 'handOver'>) => handOver?.isTaken !== false;

interface Account {
  family: CoinId;
  address: string;
}

/**
 * Runs an account's jobs one after another, because each transaction depends on the nonce or the UTXOs that the
 * previous one used.
 */
export const inTurn = <Result>({ family, address }: Account, job: () => Promise<Result>): Promise<Result> =>
  walletSdk.inTurn(family, address, job);

const pending = () => new OperationError(ERROR_TYPES.PENDING_TRANSACTIONS);
/**
 * Logs that a transaction couldn't be stored on the device, and throws an error for the user. The transaction isn't
 * broadcast then, because after a restart the app wouldn't know about it.
 */
const notStored = (error: unknown) => {
  logError('pe_save_transaction_and_update_ui', error);
  throw new OperationError(ERROR_TYPES.NO_ROOM);
};
const broadcastOptionsOf = (record: Transaction) => ({ payment: paymentOf(record), note: record });

/**
 * Signs a transaction when it is the account's turn, stores it and broadcasts it. `describe` makes its record for the
 * history. Resolves with the stored record, also if no server could say whether the transaction arrived.
 *
 * Rejects only if this payment wasn't made. That alone doesn't mean that the user can safely try again. With the error
 * `PENDING_TRANSACTIONS`, an earlier payment of the account can still be mined. If both are the same payment, a user who
 * tries again may pay twice.
 */
export async function broadcast(
  account: Account,
  sign: () => Promise<SdkTransaction>,
  describe: (hash: string, signed: SdkTransaction) => Transaction,
): Promise<Transaction> {
  return inTurn(account, async () => {
    const signed = await sign();
    const record = describe(walletSdk.transactionID(signed.coin, signed), signed);
    const answer = await walletSdk.broadcast(signed.coin, signed, broadcastOptionsOf(record)).catch(notStored);
    if (answer.outcome === 'pending') throw pending();
    if (answer.outcome === 'refused') throw answer.reason;
    void watch();
    return find(record.hash) ?? record;
  });
}

/** Like `broadcast`, but has the wallet SDK build the transaction first. */
export const buildAndBroadcast = (
  pin: string,
  account: Account,
  build: () => Promise<SdkBuild>,
  describe: (hash: string, signed: SdkTransaction) => Transaction,
): Promise<Transaction> =>
  broadcast(
    account,
    async () => {
      const built = await build();
      if (!built.success) throw refusalOf(built);
      return walletSdk.signTransaction(pin, built);
    },
    describe,
  );

/**
 * Stores a transaction that an exchange will broadcast. Throws if the exchange mustn't get it, for example because the
 * outcome of an earlier payment is unknown. Resolves with the stored record and with functions that update it after the
 * exchange has answered.
 */
export async function entrust(signed: SdkTransaction, record: Transaction) {
  const registered = await walletSdk.entrust(signed.coin, signed, broadcastOptionsOf(record)).catch(notStored);
  if (!registered) throw pending();
  void watch();
  return {
    record: find(record.hash) ?? record,
    /** Deletes the record. Only for a transaction that will never be broadcast. */
    drop: registered.undo,
    rename: (named: Transaction) => renameEntry(record.hash, named),
  };
}

/**
 * Returns the status of a transfer that was sent from this wallet. Asks the chain itself, because the back end's
 * history may be behind.
 */
export async function readStatus(family: CoinId, hash: string): Promise<TransactionStatus> {
  const entry = pendingEntries().find((one) => one.hash === hash);
  if (entry) await walletSdk.refreshTransaction(family, entry.handOver.address, hash);
  const { UNCONFIRMED, FAILED, SUCCEED } = TransactionStatus;
  const status = find(hash)?.status ?? UNCONFIRMED;
  if (entry || status !== UNCONFIRMED) return status;
  const found = await walletSdk.findTransaction(family, hash).catch(() => undefined);
  if (!found || found.block === null) return UNCONFIRMED;
  return found.isFailed ? FAILED : SUCCEED;
}

/**
 * Returns a key made of the chain, sender and nonce. Only one transaction with the same key can be mined. Returns null
 * on chains without nonces.
 */
function nonceKeyOf(record: Transaction) {
  const nonce = gasOf(record)?.nonce ?? null;
  return nonce === null ? null : [record.family, record.fromAddress, nonce].join().toLowerCase();
}

/**
 * Marks pending transactions as failed if another one with the same sender and nonce was mined. Must be called inside a
 * write block of the database.
 */
export function failReplaced(mined: readonly Transaction[]) {
  const { UNCONFIRMED, FAILED } = TransactionStatus;
  const winners = new Map(mined.map((record) => [nonceKeyOf(record), record.hash]));
  for (const waiting of database().objectsWith(TRANSACTION, 'status', UNCONFIRMED).records) {
    const nonceKey = nonceKeyOf(waiting);
    const isReplaced = nonceKey !== null && winners.has(nonceKey) && winners.get(nonceKey) !== waiting.hash;
    if (isReplaced) database().update(waiting, { status: FAILED });
  }
}

// --- Transactions that aren't mined yet ---

/**
 * Delay in milliseconds before the wallet checks again whether a transaction has reached the network, if no server has
 * confirmed that. The delay doubles from `first` to `longest`. Even `longest` is short, because the connection may be
 * back at any time.
 */
const PAUSES = { first: 5_000, longest: 30_000 };
/** Delay in milliseconds before the wallet checks again whether an accepted transaction was mined. */
const ROUND = 5 * 60_000;

let isWatching = false;

/**
 * Refreshes the transactions sent from this wallet until each is mined or has failed. The chain's history alone isn't
 * enough, because it doesn't list all of them. Never rejects.
 */
async function watch() {
  if (isWatching) return;
  isWatching = true;
  try {
    let sinceRound = 0;
    for (let pause = PAUSES.first; pendingEntries().length > 0; pause = Math.min(2 * pause, PAUSES.longest)) {
      await sleep(pause);
      sinceRound += pause;
      const isRound = sinceRound >= ROUND;
      if (isRound) sinceRound = 0;
      await refreshAll(pendingEntries().filter(({ handOver }) => isRound || !handOver.isTaken));
    }
  } catch (error) {
    logError('pe_settle', error);
  }
  isWatching = false;
}

const refreshAll = (entries: ReturnType<typeof pendingEntries>) =>
  Promise.all(
    entries.map(({ family, hash, handOver }) =>
      walletSdk.refreshTransaction(family, handOver.address, hash).catch((error) => logError('pe_settle', error)),
    ),
  );

/**
 * Refreshes all transactions that weren't mined when the app was last closed, and continues to watch them until they
 * are. The app may have been closed during a broadcast, or a long time ago.
 */
export async function resumeBroadcasts() {
  await refreshAll(pendingEntries());
  void watch();
}
