/** Where a wallet notes what it hands over. This is the only place where the state of a transfer is kept. */
import type { SignedTransaction } from './chain.ts';
import type { CoinId } from './coins.ts';

/**
 * "unanswered": nobody knows whether the network has it. "taken": it has it, or had it once. "mined": it is in a block, and
 * the account's history doesn't show that yet.
 */
export type SentState = 'unanswered' | 'taken' | 'mined';

export interface Sent extends SignedTransaction {
  /** Its name in the journal: the network's id of it, unless an exchange gave it another. */
  key: string;
  state: SentState;
  /** Milliseconds, by the device's clock. */
  time: number;
  /** Asset, amount and receiver in one text: who pays the same again may mean the same payment. */
  payment: string;
  /** Nobody answered for it at first: its user was told so, and may think that it never left. */
  wasUnanswered: boolean;
  /** An exchange hands it over, never this wallet. */
  isEntrusted: boolean;
  /** Another one has taken its place: nobody hands it over any more. */
  isYielding: boolean;
  /** By the chain's time: it was late by then, and nobody knew it. */
  missedAt: number | null;
}

export type SentChanges = Partial<Omit<Sent, 'key' | keyof SignedTransaction>>;

/** What may follow on the states above. */
export type SentEnd = { state: 'failed' } | { state: 'mined'; block: number; isFailed: boolean };

/** `Note` is what the wallet's owner notes of a transfer beside this. */
export interface Journal<Note> {
  /** Of an account, oldest first. Those that have ended aren't told. */
  list(coin: CoinId, address: string): Sent[];
  /** Whether there is one of this name, however it stands, and whether it has failed. */
  find(key: string): 'ended' | 'failed' | 'open' | undefined;
  /**
   * Takes the place of one with the same name, at once. Until it is written nothing may leave, nor when that fails. Answers
   * how to take it back, for one that never left: what stood there before counts again.
   */
  add(coin: CoinId, address: string, sent: Sent, note?: Note): Promise<() => void>;
  /** What left stays out, whatever happens to its record: from here on nothing fails. */
  change(key: string, changes: SentChanges): void;
  end(key: string, end: SentEnd): void;
}

/** For as long as the wallet runs. */
export function createMemoryJournal(): Journal<unknown> {
  const entries = new Map<string, { owner: string; sent: Sent; isFailed: boolean }>();
  return {
    list: (coin, address) =>
      [...entries.values()]
        .filter(({ owner, isFailed }) => owner === `${coin}/${address}` && !isFailed)
        .map(({ sent }) => sent),
    find(key) {
      const entry = entries.get(key);
      if (!entry) return undefined;
      return entry.isFailed ? 'failed' : entry.sent.state === 'mined' ? 'ended' : 'open';
    },
    async add(coin, address, sent) {
      const before = entries.get(sent.key);
      entries.delete(sent.key);
      entries.set(sent.key, { owner: `${coin}/${address}`, sent, isFailed: false });
      return () => void (before ? entries.set(sent.key, before) : entries.delete(sent.key));
    },
    change(key, changes) {
      const entry = entries.get(key);
      if (entry) entry.sent = { ...entry.sent, ...changes };
    },
    end(key, { state }) {
      const entry = entries.get(key);
      if (!entry) return;
      if (state === 'mined') entry.sent = { ...entry.sent, state };
      else entry.isFailed = true;
    },
  };
}
