/**
 * The base class of all chain services, with the default behaviour. Each chain's service overrides what is different
 * there.
 */
import { type ChainKind, type CoinId, type SdkTransaction, type Ticker, tickerOf } from '@wallet-sdk';
import { type FeePriority, PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import type { FreezeInfo, TronAccountRecord } from '@/utils/assets';
import { ApiClient } from '../api/ApiClient';
import { convertReadable } from '../logged';
import { concerns, readTransaction } from './history';
import type {
  ChainBalance,
  FeeAnswer,
  FreezeRequest,
  SendParams,
  StakingBalanceEntry,
  StakingInfo,
  StakingRequest,
  Transaction,
  TransactionPage,
  TransactionRow,
  VotesRequest,
  WithdrawRequest,
} from './types';

type Nothing = Record<string, never>;

export interface StakingOptions {
  /** The current interest rate of the ZEL staking contract, in percent per year. */
  contractAPR: number;
}

/** The only state is the coin, so callers can create a new service for each use. */
export abstract class BaseChainService<Kind extends ChainKind = ChainKind> {
  constructor(readonly family: CoinId<Kind>) {}

  protected get ticker(): Ticker {
    const ticker = tickerOf(this.family);
    if (!ticker) throw new Error('There is no such coin');
    return ticker;
  }

  abstract balance(address: string, assetId: string): Promise<ChainBalance>;

  abstract buildAndSignTransaction(pin: string, params: SendParams, priority?: FeePriority): Promise<SdkTransaction>;

  abstract signAndBroadcast(pin: string, params: SendParams, priority?: FeePriority): Promise<Transaction>;

  /**
   * Converts records to rows for the transaction list of the asset `assetId`. A record may look different in another
   * asset's list.
   */
  abstract parseTransactionsToUI(
    records: readonly Transaction[] | undefined,
    address: string,
    assetId?: string | null,
  ): TransactionRow[];

  /**
   * Returns "-1", which means that the user can't choose the fee. Chains where the user can choose it override this.
   */
  async calcFee(_params?: SendParams, _priority?: FeePriority): Promise<FeeAnswer> {
    return '-1';
  }

  /**
   * Fetches a page of the address's history, for one asset or for all. Pages are numbered from 1, and 0 also stands for
   * the first page. The result contains the number of the next page. After an error, resolves with an empty page and
   * the number 0 instead of throwing.
   */
  async transactions(
    address: string,
    assetId: string | null = null,
    page = 0,
    limit = PAGINATION_LIST_SIZE,
  ): Promise<TransactionPage> {
    try {
      if (!address) return { list: [], page: 0, pageCount: 0 };
      const answer = await ApiClient.fetchAssetTransactions(this.ticker, address, assetId, page, limit);
      return {
        list: convertReadable(
          answer.transactions.filter((transaction) => concerns(transaction, address)),
          (transaction) => readTransaction(transaction, this.family, assetId),
          (error) => logError('cv_fetch_transactions', error),
        ),
        page: answer.page + 1,
        pageCount: answer.pageCount,
      };
    } catch (error) {
      logError('cv_fetch_transactions', error);
      return { list: [], page: 0, pageCount: 0 };
    }
  }

  async isAccountInitialized(_address: string): Promise<boolean> {
    return true;
  }

  async assets(): Promise<never[]> {
    return [];
  }

  async votes() {
    return '0';
  }

  // --- Operations that only TRON supports ---

  async freeze(_address: string): Promise<FreezeInfo | undefined | '0'> {
    return '0';
  }

  async getAccountBasicInfo(_address: string): Promise<TronAccountRecord | Nothing> {
    return {};
  }

  async submitFreeze(_pin: string, _request: FreezeRequest): Promise<Transaction | null> {
    return null;
  }

  async submitUnfreeze(_pin: string, _request: FreezeRequest): Promise<Transaction | null> {
    return null;
  }

  async submitVotes(_pin: string, _request: VotesRequest): Promise<Transaction | true> {
    return true;
  }

  async submitWithdraw(_pin: string, _request: WithdrawRequest): Promise<Transaction | true> {
    return true;
  }

  async staking(_pin: string, _request: StakingRequest): Promise<Transaction | null> {
    return null;
  }

  async stakingWithdraw(_pin: string, _request: StakingRequest): Promise<Transaction | Transaction[] | Nothing> {
    return {};
  }

  async stakingClaim(_pin: string, _request: StakingRequest): Promise<Transaction | Nothing> {
    return {};
  }

  async stakingUnfreeze(_pin: string, _request: StakingRequest): Promise<Transaction | Nothing> {
    return {};
  }

  async stakingInfo(
    _addresses: readonly string[],
    _tokenId: string,
    _options?: StakingOptions,
    _delay?: number,
  ): Promise<StakingInfo[] | Nothing> {
    return {};
  }

  async stakingBalance(
    _addresses: readonly string[],
    _tokenId: string,
    _delay?: number,
  ): Promise<StakingBalanceEntry[] | 0> {
    return 0;
  }

  async totalNetworkStaking(_tokenId: string): Promise<number> {
    return 0;
  }

  async getZelPrices(): Promise<number> {
    return 0;
  }
}
