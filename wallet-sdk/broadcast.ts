/**
 * The way of signed transactions to their networks. Answers get lost, and nodes and indexers are behind: so each account
 * remembers for some minutes what it handed over, and builds the next transaction on that.
 */
import type { Chain, SignedTransaction } from './chain.ts';
import { isRefusal } from './http.ts';

/** What became of a transaction that was handed over for the first time. */
export type HandOver =
  | { outcome: 'taken'; txID: string; txid: string }
  /** The network doesn't have it, and never will. */
  | { outcome: 'refused'; txID: ''; txid: ''; reason: Error }
  /**
   * Nobody knows: it may be on its way. Who pays once more may pay twice. With `isRefused` the network refused it, but
   * nobody told whether it has it all the same: it mustn't be handed over again.
   */
  | { outcome: 'unknown'; id: string; isRefused: boolean };

/**
 * "refused": the network said no, and doesn't have it. "over": it can't be taken any more, and the network doesn't have it;
 * an indexer that is behind says so too early.
 */
export type Fate = 'taken' | 'unknown' | 'refused' | 'over';

/** What is known of a transaction that left. */
export interface SentState {
  isTaken?: boolean;
  /** Somebody else hands it over, such as an exchange. This wallet only asks for it. */
  isEntrusted?: boolean;
  /** The network refused it. It is only asked for: unless the network has it all the same, it has failed. */
  isRefused?: boolean;
}

interface Sent extends SignedTransaction, SentState {
  id: string;
  time: number;
}

/** Afterwards the network's word counts alone. Transactions with an end of their own have reached it by then. */
const MEMORY = 10 * 60_000;
/** Before each further attempt, while the user waits for an answer. */
const PAUSES = [1_000, 3_000, 6_000];

const pause = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** `chain` is that of the account in every operation below. */
export function createAccountMemory(address: string) {
  let memory: Sent[] = [];
  let turn: Promise<unknown> = Promise.resolve();

  const recent = () => {
    memory = memory.filter(({ time }) => Date.now() - time < MEMORY);
    return memory;
  };
  const find = (id: string) => recent().find((one) => one.id === id);
  const forget = (id: string) => {
    memory = memory.filter((one) => one.id !== id);
  };

  const noteTaken = (id: string) => {
    const own = find(id);
    if (own) own.isTaken = true;
  };

  function remember(chain: Chain, signed: SignedTransaction, state: SentState = {}) {
    const id = chain.transactionId(signed);
    const { rawTX, signature } = signed;
    const { isTaken, isEntrusted, isRefused } = state;
    memory = [
      ...recent().filter((one) => one.id !== id),
      { rawTX, signature, id, time: Date.now(), isTaken, isEntrusted, isRefused },
    ];
    return id;
  }

  /** Whether the network has it; nothing when nobody tells. */
  const lookUp = (chain: Chain, id: string) => chain.knows(id).catch(() => undefined);

  /** Whether what can't be found isn't there either. */
  const isNowhere = async (chain: Chain, signed: SignedTransaction) =>
    !chain.isUnused || chain.isUnused(signed).catch(() => false);

  /** The same for what it refused. It refuses, too, what it has: only when it doesn't have it, that is an answer. */
  async function lookUpRefused(chain: Chain, signed: SignedTransaction, id: string) {
    const known = await lookUp(chain, id);
    return known === false && !(await isNowhere(chain, signed)) ? undefined : known;
  }

  /** Why it wasn't taken, unless it was. */
  const submit = (chain: Chain, signed: SignedTransaction): Promise<unknown> =>
    chain.submit(signed).then(
      () => undefined,
      (error) => error,
    );

  /** Whether the network has it after this. */
  const attempt = async (chain: Chain, signed: SignedTransaction, id: string) =>
    (await submit(chain, signed)) === undefined || lookUp(chain, id);

  async function settle(chain: Chain, signed: SignedTransaction, state: SentState = {}): Promise<Fate> {
    const { isEntrusted, isRefused } = state;
    const id = chain.transactionId(signed);
    const own = find(id);
    // First this, then whether the network has it: it may be taken in between.
    const isOver = await chain.isOver(signed, address).catch(() => false);
    const known = isEntrusted || isRefused ? await lookUp(chain, id) : await attempt(chain, signed, id);
    if (known) noteTaken(id);
    if (known !== false) return known ? 'taken' : 'unknown';
    const fate = isRefused && (await isNowhere(chain, signed)) ? 'refused' : isOver ? 'over' : 'unknown';
    // What was refused may have been handed over anew, byte for byte.
    if (fate !== 'unknown' && find(id) === own) forget(id);
    return fate;
  }

  return {
    sent: (): readonly SignedTransaction[] => recent(),
    remember,
    forget,
    settle,

    /** Runs the account's jobs one after another: each builds on what the one before has handed over. */
    inTurn<Result>(job: () => Promise<Result>): Promise<Result> {
      const result = turn.then(job);
      turn = result.catch(() => {});
      return result;
    },

    /** `isReplacing` is for one that is meant to take another's place. Never fails. */
    async handOver(chain: Chain, signed: SignedTransaction, isReplacing: boolean): Promise<HandOver> {
      const refuse = (reason: Error): HandOver => ({ outcome: 'refused', txID: '', txid: '', reason });
      const uses = chain.uses(signed);
      const rival = recent().find((one) => chain.uses(one).some((use) => uses.includes(use)));
      if (find(chain.transactionId(signed)) || (rival && !isReplacing)) {
        return refuse(new Error('Another transaction of this account was faster'));
      }

      const id = remember(chain, signed);
      // Only the first refusal proves anything: who wasn't answered may be refused for what the network has by now.
      const failure = await submit(chain, signed);
      const refusal = isRefusal(failure) ? failure : undefined;
      let known = !failure || (refusal ? await lookUpRefused(chain, signed, id) : await lookUp(chain, id));
      for (const time of PAUSES) {
        if (known || (refusal && known === false)) break;
        await pause(time);
        known = refusal ? await lookUpRefused(chain, signed, id) : await attempt(chain, signed, id);
      }
      if (known) {
        noteTaken(id);
        return { outcome: 'taken', txID: id, txid: id };
      }
      if (refusal && known === false) {
        forget(id);
        return refuse(refusal);
      }
      const isRefused = refusal !== undefined;
      remember(chain, signed, { isRefused });
      return { outcome: 'unknown', id, isRefused };
    },

    /** Whether nobody has answered yet for something that was handed over. What is this wallet's to hand over, is again. */
    async isWaiting(chain: Chain): Promise<boolean> {
      const open = recent().filter(({ isTaken }) => !isTaken);
      const fates = await Promise.all(open.map((one) => settle(chain, one, one)));
      return fates.includes('unknown');
    },
  };
}
