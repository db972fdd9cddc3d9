/**
 * The life of a signed transfer, from its hand-over to its end. Everybody who moves one asks here.
 *
 * | state      | the wallet                                     | ends                          | the account's next payment |
 * |------------|------------------------------------------------|-------------------------------|----------------------------|
 * | leaving    | its first hand-over; nobody else touches it    | taken, refused or unanswered  | waits its turn             |
 * | unanswered | hands over the same bytes again, for an hour   | taken or failed               | waits, for ten minutes     |
 * | taken      | asks for it, and hands over again what is lost | mined or failed               | is built on it             |
 * | lost       | goes on as before: it may still get through    | found, failed or yielding     | takes its place            |
 * | yielding   | asks for it, and hands it over no more         | mined or failed               | is built on its successor  |
 * | mined      | nothing                                        |                               | is free                    |
 * | failed     | nothing                                        |                               | is free                    |
 *
 * Lost is what the network doesn't have when the next payment asks: it was taken once, or unanswered for ten minutes. What
 * another one has taken the place of is yielding.
 *
 * A transfer's place is what only one can use: its number in the account, or the coins that it spends. Two with one place
 * can't both be paid: that, and no clock, keeps a payment that seemed lost from being made twice.
 */
import type { Chain, Found, SignedTransaction } from './chain.ts';
import { WAITING } from './chain.ts';
import type { CoinId } from './coins.ts';
import { isRefusal } from './http.ts';
import { inTime } from './inTime.ts';
import type { Journal, Sent } from './journal.ts';

/** What became of a transfer that was handed over. */
export type HandOver =
  | { outcome: 'taken'; txID: string; txid: string }
  /** The network doesn't have it, and never will. */
  | { outcome: 'refused'; txID: ''; txid: ''; reason: Error }
  /** Nothing has left: first another one of the account has to get its answer. */
  | { outcome: 'pending'; txID: ''; txid: '' }
  /** Nobody knows: it may be on its way. */
  | { outcome: 'unknown'; id: string };

export interface Departure<Note> {
  /** Asset, amount and receiver in one text. */
  payment?: string;
  /** It is meant to take the place of one that waits: the same payment at a higher fee. */
  isReplacing?: boolean;
  note?: Note;
}

const MINUTE = 60_000;
/** Until then an answer may still come, and the account's next payment waits for it. */
const RECENT = 10 * MINUTE;
/** So long the bytes of an unanswered one are handed over again. Its user may have paid otherwise by then. */
const RESUBMIT_FOR = 60 * MINUTE;
/** Servers may be behind by a little less. */
const MAX_SERVER_LAG = 5 * MINUTE;
/** Before each further attempt, while the user waits for an answer. */
const RETRY_DELAYS = [1_000, 3_000, 6_000];
/** So long the user waits for a silent network: a request that is lost takes 30 seconds, and the next one arrives. */
const USER_TIMEOUT = 45_000;

