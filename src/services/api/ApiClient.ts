/**
 * The client for the wallet maker's REST back ends. There is no cache in here, so callers decide how often they send a
 * request.
 */
import type { CoinId, Ticker } from '@wallet-sdk';
import { requestData } from '@wallet-sdk/http';
import { DEFAULT_CURRENCY, PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { setting } from '@/config/settings';
import { normalizeAssetId } from '@/utils/assets';
import type { SmartContractRecord, Transaction } from '../chains/types';
import { logged } from '../logged';
import { fetchPriceHistory, type PricePoint } from './graphql';
import { buildNetworkObject } from './networks';
import { tronHistory } from './tronHistory';
import { type FrozenEntry, fetchTronAccount } from './tronIndexer';
import { tronMarket } from './tronMarket';
import { getTransactionDetails } from './tronTransaction';

/**
 * A transaction from the wallet back end. Fields that don't apply to a transaction, such as `smartContract`, are
 * missing, null or an empty object.
 */
export interface HistoryTransaction extends Omit<Transaction, 'smartContract' | 'family'> {
  smartContract?: (Omit<SmartContractRecord, 'internalTransactions'> & { internalTransactions?: unknown[] }) | null;
}

export interface HistoryPage {
  transactions: HistoryTransaction[];
  /** The number of this page, counted from 1. `pageCount` is the number of all pages. */
  page: number;
  pageCount: number;
  limit: number;
}

/** An asset in the portfolio. Despite their names, `priceUsd` and `totalUsd` are in the requested currency. */
export interface PortfolioSnapshotItem {
  id: string;
  family: CoinId;
  amount: number | string;
  priceUsd: number;
  priceVariation: number | null;
  totalUsd: number;
}

interface NetworkSnapshot {
  id: CoinId;
  snapshot?: Omit<PortfolioSnapshotItem, 'family'>[] | null;
}

export interface TokenListing {
  id_token: string;
  /** The id of the chain's own coin. */
  blockchain_id?: CoinId;
  token_type?: string;
  name: string;
  abbr?: string | null;
  icon?: string | null;
  fixed?: boolean;
  hidePortfolio?: boolean;
  decimals: number;
  can_stake?: boolean;
  can_freeze?: boolean;
  can_vote?: boolean;
}

export interface SourceProfile {
  appVersion: string;
  coreVersion: string;
}

/** Two assets that can be swapped. The user pays the base asset and receives the quote asset. */
export interface KeyPair {
  baseTokenId: string;
  quoteTokenId: string;
  /** The tickers of the chains, such as "TRX". */
  baseFamily: string;
  quoteFamily: string;
  /** The tickers of the assets. */
  base: string;
  quote: string;
  basePrecision: number;
  quotePrecision: number;
  isActive: boolean;
  baseVolumeUsd?: number;
  quoteVolumeUsd?: number;
}

export interface KeyPairPrice {
  direction: string;
  /**
   * The provider's fixed fees, in the asset received. The fee of a tier applies to payments of up to its `baseAmount`.
   */
  providerTiers: { baseAmount: number | string; quoteFee: number | string }[];
  /** How many units of the quote asset the user receives for one unit of the base asset, before the fixed fee. */
  priceWithSpread: number;
  basePrecision?: number;
  minAmount: number;
  maxAmount: number;
  zelPriceWithSpread: number;
  usdPrice?: number;
}

/** TRX that an address froze for another address. Amounts are in sun, times in milliseconds. */
export interface DelegatedFreeze {
  to: string;
  frozenBalanceForBandwidth: string;
  frozenBalanceForEnergy: string;
  expireTimeForBandwidth: number;
  expireTimeForEnergy: number;
}

const isNumber = (value: unknown) => value !== null && value !== '' && Number.isFinite(Number(value));

const peloraApi = setting('PELORA_API');
const swapPrices = setting('SWAP_PRICES');

const versions = ({ appVersion, coreVersion }: SourceProfile) => ({ appVersion, coreVersion });

const toDelegatedFreeze = ({ type, amount = 0, freezeExpire = 0, delegateTo = '' }: FrozenEntry): DelegatedFreeze => {
  const of = (resource: string) =>
    type === resource ? { sun: String(amount), until: Number(freezeExpire) } : undefined;
  const bandwidth = of('BANDWIDTH');
  const energy = of('ENERGY');
  return {
    to: delegateTo,
    frozenBalanceForBandwidth: bandwidth?.sun ?? '0',
    frozenBalanceForEnergy: energy?.sun ?? '0',
    expireTimeForBandwidth: bandwidth?.until ?? 0,
    expireTimeForEnergy: energy?.until ?? 0,
  };
};

export const ApiClient = {
  ...tronHistory,
  ...tronMarket,
  getTransactionDetails,

  /** Fetches a page of an address's history. If `assetId` is given, only transactions of that asset. */
  async fetchAssetTransactions(
    ticker: Ticker,
    address: string,
    assetId: string | null = null,
    page = 1,
    limit = PAGINATION_LIST_SIZE,
  ): Promise<HistoryPage> {
    const query = new URLSearchParams({ page: String(page), limit: String(limit), ...(assetId && { assetId }) });
    const { transactions, totalPages, currentPage } = await requestData<{
      transactions: HistoryTransaction[];
      totalPages: number;
      currentPage: number;
    }>(`${peloraApi}/transactions/${ticker}/${encodeURIComponent(address)}?${query}`);
    return {
      transactions: transactions
        .filter((transaction) => transaction?.hash)
        .map((transaction) => ({ ...transaction, assetId: normalizeAssetId(ticker, transaction.assetId ?? '') })),
      pageCount: totalPages,
      page: currentPage,
      limit,
    };
  },

  async fetchPortfolio(
    assets: Parameters<typeof buildNetworkObject>[0] = [],
    currency: string = DEFAULT_CURRENCY,
  ): Promise<PortfolioSnapshotItem[]> {
    if (assets.length === 0) return [];
    return logged('pe_error_client_fetch_portfolio', async () => {
      const body = { networks: buildNetworkObject(assets), snapshot: true, currency };
      const { portfolio } = await requestData<{ portfolio?: NetworkSnapshot[] }>(`${peloraApi}/portfolio`, { body });
      const items = (portfolio ?? []).flatMap((network) =>
        (network?.snapshot ?? []).map((item) => ({ ...item, family: network.id })),
      );
      // An answer without amounts must not be shown as an empty portfolio.
      if (!portfolio || items.some(({ amount, totalUsd }) => !isNumber(amount) || !isNumber(totalUsd))) {
        throw new Error("The portfolio's answer lacks amounts");
      }
      return items;
    });
  },

  /** Searches for tokens by text. Without a text, returns all tokens. */
  async fetchSearchTokens(text = ''): Promise<TokenListing[]> {
    try {
      const query = new URLSearchParams({ query: text, v: appManifest.version });
      return (await requestData<{ tokens: TokenListing[] }>(`${peloraApi}/tokens?${query}`)).tokens;
    } catch (error) {
      logError('pelora_error_fetch_search_tokens', error);
      throw new Error(`Error fetchSearchTokens with filter: ${text}`);
    }
  },

  fetchKeyPairs: (profile: SourceProfile) =>
    requestData<KeyPair[]>(swapPrices, { body: { sourceProfile: versions(profile) } }),

  fetchKeyPairPrices: (
    { baseTokenId, quoteTokenId }: Pick<KeyPair, 'baseTokenId' | 'quoteTokenId'>,
    profile: SourceProfile,
  ) =>
    requestData<KeyPairPrice[]>(swapPrices, {
      body: { baseTokenId, quoteTokenId, sourceProfile: versions(profile) },
    }),

  /**
   * Fetches an asset's price history. `range` is 1h, 1d, 1w or 1m. Resolves with an empty list if the request fails.
   */
  async getPriceHistory(network: string, id: string, range: string): Promise<PricePoint[]> {
    try {
      return (await fetchPriceHistory(network, id, range)).data.history ?? [];
    } catch (error) {
      logError('cv_get_price_history', error, { type: 'API_CALL_ERROR' });
      return [];
    }
  },

  /** Fetches the TRX that the address froze for other addresses. */
  async listFreezedTransactions(address: string): Promise<{ delegatedTo: DelegatedFreeze[] }> {
    const { details } = await fetchTronAccount(address);
    return { delegatedTo: (details?.frozenList ?? []).filter(({ delegateTo }) => delegateTo).map(toDelegatedFreeze) };
  },
};
