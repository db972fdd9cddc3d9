/** The journal of the transactions that a wallet has sent. Their states are stored nowhere else. */
import type { SignedTransaction } from './chain.ts';
import type { CoinId } from './coins.ts';

/**
 * State of a transaction that was sent:
 * - "unanswered": no server has confirmed that the network got the transaction.
 * - "taken": the network has accepted the transaction, but may have dropped it since.
 * - "mined": a block contains the transaction, but the account's history doesn't show that yet.
 */
export type SentState = 'unanswered' | 'taken' | 'mined';

export interface Sent extends SignedTransaction {
  /** The transaction's key in the journal: its id on the network, or the id that an exchange gave it. */
  key: string;
  state: SentState;
  /** When the transaction was sent, in milliseconds by the device's clock. */
  time: number;
  /**
   * Asset, amount and receiver as one string. Two transactions with the same string may be the same payment, repeated
   * by mistake.
   */
  payment: string;
  /**
   * The same string, made from the server's record of the transaction. Differs from `payment` if the server describes the
   * payment in another way, for example as a transfer of tokens instead of a contract call.
   */
  listedPayment?: string;
  /**
   * True if the user may believe that the payment was never made, and pay again. The wallet then refuses the next attempt
   * at the same payment. There are two cases:
   *
   * - The transaction was found on the network, but the user hadn't been told that its broadcast succeeded: no server had
   *   answered, or the app was closed too early.
   * - The transaction belongs to a swap that the history shows as failed, although the exchange may still broadcast it.
   */
  wasUnanswered: boolean;
  /** True if an exchange broadcasts the transaction. Then this wallet never does. */
  isEntrusted: boolean;
  /** True if another transaction replaces this one. The wallet doesn't broadcast it any more. */
  isYielding: boolean;
  /**
   * When the wallet first noticed that a transaction is missing on the network and can't be mined any more, because it
   * has expired or its nonce is used. In milliseconds by the chain's clock. Null if that hasn't happened.
   */
  missedAt: number | null;
}

export type SentChanges = Partial<Omit<Sent, 'key' | 'listedPayment' | keyof SignedTransaction>>;

/**
 * The final state of a transaction. With `isFailed`, a block contains the transaction, but the transfer or call failed
 * there.
 */
export type SentEnd = { state: 'failed' } | { state: 'mined'; block: number; isFailed: boolean };

/**
 * Stores the transactions that a wallet has sent. `Note` is what the app records about a transaction in addition, such
 * as its entry in the history.
 */
export interface Journal<Note> {
  /**
   * Returns an account's transactions, oldest first. Transactions that have failed, or that the history shows as mined,
   * are left out.
   */
  list(coin: CoinId, address: string): Sent[];
  /**
   * Returns what became of the transaction with this key, or undefined if the journal doesn't have it.
   *
   * - "open": the transaction is still pending.
   * - "failed": the network doesn't have the transaction and will never mine it.
   * - "ended": the transaction is mined.
   */
  find(key: string): 'ended' | 'failed' | 'open' | undefined;
  /**
   * Adds a transaction, in place of an entry with the same key. The transaction mustn't be broadcast before the promise
   * resolves, because only then is the entry safely stored. The returned function removes the entry again and restores
   * the earlier one. Call this function only if the network doesn't have the transaction.
   */
  add(coin: CoinId, address: string, sent: Sent, note?: Note): Promise<() => void>;
  /**
   * Updates a transaction. Neither `change` nor `end` may throw: the transaction has been sent already, so a record
   * that can't be updated mustn't look like a failed payment.
   */
  change(key: string, changes: SentChanges): void;
  end(key: string, end: SentEnd): void;
}

/** Creates a journal in memory, which is lost when the app closes. */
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
