/**
 * Prices, tokens and exchanges on TRON, and a social feed. The wallet maker's back ends offer them, but no screen shows
 * them yet.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { requestData, requestJson } from '@wallet-sdk/http';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { normalizeAssetId } from '@/utils/assets';
import { ContentfulQueries } from './contentfulQueries';
import * as graphql from './graphql';
import { NodeSettings } from './NodeSettings';

interface Exchange extends Record<string, unknown> {
  exchangeId: number;
  firstTokenId?: string;
  variation?: number;
}

interface ExchangeOrder {
  address: string;
  tokenId: string;
  exchangeId: number;
  quant: string;
  expected: string;
}

const SERIES: Readonly<Record<string, [path: string, ending: string]>> = {
  '1H': ['histominute', '&tsym=USD&limit=30'],
  '1D': ['histohour', '&tsym=USD&limit=23'],
  '1W': ['histoday', '&tsym=USD&limit=24'],
  '1M': ['histoday', '&tsym=USD'],
  '1Y': ['histoday', '&tsym=USD&limit=364'],
};

/** Id of a TRC10 token. Trading pairs that begin with it are listed first. */
const FIRST_TOKEN = '1000018';

export const tronMarket = {
  getTronscanUrl: async () => setting((await NodeSettings.getAllNodesIp()).isTestnet ? 'API_URL' : 'MAIN_API_URL'),

  /** Resolves with undefined for coins other than TRX, BTC and ETH. */
  async getPrice(currencies: string[], coin = 'TRX'): Promise<unknown> {
    if (coin === 'TRX') return (await graphql.fetchPriceByCurrencies(coin, currencies)).data.coinPrices ?? [];
    if (coin !== 'BTC' && coin !== 'ETH') return undefined;
    const query = new URLSearchParams({ fsym: coin, tsyms: currencies[0] ?? '' });
    return requestJson(`${setting('TRX_HISTORY_API')}/price?${query}`, {
      headers: { 'content-type': 'application/json' },
    });
  },

  /**
   * Returns the URL of a coin's price history in US dollars. `range` is 1H, 1D, 1W, 1M or 1Y. For any other range, the
   * URL is that of the whole history.
   */
  getPriceHistoryUrl(symbol: string, range = '1W') {
    const [path, ending] = SERIES[range] ?? ['histoday', '&tsym=USD&allData=true'];
    return `${setting('TRX_HISTORY_API')}/${path}?fsym=${encodeURIComponent(symbol)}${ending}`;
  },

  getAssetInfo: async (assetId: string) => (await graphql.fetchAssetInfo(assetId)).data,

  getTokensPriceInCurrency: async (coins: string[], currencies: string[]) =>
    (await graphql.fetchTokensPriceInCurrency(coins, currencies)).data,

  getTokenDetail: async (tokenID: string) => (await graphql.fetchTokenDetail(tokenID)).data.tokensDB?.[0],

  async fetchAllPrices() {
    const { tokensDB = [] } = (await graphql.fetchPricesToPortfolio()).data;
    return tokensDB.flatMap(({ tokenID, decimals, priceV2 }) => {
      if (!tokenID || !priceV2) return [];
      const priceChange = priceV2.priceChange === null ? null : Number(priceV2.priceChange);
      const assetId = normalizeAssetId(COIN.TRX, tokenID);
      return [{ assetId, price: Number(priceV2.priceNow), priceChange, precision: decimals }];
    });
  },

  fetchTweetsFeed: async (skip?: number, limit?: number) => (await graphql.fetchTweetsFeed(skip, limit)).data,

  /**
   * Fetches the balances of an asset, or without `assetId` those of the chain's own coin. Resolves with an empty list
   * after an error.
   */
  async fetchAllAccountsBalance(addresses: string[], family: CoinId, assetId?: string): Promise<unknown[]> {
    try {
      const networks = [{ addresses, asset: [String(assetId ?? family)], id: Number(family) }];
      const { portfolio } = await requestData<{ portfolio?: { data?: unknown[] }[] }>(
        `${setting('PELORA_API')}/portfolio`,
        { body: { networks, snapshot: false } },
      );
      return portfolio?.[0]?.data ?? [];
    } catch (error) {
      logError('zel_error_fetch_accounts_balance', error);
      return [];
    }
  },

  /** Fetches the exchanges. Data from the CMS about an exchange replaces the server's data. */
  async getExchangesList(): Promise<Exchange[]> {
    const [listed, described] = await Promise.all([
      requestData<Exchange[]>(`${setting('CORVANE_EX')}/v2/list`),
      ContentfulQueries.getExchangeContentful(),
    ]);
    const place = ({ firstTokenId }: Exchange) => (firstTokenId === FIRST_TOKEN ? 0 : 1);
    return listed
      .map((exchange): Exchange => {
        const description = described.find(({ exchangeId }) => exchangeId === exchange.exchangeId);
        return { ...exchange, ...description, exchangeId: exchange.exchangeId };
      })
      .sort((one, other) => place(one) - place(other) || (other.variation || -999) - (one.variation || -999));
  },

  getExchangeById: (id: number) => requestData<Exchange>(`${setting('CORVANE_EX')}/v2`, { body: { id } }),

  async getExchangeTransaction({ address, tokenId, exchangeId, quant, expected }: ExchangeOrder): Promise<unknown> {
    const body = { address, tokenId, exchangeId, quant, expected, version: 2 };
    return (await requestData<{ transaction?: unknown }>(`${setting('CORVANE_EX')}/unsigned`, { body })).transaction;
  },
};
