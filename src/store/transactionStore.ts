/** Sends transfers that the user has confirmed, and stores the transaction history of all accounts. */

import type { CoinId } from '@wallet-sdk/coins';
import type { FeePriority } from '@/config/constants';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { type Changes, type Collection, openDatabase } from '@/platform/database';
import { isTaken } from '@/services/chains/broadcast';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import { isFake } from '@/services/chains/fakes';
import type {
  CustomFee,
  SendParams,
  SendToken,
  Transaction,
  TransactionPage,
  TransactionRow,
} from '@/services/chains/types';
import type { FeeEstimate } from '@/utils/assets';
import { migrateAccounts } from '@/wallet/accounts/migration';
import { type AccountsSchema, accountsDatabase, type Stored } from '@/wallet/accounts/schema';
import { RecordStore } from '@/wallet/recordStore';
import { OF_ADDRESS, reconcile } from './reconcile';

/** A transfer with exactly the values that the user has seen and confirmed. */
export interface SendContract {
  to: { address: string };
  from: { address: string };
  /** The coin or token that is sent, with its amount. */
  tokens: readonly [SendToken];
  description?: string;
  estimatedFee: string;
  txPriority: FeePriority;
  feeLevels?: FeeEstimate;
  willReceive?: string;
  customFee?: CustomFee;
  isSwap: boolean;
  memoCode?: string;
}

/** Converts a transfer that the user has confirmed to the parameters of `ChainService`. */
function toParams({ to, from, tokens: [token], isSwap: _, ...rest }: SendContract): SendParams {
  return { ...rest, to: to.address, from: from.address, token };
}

export interface TransactionNotification {
  family: CoinId;
  transaction: Transaction;
}

const CHANNELS = ['sync', 'transaction', 'transaction-status', 'transaction-sent'] as const;
type Channel = (typeof CHANNELS)[number];

/**
 * The result of a transfer:
 *
 * - "success": the network has accepted the transaction.
 * - "unconfirmed": no server could say whether the transaction arrived. It may still be mined, so the user mustn't be
 *   asked to send it again.
 * - "failed": this payment wasn't made. That alone doesn't mean that the user can safely try again. The reason may be an
 *   earlier payment of the account that can still be mined (`PENDING_TRANSACTIONS`). If both are the same payment, a user
 *   who tries again may pay twice.
 */
export type TransactionOutcome = 'success' | 'unconfirmed' | 'failed';

/** Returns the result for a transaction that was broadcast. */
export const outcomeOf = (sent: Pick<Transaction, 'handOver'>): TransactionOutcome =>
  isTaken(sent) ? 'success' : 'unconfirmed';

/**
 * Called with the result of every transfer, so each screen has to compare `jobId` with the id that `create` returned
 * for its own transfer. If a transfer has failed, `notification` contains only the reason, or nothing if the reason is
 * unknown.
 */
export type TransactionCallback = (
  kind: TransactionOutcome,
  notification: Partial<TransactionNotification> & { reason?: string },
  jobId: string,
) => void;

type Submitted = { kind: TransactionOutcome } & Parameters<TransactionCallback>[1];

/** @public */
export class TransactionStore extends RecordStore<AccountsSchema, 'Transaction'> {
  static readonly types = CHANNELS;
  private readonly listeners = new Map<Channel, readonly { callback: TransactionCallback }[]>();
  private jobs = 0;

  /** The functions that screens use to send a transfer and to get its result. */
  get service() {
    return { create: this.create, notification: this.notification };
  }

  /**
   * Signs, broadcasts and stores a transfer. Returns the id of the job at once. The result follows on the channel
   * "transaction" with the same id.
   */
  create = (contract: SendContract, pin: string, family: CoinId): string => {
    const jobId = `transfer-${++this.jobs}`;
    void this.run(contract, pin, family, jobId);
    return jobId;
  };

  /**
   * Signs, broadcasts and stores a transfer like `create`, but returns a promise with the result. The promise never
   * rejects.
   */
  submit = (contract: SendContract, pin: string, family: CoinId) =>
    this.run(contract, pin, family, `transfer-${++this.jobs}`);

