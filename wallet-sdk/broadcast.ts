/**
 * Tracks each signed transaction from its first broadcast until it is mined or has failed. All transactions that the
 * wallet sends go through this module.
 *
 * | state      | the wallet                                      | ends as                       | the account's next payment         |
 * |------------|-------------------------------------------------|-------------------------------|------------------------------------|
 * | submitting | broadcasts it for the first time                | taken, refused or unanswered  | waits until that is over           |
 * | unanswered | broadcasts the same bytes again, for an hour    | taken or failed               | waits, usually up to ten minutes   |
 * | taken      | checks it, and broadcasts it again if it's gone | mined or failed               | builds on it                       |
 * | lost       | checks it and broadcasts it again, as before    | taken, failed or yielding     | replaces it                        |
 * | yielding   | checks it, but never broadcasts it again        | mined or failed               | builds on the one that replaced it |
 * | mined      | does nothing more                               |                               | doesn't have to wait               |
 * | failed     | does nothing more                               |                               | doesn't have to wait               |
 *
 * "Unanswered" means that no server could say whether the network got the transaction. "Taken" means that the network
 * accepted the transaction. "Lost" means that the network doesn't have the transaction when the next payment asks,
 * although it was taken before or has been unanswered for ten minutes. A lost transaction may still be mined.
 * "Yielding" means that another transaction replaces this one.
 *
 * While no server answers, the next payment keeps waiting, even after ten minutes. It then also waits for lost
 * transactions, and for those that were taken more than ten minutes ago.
 *
 * Two transactions conflict when they use the same nonce or spend the same UTXOs. The network can mine only one of
 * them. So a payment that replaces a lost one can never be paid in addition to it, even if a clock is wrong. TRON has
 * no nonces. There, a lost transaction can't be mined any more because it has expired.
 */
import type { Chain, Found, SignedTransaction } from './chain.ts';
import { WAITING } from './chain.ts';
import type { CoinId } from './coins.ts';
import { isRefusal } from './http.ts';
import { inTime } from './inTime.ts';
import type { Journal, Sent } from './journal.ts';

/** The result of a broadcast. */
export type BroadcastResult =
  | { outcome: 'taken'; txID: string; txid: string }
  /** The network doesn't have the transaction and never will. */
  | { outcome: 'refused'; txID: ''; txid: ''; reason: Error }
  /** The payment wasn't made. The user has to wait until an earlier transaction of the account is settled. */
  | { outcome: 'pending'; txID: ''; txid: '' }
  /** No server could say whether the transaction arrived, so the transaction may still be mined. */
  | { outcome: 'unknown'; id: string };

export interface BroadcastOptions<Note> {
  /** Asset, amount and receiver as one string, by which a repeated payment is recognised. */
  payment?: string;
  /** True for a transaction that replaces a pending one on purpose: the same payment at a higher fee. */
  isReplacing?: boolean;
  note?: Note;
}

const MINUTE = 60_000;
/**
 * A transaction younger than this, in milliseconds, is recent. If no server has replied to the broadcast of a recent
 * transaction, the transaction may still have reached the network. The account's next payment waits until that is
 * known.
 */
const RECENT = 10 * MINUTE;
/**
 * How long the wallet keeps broadcasting an unanswered transaction, in milliseconds. After that it stops, because the
 * user may have paid in another way by then, and would pay twice.
 */
const RESUBMIT_FOR = 60 * MINUTE;
/**
 * A server may lag behind the chain by almost this long, in milliseconds, and not find a transaction that is already
 * mined. So an expired transaction counts as failed only after servers haven't found it for this long.
 */
const MAX_SERVER_LAG = 5 * MINUTE;
/** Delays before the retries of a broadcast while the user waits for its result, in milliseconds. */
const RETRY_DELAYS = [1_000, 3_000, 6_000];
/**
 * How long the user waits for the result of a broadcast, in milliseconds. A lost request times out after 30 seconds,
 * which leaves time for a retry.
 */
