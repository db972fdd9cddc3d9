/** Market data of coins: price histories and market capitalisation. */
import { requestJson } from '@wallet-sdk/http';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { COINGECKO_API } from '@/config/links';
import { logError } from '@/config/logging';

type Point = [time: number, value: number];

export interface MarketChart {
  prices?: Point[];
  total_volumes?: Point[];
}

export interface CoinInformation {
  market_data?: { market_cap?: Record<string, number> };
}

const coinAddress = (coinId: string) => `${COINGECKO_API}/coins/${encodeURIComponent(coinId)}`;

export const CoinMarketClient = {
  /** Resolves with an empty object if the request fails. */
  async tryToGetChart(coinId: string, currency: string, days: number): Promise<MarketChart> {
    try {
      const query = new URLSearchParams({ vs_currency: currency, days: String(days) });
      return await requestJson<MarketChart>(`${coinAddress(coinId)}/market_chart?${query}`);
    } catch (error) {
      logError('pe_try_to_get_chart_error', error);
      return {};
    }
  },

  /** Fetches a price history. If there is none in the currency, fetches it in US dollars. */
  async getMarketChart(coinId: string, currency: string, days: number) {
    const response = await CoinMarketClient.tryToGetChart(coinId, currency, days);
    if (Object.keys(response).length > 0) return { response, useDefaultCurrency: false };
    return {
      response: await CoinMarketClient.tryToGetChart(coinId, DEFAULT_CURRENCY, days),
      useDefaultCurrency: true,
    };
  },

  getCoinInfo: (coinId: string) => requestJson<CoinInformation>(coinAddress(coinId)),
};