const PENDING: HandOver = { outcome: 'pending', txID: '', txid: '' };
const refused = (reason: Error): HandOver => ({ outcome: 'refused', txID: '', txid: '', reason });
const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** The transfers of one account. `address` is written as the chain writes it. */
export function createAccount<Note>(coin: CoinId, address: string, chain: Chain, journal: Journal<Note>) {
  /** Ids of those whose first hand-over is under way. */
  const submitting = new Set<string>();
  /** Keys of those that the network didn't have when it was last asked: the next payment takes their places. */
  const lost = new Set<string>();
  const refreshes = new Map<string, Promise<void>>();
  let turn: Promise<unknown> = Promise.resolve();

  const idOf = (signed: SignedTransaction) => chain.transactionId(signed);
  const isSubmitting = (one: Sent) => submitting.has(idOf(one));
  const isLost = ({ key }: Sent) => lost.has(key);

  /** A time that is still to come is that of a clock that was wrong. */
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
    const places = chain.uses(other);
    return chain.uses(one).some((place) => places.includes(place));
  };
  /** Whether another one keeps it from being paid. */
  const isSuperseded = (one: Sent, all: readonly Sent[]) =>
    one.isYielding && all.some((other) => !other.isYielding && !isLost(other) && conflictsWith(one, other));

  // --- What the network tells ---

  /** False when it doesn't have it, nothing when nobody tells. */
  const find = (signed: SignedTransaction): Promise<Found | false | undefined> =>
    chain.find(idOf(signed)).then(
      (found) => found ?? false,
      () => undefined,
    );

  /** The same for what it refused. Some know a transfer only once it is mined: what they can't find they may have. */
  async function findRefused(signed: SignedTransaction) {
    const found = await find(signed);
    if (found !== false || !chain.isUnused) return found;
    return (await chain.isUnused(signed).catch(() => false)) ? false : undefined;
  }

  /** Why it wasn't taken, unless it was. */
  const submit = (signed: SignedTransaction): Promise<unknown> =>
    chain.submit(signed).then(
      () => undefined,
      (error) => error,
    );

  const submitOrFind = async (signed: SignedTransaction) =>
    (await submit(signed)) === undefined ? WAITING : find(signed);

  const endingOf = (one: Sent) => chain.ending(one, address).catch(() => undefined);

  /** Between two looks the phone's clock may have been set. */
  const timeOfChain = async () => chain.now?.().catch(() => undefined);

  const ageOf = async (one: Sent): Promise<number | undefined> =>
    chain.age ? chain.age(one).catch(() => undefined) : Date.now() - one.time;

  // --- What ends a state ---

  function noteFound({ key }: Sent, { block, isFailed }: Found) {
    const one = open().find((candidate) => candidate.key === key);
    if (!one) return;
    lost.delete(key);
    // An exchange that gave it a name has answered.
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

  /** Asks what became of a transfer, and hands it over again where the table says so. */
  async function refreshNow(one: Sent) {
    const isOwn = !one.isEntrusted && !one.isYielding;
    const age = Date.now() - one.time;
    // Some can't find one until it is in a block, which takes a moment, and refuse it for being there.
    const isHandedOver = isOwn && (one.state === 'taken' ? age >= MINUTE : age < RESUBMIT_FOR);
    // First this, then whether the network has it: it may get there in between.
    const ending = await endingOf(one);
    const time = ending === 'late' ? await timeOfChain() : undefined;
    const here = await find(one);
    const found = !here && isHandedOver && !ending ? await submitOrFind(one) : here;
    // Handed over anew meanwhile, byte for byte, it is another's business.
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

  /** One request at a time. */
  function refresh(one: Sent): Promise<void> {
    const running = refreshes.get(one.key) ?? refreshNow(one).finally(() => refreshes.delete(one.key));
    refreshes.set(one.key, running);
    return running;
  }

  // --- What the next payment may do ---

  /** Whether it has to wait for this one. */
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
    // It may be taken again.
    if (one.state === 'taken') await refresh(one);
    return false;
  }

  /** Whether the account's next payment has to wait. A number of its own that one waits with replaces that one: it doesn't. */
  async function isBlocked(number?: string): Promise<boolean> {
    const others = open().filter((one) => !isSubmitting(one));
    if (number && others.some((one) => chain.uses(one).includes(number))) return false;
    const answers = await Promise.all(others.filter((one) => !isSuperseded(one, others)).map(isBlocking));
    return answers.includes(true);
  }

  /** Whether a new transfer has the place of a lost one, if there is any, and of no other. */
  function isFitting(signed: SignedTransaction, others: readonly Sent[]): boolean {
    const rivals = others.filter((one) => !isSuperseded(one, others) && conflictsWith(one, signed));
    const isFree = chain.uses(signed).length === 0 || !others.some(isLost);
    return rivals.every(isLost) && (isFree || rivals.length > 0);
  }

  /** Whether it was paid already, which its user can't know yet. */
  function isPaidAgain(payment: string): boolean {
    const isIt = (one: Sent) => one.state !== 'unanswered' && one.wasUnanswered && one.payment === payment;
    const first = payment ? list().find(isIt) : undefined;
    // Whoever is told to wait looks at the history, which shows this one by then.
    if (first?.state === 'mined') journal.change(first.key, { wasUnanswered: false });
    return first !== undefined;
  }

  /**
   * Notes a transfer that leaves now. Answers those whose places it takes, and whether the same bytes left before; nothing
   * when it has to wait.
   */
  async function register(signed: SignedTransaction, departure: Departure<Note>, isEntrusted: boolean) {
    const { payment = '', note } = departure;
    const id = idOf(signed);
    // With a number that none of them has it is a payment like any other.
    const isReplacing = departure.isReplacing === true && open().some((one) => conflictsWith(one, signed));
    if (!isReplacing && (await isBlocked())) return undefined;

    const all = open();
    const others = all.filter((one) => idOf(one) !== id);
    const before = all.find((one) => idOf(one) === id)?.state ?? journal.find(id);
    const isOnceMore = before === 'unanswered' || before === 'failed';
    if (submitting.has(id) || (before && !isOnceMore)) return undefined;
    if (!isReplacing && (!isFitting(signed, others) || isPaidAgain(payment))) return undefined;

    const { rawTX, signature } = signed;
    const sent: Sent = {
      ...{ key: id, rawTX, signature, payment, isEntrusted, state: 'unanswered', time: Date.now() },
      ...{ wasUnanswered: false, isYielding: false, missedAt: null },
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
      isFirst: !isOnceMore,
      /** It has to be refused in a way that nobody takes for the end of the payment that was lost. */
      isTakingPlace: !isReplacing && others.some(isLost),
      /** It never left, and the others go on as before. */
      undo() {
        takeBack();
        for (const { key } of yielding) journal.change(key, { isYielding: false });
      },
    };
  }

  return {
    /** What the next transfer is built on, oldest first. */
    sent(): readonly SignedTransaction[] {
      const all = list();
      const isKnown = ({ state, time }: Sent) => state !== 'mined' || Date.now() - time < RECENT;
      return all.filter((one) => isKnown(one) && !isLost(one) && !isSuperseded(one, all));
    },

    /** Whose places the next transfer takes. */
    lost(): readonly SignedTransaction[] {
      const all = open();
      return all.filter((one) => isLost(one) && !isSuperseded(one, all));
    },

    isHeldUp: isBlocked,

    /** Runs the account's jobs one after another: each builds on what the one before has handed over. */
    inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
      const result = turn.then(job);
      turn = result.catch(() => {});
      return result;
    },

    /** For the first time. Fails when it can't be noted, and only then: nothing has left. */
    async broadcast(signed: SignedTransaction, departure: Departure<Note> = {}): Promise<HandOver> {
      const left = await register(signed, departure, false);
      if (!left) return PENDING;
      const id = idOf(signed);
      let refusal: Error | undefined;
      const findOut = async () => {
        const failure = await submit(signed);
        // Only the first refusal proves anything: who wasn't answered may be refused for what the network has by now.
        refusal = left.isFirst && isRefusal(failure) ? failure : undefined;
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
        const inAttention = await inTime(finding, USER_TIMEOUT);
        // Whether a refusal is the last word takes a few blocks on some chains. What else comes later, `look` finds out.
        const found = inAttention === null && refusal ? await finding : (inAttention ?? undefined);
        if (found) {
          journal.change(id, { state: 'taken' });
          const { block, isFailed } = found;
          if (block === null || !isFailed) return { outcome: 'taken', txID: id, txid: id };
          journal.end(id, { state: 'mined', block, isFailed });
          return refused(new Error('It failed in its block'));
        }
        if (!refusal || found === undefined) return { outcome: 'unknown', id };
        left.undo();
        return left.isTakingPlace ? PENDING : refused(refusal);
      } finally {
        submitting.delete(id);
      }
    },

    /** For one that somebody else hands over, such as an exchange. Answers whether they may be given it. */
    async entrust(signed: SignedTransaction, departure: Departure<Note> = {}) {
      const left = await register(signed, departure, true);
      return left && { undo: left.undo };
    },

    /** Whether the network has it. Nothing when nobody can tell. */
    async isKnown(signed: SignedTransaction): Promise<boolean | undefined> {
      const found = await findRefused(signed);
      return found === undefined ? undefined : Boolean(found);
    },

    /** Finds out what became of an open one. */
    async refresh(key: string): Promise<void> {
      const one = open().find((candidate) => candidate.key === key);
      if (one && !isSubmitting(one)) await refresh(one);
    },
  };
}