const USER_TIMEOUT = 45_000;

const PENDING: BroadcastResult = { outcome: 'pending', txID: '', txid: '' };
const refused = (reason: Error): BroadcastResult => ({ outcome: 'refused', txID: '', txid: '', reason });
const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/**
 * Creates the object that broadcasts and tracks the transactions of one account. `address` is in the form that
 * `normalAddress` returns.
 */
export function createTracker<Note>(coin: CoinId, address: string, chain: Chain, journal: Journal<Note>) {
  /** Ids of the transactions whose first broadcast is still running. */
  const submitting = new Set<string>();
  /**
   * Journal keys of the transactions that the network didn't have when last asked. The account's next payment replaces
   * them.
   */
  const lost = new Set<string>();
  const refreshes = new Map<string, Promise<void>>();
  let turn: Promise<unknown> = Promise.resolve();

  const idOf = (signed: SignedTransaction) => chain.transactionId(signed);
  const isSubmitting = (one: Sent) => submitting.has(idOf(one));
  const isLost = ({ key }: Sent) => lost.has(key);

  /**
   * Returns the account's transactions from the journal. A time in the future was written while the device's clock was
   * wrong, and is set to now.
   */
  function list(): Sent[] {
    const now = Date.now();
    return journal.list(coin, address).map((one) => {
      if (one.time <= now) return one;
      journal.change(one.key, { time: now });
      return { ...one, time: now };
    });
  }
  const open = () => list().filter(({ state }) => state !== 'mined');

  const conflictsWith = (one: SignedTransaction, other: SignedTransaction) => {
    const usedByOther = chain.uses(other);
    return chain.uses(one).some((place) => usedByOther.includes(place));
  };
  /**
   * Returns whether another transaction replaces this one. A replacement that the network has lost doesn't count,
   * because this transaction may then be mined after all.
   */
  const isSuperseded = (one: Sent, all: readonly Sent[]) =>
    one.isYielding && all.some((other) => !other.isYielding && !isLost(other) && conflictsWith(one, other));

  // --- Requests to the network ---

  /**
   * Finds a transaction on the network. Resolves with false if the network doesn't have it, and with undefined if no
   * server answers.
   */
  const find = (signed: SignedTransaction): Promise<Found | false | undefined> =>
    chain.find(idOf(signed)).then(
      (found) => found ?? false,
      () => undefined,
    );

  /**
   * Finds out whether the network has a transaction although a server refused it, for example because the same bytes
   * came twice. Some chains can't find a transaction before it is mined. On these chains, only an unused nonce proves
   * that the network doesn't have the transaction. Without that proof, resolves with undefined.
   */
  async function findRefused(signed: SignedTransaction) {
    const found = await find(signed);
    if (found !== false || !chain.isUnused) return found;
    return (await chain.isUnused(signed).catch(() => false)) ? false : undefined;
  }

  /**
   * Broadcasts a transaction. Resolves with the error if that fails, and with undefined if the network took the
   * transaction.
   */
  const submit = (signed: SignedTransaction): Promise<unknown> =>
    chain.submit(signed).then(
      () => undefined,
      (error) => error,
    );

  const submitOrFind = async (signed: SignedTransaction) =>
    (await submit(signed)) === undefined ? WAITING : find(signed);

  const endingOf = (one: Sent) => chain.ending(one, address).catch(() => undefined);

  /**
   * Returns the time of the newest block, which serves to measure how long a transaction has been missing. The device's
   * clock can't do that, because the user may change the clock meanwhile.
   */
  const timeOfChain = async () => chain.now?.().catch(() => undefined);

  const ageOf = async (one: Sent): Promise<number | undefined> =>
    chain.age ? chain.age(one).catch(() => undefined) : Date.now() - one.time;

  // --- Changes of state ---

  function noteFound({ key }: Sent, { block, isFailed }: Found) {
    const one = open().find((candidate) => candidate.key === key);
    if (!one) return;
    lost.delete(key);
    // Once an exchange has accepted a swap, the journal stores the swap's transaction under the exchange's id. So a key
    // that isn't the transaction's own id proves that the exchange has answered.
    const isAnswered = one.state === 'taken' || isSubmitting(one) || key !== idOf(one);
    journal.change(key, { state: 'taken', missedAt: null, wasUnanswered: one.wasUnanswered || !isAnswered });
    if (block === null) return;
    journal.end(key, { state: 'mined', block, isFailed });
    for (const other of open()) if (other.key !== key && conflictsWith(other, one)) fail(other);
  }

  function fail({ key }: Sent) {
    lost.delete(key);
    journal.end(key, { state: 'failed' });
  }

  /**
   * Finds out what became of a transaction. If the network doesn't have it, broadcasts it again where the table at the
   * top of this file says so.
   */
  async function refreshNow(one: Sent) {
    const isOwn = !one.isEntrusted && !one.isYielding;
    const age = Date.now() - one.time;
    // A transaction that was taken less than a minute ago isn't broadcast again. Some servers can't find a transaction
    // before it is in a block, and would refuse the second copy because they have the first.
    const mayBroadcastAgain = isOwn && (one.state === 'taken' ? age >= MINUTE : age < RESUBMIT_FOR);
    // `endingOf` has to run before `find`. If `find` ran first, a transaction that is mined between the two requests
    // would seem to be missing for good.
    const ending = await endingOf(one);
    const time = ending === 'late' ? await timeOfChain() : undefined;
    const here = await find(one);
    const found = !here && mayBroadcastAgain && !ending ? await submitOrFind(one) : here;
    // The same transaction may have been broadcast again while these requests were running. Then the result of that
    // broadcast counts, and the result of this refresh is ignored.
    const now = open().find(({ key, time }) => key === one.key && time === one.time);
    if (!now || isSubmitting(now)) return;
    if (found) return noteFound(now, found);
    if (found === undefined || !ending) return;
    if (ending === 'replaced') return fail(now);
    const { missedAt } = now;
    if (time === undefined) return;
    if (missedAt === null || missedAt > time) journal.change(one.key, { missedAt: time });
    else if (time - missedAt >= MAX_SERVER_LAG) fail(now);
  }

  /**
   * Refreshes the state of a transaction. If a refresh of the same transaction is already running, waits for that one
   * instead of sending more requests.
   */
  function refresh(one: Sent): Promise<void> {
    const running = refreshes.get(one.key) ?? refreshNow(one).finally(() => refreshes.delete(one.key));
    refreshes.set(one.key, running);
    return running;
  }

  // --- Rules for the next payment ---

  /** Returns whether the account's next payment has to wait for this transaction. */
  async function isBlocking(one: Sent): Promise<boolean> {
    const age = await ageOf(one);
    const isYoung = age === undefined || age < RECENT;
    if (one.state === 'taken' && isYoung && !isLost(one)) return false;
    const found = await find(one);
    if (found) noteFound(one, found);
    if (found !== false) return !found;
    if ((await endingOf(one)) === 'replaced') {
      fail(one);
      return false;
    }
    if (one.state === 'unanswered' && isYoung) return true;
    lost.add(one.key);
    // The network took this transaction before and may take it again: `refresh` broadcasts it once more.
    if (one.state === 'taken') await refresh(one);
    return false;
  }

  /**
   * Returns whether the account's next payment has to wait. `nonce` is the nonce that the user chose for the payment,
   * if any. A payment with the nonce of a pending transaction replaces that transaction and never waits.
   */
  async function isBlocked(nonce?: string): Promise<boolean> {
    const others = open().filter((one) => !isSubmitting(one));
    if (nonce && others.some((one) => chain.uses(one).includes(nonce))) return false;
    const answers = await Promise.all(others.filter((one) => !isSuperseded(one, others)).map(isBlocking));
    return answers.includes(true);
  }

  /**
   * Returns whether a new transaction may be sent while the account's other transactions aren't mined yet.
   *
   * - The new transaction mustn't conflict with another one, unless that one is lost.
   * - If there are lost transactions, the new one has to conflict with at least one of them. Otherwise the lost and the
   *   new transaction could both be mined, and the user would pay twice.
   */
  function maySendBeside(signed: SignedTransaction, others: readonly Sent[]): boolean {
    const rivals = others.filter((one) => !isSuperseded(one, others) && conflictsWith(one, signed));
    const isFree = chain.uses(signed).length === 0 || !others.some(isLost);
    return rivals.every(isLost) && (isFree || rivals.length > 0);
  }

  /**
   * Returns whether the user may be repeating a payment by mistake. That is so if the same payment was unanswered at
   * first and has been found on the network since: the user may still believe that it was never made.
   */
  function isPaidAgain(payment: string): boolean {
    const isIt = (one: Sent) =>
      one.state !== 'unanswered' && one.wasUnanswered && [one.payment, one.listedPayment].includes(payment);
    const first = payment ? list().find(isIt) : undefined;
    // The new attempt is reported as pending, so the user looks at the history and finds the mined payment there. If
    // the user then pays the same again, that is on purpose, and is allowed.
    if (first?.state === 'mined') journal.change(first.key, { wasUnanswered: false });
    return first !== undefined;
  }

  /**
   * Records a transaction in the journal before it is broadcast. Resolves with undefined if the transaction has to wait
   * for another one. In the result, `isFirst` is true if these bytes were never broadcast before.
   */
  async function register(signed: SignedTransaction, broadcastOptions: BroadcastOptions<Note>, isEntrusted: boolean) {
    const { payment = '', note } = broadcastOptions;
    const id = idOf(signed);
    // A transaction that should replace another one, but conflicts with none, is treated like any other payment.
    const isReplacing = broadcastOptions.isReplacing === true && open().some((one) => conflictsWith(one, signed));
    if (!isReplacing && (await isBlocked())) return undefined;

    const all = open();
    const others = all.filter((one) => idOf(one) !== id);
    const before = all.find((one) => idOf(one) === id)?.state ?? journal.find(id);
    const isRepeated = before === 'unanswered' || before === 'failed';
    if (submitting.has(id) || (before && !isRepeated)) return undefined;
    if (!isReplacing && (!maySendBeside(signed, others) || isPaidAgain(payment))) return undefined;

    const { rawTX, signature } = signed;
    const sent: Sent = {
      key: id,
      rawTX,
      signature,
      payment,
      isEntrusted,
      state: 'unanswered',
      time: Date.now(),
      wasUnanswered: false,
      isYielding: false,
      missedAt: null,
    };
    submitting.add(id);
    const takeBack = await journal.add(coin, address, sent, note).catch((error) => {
      submitting.delete(id);
      throw error;
    });
    if (isEntrusted) submitting.delete(id);
    lost.delete(id);
    const yielding = others.filter((one) => !one.isYielding && conflictsWith(one, signed));
    for (const { key } of yielding) journal.change(key, { isYielding: true });
    return {
      isFirst: !isRepeated,
      /**
       * True if the transaction replaces a lost one. If the network refuses it, the result is "pending" instead of
       * "refused". Otherwise the user would believe that the lost payment has failed, and pay again although it may
       * still be mined.
       */
      isReplacingLost: !isReplacing && others.some(isLost),
      /**
       * Removes the transaction from the journal, because the network doesn't have it. The transactions that it was
       * meant to replace are tracked and broadcast again as before.
       */
      undo() {
        takeBack();
        for (const { key } of yielding) journal.change(key, { isYielding: false });
      },
    };
  }

  return {
    /**
     * Returns the transactions that the account's next transaction builds on, oldest first. The next transaction takes
     * the nonce after theirs and can spend their change.
     */
    sent(): readonly SignedTransaction[] {
      const all = list();
      const isKnown = ({ state, time }: Sent) => state !== 'mined' || Date.now() - time < RECENT;
      return all.filter((one) => isKnown(one) && !isLost(one) && !isSuperseded(one, all));
    },

    /** Returns the lost transactions, which the account's next transaction has to replace. */
    lost(): readonly SignedTransaction[] {
      const all = open();
      return all.filter((one) => isLost(one) && !isSuperseded(one, all));
    },

    isBlocked,

    /**
     * Runs `job` after all earlier jobs of the account have finished, because each transaction builds on the one
     * before.
     */
    inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
      const result = turn.then(job);
      turn = result.catch(() => {});
      return result;
    },

    /**
     * Broadcasts a newly signed transaction. Throws only if the journal can't store the transaction. In that case,
     * nothing was sent.
     */
    async broadcast(
      signed: SignedTransaction,
      broadcastOptions: BroadcastOptions<Note> = {},
    ): Promise<BroadcastResult> {
      const registered = await register(signed, broadcastOptions, false);
      if (!registered) return PENDING;
      const id = idOf(signed);
      let refusal: Error | undefined;
      const findOut = async () => {
        const failure = await submit(signed);
        // Only a refusal of the very first broadcast can mean that the network doesn't have the transaction. If the
        // same bytes were broadcast before without an answer, the network may refuse them because it has them already.
        refusal = registered.isFirst && isRefusal(failure) ? failure : undefined;
        let found = failure === undefined ? WAITING : await (refusal ? findRefused : find)(signed);
        for (const time of RETRY_DELAYS) {
          if (found || (refusal && found === false)) break;
          await pause(time);
          if (!submitting.has(id)) break;
          found = await (refusal ? findRefused : submitOrFind)(signed);
        }
        return found;
      };
      try {
        const finding = findOut();
        const foundInTime = await inTime(finding, USER_TIMEOUT);
        // After a refusal, some chains need a few blocks to prove that they don't have the transaction. The wallet
        // waits for this proof even if it takes longer than the timeout. Any other late result is found by `refresh`.
        const found = foundInTime === null && refusal ? await finding : (foundInTime ?? undefined);
        if (found) {
          journal.change(id, { state: 'taken' });
          const { block, isFailed } = found;
          if (block === null || !isFailed) return { outcome: 'taken', txID: id, txid: id };
          journal.end(id, { state: 'mined', block, isFailed });
          return refused(new Error('It failed in its block'));
        }
        if (!refusal || found === undefined) return { outcome: 'unknown', id };
        registered.undo();
        return registered.isReplacingLost ? PENDING : refused(refusal);
      } finally {
        submitting.delete(id);
      }
    },

    /**
     * Records a transaction that an exchange will broadcast instead of this wallet. Resolves with undefined if the
     * transaction has to wait for another one. In that case, the exchange mustn't get it.
     */
    async entrust(signed: SignedTransaction, broadcastOptions: BroadcastOptions<Note> = {}) {
      const registered = await register(signed, broadcastOptions, true);
      return registered && { undo: registered.undo };
    },

    /** Resolves with whether the network has a transaction, and with undefined if no server can say. */
    async isKnown(signed: SignedTransaction): Promise<boolean | undefined> {
      const found = await findRefused(signed);
      return found === undefined ? undefined : Boolean(found);
    },

    /**
     * Asks the network what became of a transaction that isn't mined yet, and updates its state in the journal. `key`
     * is the transaction's key there.
     */
    async refresh(key: string): Promise<void> {
      const one = open().find((candidate) => candidate.key === key);
      if (one && !isSubmitting(one)) await refresh(one);
    },
  };
}
