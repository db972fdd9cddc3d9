/**
 * The road on which transactions leave the wallet. Each is recorded under the id that the network will know it by, before
 * it is handed over: whatever becomes of the answer or of the app, the history shows it, and nobody is led to pay again.
 */
import type { CoinId, SdkBuild, SdkTransaction } from '@wallet-sdk';
import { logError } from '@/config/logging';
import { databasesStored } from '@/platform/database';
import { sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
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
export function inTurn<Result>({ family, address }: Account, job: () => Promise<Result>): Promise<Result> {
  rememberHandOvers();
  return walletSdk.inTurn(family, address, job);
}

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
    const record = await keepRecord(describe(walletSdk.transactionID(signed.coin, signed), signed), signed);
    const answer = await walletSdk.broadcast(signed.coin, signed);
    if (answer.outcome === 'refused') {
      dropRecord(record.hash);
      throw answer.reason;
    }
    if (answer.outcome === 'unknown') {
      if (answer.isRefused) changeHandOver(record.hash, { isRefused: true });
      askForUnanswered();
      return record;
    }
    noteTaken(record.hash);
    return { ...record, handOver: record.handOver && { ...record.handOver, isTaken: true } };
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

// --- Records ---

/** When this fails, nothing may leave: the next start would know nothing of it. */
export async function keepRecord(
  record: Transaction,
  signed: SdkTransaction,
  isEntrusted = false,
): Promise<Transaction> {
  // The same transfer once more, byte for byte: it would be paid once and told twice. Unless the network refused it.
  const before = find(record.hash);
  if (before && !before.handOver?.isRefused) throw new OperationError(ERROR_TYPES.PENDING_TRANSACTIONS);
  const { address, rawTX, signature } = signed;
  const kept = {
    ...record,
    // Without a sender it would be in nobody's history until the chain's own record comes.
    fromAddress: record.fromAddress || address,
    handOver: { address, rawTX, signature: signature ?? '', isTaken: false, isEntrusted, isRefused: false },
  };
  database().write(() => database().save<Transaction>(TRANSACTION, kept));
  try {
    await databasesStored();
  } catch {
    dropRecord(record.hash);
    throw new OperationError(ERROR_TYPES.NO_ROOM);
  }
  return kept;
}

/** What left stays out, whatever happens to its record. */
function changeRecord(hash: string, change: (record: Transaction) => void) {
  try {
    database().write(() => {
      const record = find(hash);
      if (record) change(record);
    });
  } catch (error) {
    logError('pe_save_transaction_and_update_ui', error, { hash });
  }
}

/** For one that is known by another id from now on. */
export const replaceRecord = (hash: string, record: Transaction) =>
  changeRecord(hash, (before) => {
    const handOver = before.handOver && { ...before.handOver, isTaken: true };
    database().delete(before);
    database().save<Transaction>(TRANSACTION, { ...record, handOver });
  });

export const dropRecord = (hash: string) => changeRecord(hash, (record) => database().delete(record));

const changeHandOver = (hash: string, changes: Partial<NonNullable<Transaction['handOver']>>) =>
  changeRecord(hash, (record) => {
    if (record.handOver) database().update(record, { handOver: { ...record.handOver, ...changes } });
    if (changes.isTaken) failReplaced([record]);
  });

const noteTaken = (hash: string) => changeHandOver(hash, { isTaken: true });

const nonceOf = (record: Transaction) => gasOf(record)?.nonce ?? null;

/** Of several transfers with one nonce and sender only one can count. Runs inside the caller's write block. */
export function failReplaced(transactions: readonly Transaction[]) {
  for (const transaction of transactions) {
    const nonce = nonceOf(transaction);
    if (nonce === null) continue;
    const { hash, family, fromAddress } = transaction;
    const others = database()
      .objects<Transaction>(TRANSACTION)
      .filtered(
        'family == $0 AND fromAddress ==[c] $1 AND status == $2 AND hash != $3',
        ...[family, fromAddress, TransactionStatus.UNCONFIRMED, hash],
      );
    for (const other of others.records.filter((candidate) => nonceOf(candidate) === nonce)) {
      database().update(other, { status: TransactionStatus.FAILED });
    }
  }
}

// --- What waits for its block ---

/** Indexers may be behind: earlier than this nobody is given up. */
const PATIENCE = 2 * 60_000;
/** Later on the network's word about an account is enough. */
const MEMORY = 10 * 60_000;
/** Between two questions while somebody waits for an answer. */
const PAUSES = { first: 5_000, longest: 30_000 };

const waiting = () =>
  database()
    .objects<Transaction>(TRANSACTION)
    .filtered('status == $0', TransactionStatus.UNCONFIRMED)
    .records.filter(({ block, handOver }) => handOver && !((block ?? 0) > 0));

const toSigned = ({ family, handOver }: Transaction) => ({ ...handOver, coin: family }) as unknown as SdkTransaction;

/**
 * Finds out what became of a transaction that isn't in a block, and hands it over once more when the network doesn't know
 * it. It has failed when its time is over, or when another one has used its number or its coins.
 */
async function settle(record: Transaction) {
  const { hash, family, timestamp, handOver } = record;
  const fate = await walletSdk.settle(family, toSigned(record), handOver ?? {});
  if (fate === 'taken') noteTaken(hash);
  const isOver = fate === 'over' && timestamp + PATIENCE < Date.now();
  if (fate !== 'refused' && !isOver) return;
  changeRecord(hash, (now) => {
    const isSame = now.timestamp === timestamp && now.status === TransactionStatus.UNCONFIRMED;
    if (isSame) database().update(now, { status: TransactionStatus.FAILED });
  });
}

/** Exchanges answer for what they were given, by rules of their own. */
async function settleThose(isWanted: (record: Transaction) => boolean) {
  const own = waiting().filter((record) => !record.handOver?.isEntrusted && isWanted(record));
  await Promise.all(own.map((record) => settle(record).catch((error) => logError('pe_settle', error))));
}

/** For what should be in a block by now. */
export const settleOverdue = () => settleThose(({ timestamp }) => timestamp + PATIENCE < Date.now());

const isUnanswered = ({ handOver }: Transaction) => handOver?.isTaken === false && !handOver.isEntrusted;
let isAsking = false;

/** Goes on until everything has been answered for: the connection may be back any time. */
async function askForUnanswered() {
  if (isAsking) return;
  isAsking = true;
  try {
    for (let pause = PAUSES.first; waiting().some(isUnanswered); pause = Math.min(2 * pause, PAUSES.longest)) {
      await sleep(pause);
      await settleThose(isUnanswered);
    }
  } catch (error) {
    logError('pe_settle', error);
  }
  isAsking = false;
}

let isRemembered = false;

/** Lets the account's next transactions be built on what was handed over before the app was started. */
function rememberHandOvers() {
  if (isRemembered) return;
  isRemembered = true;
  for (const record of waiting()) {
    const { family, timestamp, handOver } = record;
    if (handOver && (isUnanswered(record) || timestamp + MEMORY > Date.now())) {
      walletSdk.remember(family, toSigned(record), handOver);
    }
  }
}

/** After a start of the app, which may have ended in the middle of a hand-over. */
export function resumeHandOvers() {
  rememberHandOvers();
  askForUnanswered();
}