  private async run(contract: SendContract, pin: string, family: CoinId, jobId: string): Promise<Submitted> {
    let kind: TransactionOutcome = 'failed';
    let notification: Parameters<TransactionCallback>[1];
    try {
      const transaction = await new ChainService(family).signAndBroadcast(pin, toParams(contract), contract.txPriority);
      kind = outcomeOf(transaction);
      notification = { family, transaction };
    } catch (error) {
      logError('cv_submit_transaction_error', error, {
        event_token: contract.tokens[0].id,
        owner_address: contract.from.address,
      });
      notification = { reason: reasonOf(error) };
    }
    this.announce(kind, notification, jobId);
    return { kind, ...notification };
  }

  private announce(...[kind, notification, jobId]: Parameters<TransactionCallback>) {
    for (const { callback } of this.listeners.get('transaction') ?? []) {
      try {
        callback(kind, notification, jobId);
      } catch (error) {
        logError('cv_notificationstatus_error', error);
      }
    }
  }

  /**
   * Calls the callback for each message on a channel. Call `remove` of the returned object to stop that. Returns null
   * if the channel doesn't exist. Only the channel "transaction" has messages.
   */
  notification = (channel: Channel, callback: TransactionCallback) => {
    if (!CHANNELS.includes(channel)) return null;
    const entry = { callback };
    this.listeners.set(channel, [...(this.listeners.get(channel) ?? []), entry]);
    return {
      remove: () => {
        this.listeners.set(
          channel,
          (this.listeners.get(channel) ?? []).filter((other) => other !== entry),
        );
      },
    };
  };

  /**
   * Fetches a page of an address's history. Pages are numbered from 1, and page 1 also updates the stored history. Page
   * 0 returns the same transactions as page 1, but doesn't store them.
   */
  async fetchTransactions(
    family: CoinId,
    address: string,
    assetId?: string | null,
    page = 0,
    pageSize = PAGINATION_LIST_SIZE,
  ): Promise<Omit<TransactionPage, 'list'> & { list: TransactionRow[] }> {
    const service = new ChainService(family);
    const { list: fetched, ...position } = await service.transactions(address, assetId ?? undefined, page, pageSize);
    const list = fetched.filter((record) => !isFake(record));
    const isFirst = page === 1 && fetched.length > 0;
    const isWhole = position.page > position.pageCount;
    const kept = isFirst ? reconcile(list, { family, address, assetId: assetId ?? null, isWhole }) : list;
    // A page may contain only fake transfers, which aren't shown. Then the next page is fetched, because an empty page
    // would look like the end of the history.
    const isNextDue = fetched.length > 0 && list.length === 0 && position.page <= position.pageCount;
    if (isNextDue) return this.fetchTransactions(family, address, assetId, position.page, pageSize);
    return { list: service.parseTransactionsToUI(kept, address, assetId ?? undefined), ...position };
  }

  /** Returns stored transactions, newest first. `assetIds` can be null for the transactions of all assets. */
  getAssetTransactions(address: string, assetIds: string | readonly string[] | null, family: CoinId, limit: number) {
    if (!address) return { result: [], total: 0 };
    const ids = [assetIds ?? []].flat();
    const query = `family == $1 AND ${OF_ADDRESS}${ids.length > 0 ? ' AND assetId IN $2' : ''}` as const;
    const all = this.findAll();
    const newest = all.highest('timestamp', limit, query, address, family, ids);
    return {
      result: newest.filter((record) => !isFake(record)),
      /** Only counted when this property is read, because counting is slow. */
      get total() {
        return all.filtered(query, address, family, ids).length;
      },
    };
  }

  /** Returns the stored transactions of an address that are in this block or in a later one. */
  getTransactionsSince(block: number, address: string, assetIds: readonly string[] | null, family: CoinId) {
    const query = `block >= $2 AND family == $1 AND ${OF_ADDRESS}${assetIds ? ' AND assetId IN $3' : ''}` as const;
    const { records } = this.findBy(query, address, family, block, assetIds ?? []);
    return records.filter((record) => !isFake(record));
  }

  getTransaction(hash: string): Transaction | null {
    return this.findByKey(hash) ?? null;
  }

  /** Calls the listener at once with the stored transactions, and then after every change. */
  override addListener(listener: (records: Collection<Stored<'Transaction'>>, changes: Changes) => void) {
    const all = this.findAll();
    let lastRows = all.rows;
    listener(all, { insertions: [], modifications: [], deletions: [] });
    return super.addListener((records, changes) => {
      if (records.rows === lastRows) return;
      lastRows = records.rows;
      listener(records, changes);
    });
  }
}

export const transactionStore = new TransactionStore(openDatabase(accountsDatabase, migrateAccounts), 'Transaction');
