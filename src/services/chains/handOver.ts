/**
 * The road on which transactions leave the wallet. Each is recorded under the id that the network will know it by, before
 * it is handed over: whatever becomes of the answer or of the app, the history shows it, and nobody is led to pay again.
 */
import type { CoinId, SdkBuild, SdkTransaction } from '@wallet-sdk';
import { logError } from '@/config/logging';
import { sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { openEntries, paymentOf, renameEntry } from '@/wallet/journal';
import { walletSdk } from '@/wallet/sdk';
import { ERROR_TYPES, OperationError, refusalOf } from './errors';
import { gasOf } from './pending';
import { type Transaction, TransactionStatus } from './types';

const TRANSACTION = 'Transaction';

const database = () => openAccountsStore().db;
const find = (hash: string) => database().objectForKey<Transaction>(TRANSACTION, hash);

/** Whether the network has a transaction that left. If not, nobody knows: it may be on its way, and it may not. */
export const isTaken = ({ handOver }: Pick<Transaction, 'handOver'>) => handOver?.isTaken !== false;

interface Account {
  family: CoinId;
  address: string;
}

/** Runs an account's jobs one after another: each builds on what the one before has handed over. */
export const inTurn = <Result>({ family, address }: Account, job: () => Promise<Result>): Promise<Result> =>
  walletSdk.inTurn(family, address, job);

const pending = () => new OperationError(ERROR_TYPES.PENDING_TRANSACTIONS);
/** It couldn't be recorded: the next start would know nothing of it. */
const noRoom = (error: unknown) => {
  logError('pe_save_transaction_and_update_ui', error);
  throw new OperationError(ERROR_TYPES.NO_ROOM);
};
const departureOf = (record: Transaction) => ({ payment: paymentOf(record), note: record });

/**
 * Signs a transaction when it is the account's turn, and hands it over. Answers its record, which `describe` makes. Fails
 * when nothing has left, and only then.
 */
export async function handOver(
  account: Account,
  sign: () => Promise<SdkTransaction>,
  describe: (hash: string, signed: SdkTransaction) => Transaction,
): Promise<Transaction> {
  return inTurn(account, async () => {
    const signed = await sign();
    const record = describe(walletSdk.transactionID(signed.coin, signed), signed);
    const answer = await walletSdk.broadcast(signed.coin, signed, departureOf(record)).catch(noRoom);
    if (answer.outcome === 'pending') throw pending();
    if (answer.outcome === 'refused') throw answer.reason;
    watch();
    return find(record.hash) ?? record;
  });
}

/** The same for what the wallet SDK has yet to build. */
export const buildAndHandOver = (
  pin: string,
  account: Account,
  build: () => Promise<SdkBuild>,
  describe: (hash: string, signed: SdkTransaction) => Transaction,
): Promise<Transaction> =>
  handOver(
    account,
    async () => {
      const built = await build();
      if (!built.success) throw refusalOf(built);
      return walletSdk.signTransaction(pin, built);
    },
    describe,
  );

/**
 * Records a transaction that an exchange will hand over. Answers what to do with its answer. Fails when it mustn't be given
 * away.
 */
export async function entrust(signed: SdkTransaction, record: Transaction) {
  const left = await walletSdk.entrust(signed.coin, signed, departureOf(record)).catch(noRoom);
  if (!left) throw pending();
  watch();
  return {
    record: find(record.hash) ?? record,
    /** It will never be handed over. */
    drop: left.undo,
    rename: (named: Transaction) => renameEntry(record.hash, named),
  };
}

/** How a transfer of one's own stands on its chain: histories may be behind. */
export async function readStatus(family: CoinId, hash: string): Promise<TransactionStatus> {
  const entry = openEntries().find((one) => one.hash === hash);
  if (entry) await walletSdk.look(family, entry.handOver.address, hash);
  const { UNCONFIRMED, FAILED, SUCCEED } = TransactionStatus;
  const status = find(hash)?.status ?? UNCONFIRMED;
  if (entry || status !== UNCONFIRMED) return status;
  const found = await walletSdk.findTransaction(family, hash).catch(() => undefined);
  if (!found || found.block === null) return UNCONFIRMED;
  return found.isFailed ? FAILED : SUCCEED;
}

/** What only one transfer of an account can have. Nothing where transfers have no nonce. */
function placeOf(record: Transaction) {
  const nonce = gasOf(record)?.nonce ?? null;
  return nonce === null ? null : [record.family, record.fromAddress, nonce].join().toLowerCase();
}

/** Of several transfers with one nonce and sender only one gets into a block. Runs inside the caller's write block. */
export function failReplaced(mined: readonly Transaction[]) {
  const { UNCONFIRMED, FAILED } = TransactionStatus;
  const winners = new Map(mined.map((record) => [placeOf(record), record.hash]));
  for (const waiting of database().objectsWith<Transaction>(TRANSACTION, 'status', UNCONFIRMED).records) {
    const place = placeOf(waiting);
    const isReplaced = place !== null && winners.has(place) && winners.get(place) !== waiting.hash;
    if (isReplaced) database().update(waiting, { status: FAILED });
  }
}

// --- What waits for its block ---

/** Between two looks at what nobody answered for: the connection may be back any time. */
const PAUSES = { first: 5_000, longest: 30_000 };
/** Between two looks at everything else. */
const ROUND = 5 * 60_000;

let isWatching = false;

/** Goes on until each has ended. The connection may be back any time, and the history doesn't show them all. */
async function watch() {
  if (isWatching) return;
  isWatching = true;
  try {
    let sinceRound = 0;
    for (let pause = PAUSES.first; openEntries().length > 0; pause = Math.min(2 * pause, PAUSES.longest)) {
      await sleep(pause);
      sinceRound += pause;
      const isRound = sinceRound >= ROUND;
      if (isRound) sinceRound = 0;
      await lookAt(openEntries().filter(({ handOver }) => isRound || !handOver.isTaken));
    }
  } catch (error) {
    logError('pe_settle', error);
  }
  isWatching = false;
}

const lookAt = (entries: ReturnType<typeof openEntries>) =>
  Promise.all(
    entries.map(({ family, hash, handOver }) =>
      walletSdk.look(family, handOver.address, hash).catch((error) => logError('pe_settle', error)),
    ),
  );

/** After a start of the app, which may have ended in the middle of a hand-over, and long ago. */
export async function resumeHandOvers() {
  await lookAt(openEntries());
  watch();
}
