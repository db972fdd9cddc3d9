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
  /** Nobody knows: it may be on its way. Who pays once more may pay twice. */
  | { outcome: 'unknown'; id: string };

/** "over": it can't be taken any more, and the network doesn't have it. An indexer that is behind says so too early. */
export type Fate = 'taken' | 'unknown' | 'over';

interface Sent extends SignedTransaction {
  id: string;
  time: number;
  isTaken: boolean;
  /** Somebody else hands it over, such as an exchange. This wallet only asks for it. */
  isEntrusted: boolean;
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

  function remember(chain: Chain, signed: SignedTransaction, { isTaken = false, isEntrusted = false } = {}) {
    const id = chain.transactionId(signed);
    const { rawTX, signature } = signed;
    memory = [
      ...recent().filter((one) => one.id !== id),
      { rawTX, signature, id, time: Date.now(), isTaken, isEntrusted },
    ];
    return id;
  }

  /** Answers why it was refused; nothing when nobody knows. */
  async function attempt(chain: Chain, signed: SignedTransaction, id: string): Promise<'taken' | Error | undefined> {
    try {
      await chain.submit(signed);
    } catch (error) {
      const known = await chain.knows(id).catch(() => undefined);
      // What the network has it refuses, too: only when it doesn't have it, that is an answer.
      if (!known) return known === false && isRefusal(error) ? error : undefined;
    }
    return 'taken';
  }

  async function settle(chain: Chain, signed: SignedTransaction, isEntrusted = false): Promise<Fate> {
    const id = chain.transactionId(signed);
    // First this, then whether the network has it: it may be taken in between.
    const isOver = await chain.isOver(signed, address).catch(() => false);
    const isTaken = !isEntrusted && (await attempt(chain, signed, id)) === 'taken';
    const known = isTaken || (await chain.knows(id).catch(() => undefined));
    if (known) noteTaken(id);
    if (known !== false || !isOver) return known ? 'taken' : 'unknown';
    forget(id);
    return 'over';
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
      let answer = await attempt(chain, signed, id);
      if (answer instanceof Error) {
        forget(id);
        return refuse(answer);
      }
      // From here on a refusal proves nothing: the network refuses what it has, too.
      for (const time of PAUSES) {
        if (answer === 'taken') break;
        await pause(time);
        answer = await attempt(chain, signed, id);
      }
      if (answer !== 'taken') return { outcome: 'unknown', id };
      noteTaken(id);
      return { outcome: 'taken', txID: id, txid: id };
    },

    /** Whether nobody has answered yet for something that was handed over. What is this wallet's to hand over, is again. */
    async isWaiting(chain: Chain): Promise<boolean> {
      const open = recent().filter(({ isTaken }) => !isTaken);
      const fates = await Promise.all(open.map((one) => settle(chain, one, one.isEntrusted)));
      return fates.includes('unknown');
    },
  };
}
