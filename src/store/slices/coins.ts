/** Market data of the selected coin: its chart, traded volume and capitalisation. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { logError } from '@/config/logging';
import { CoinMarketClient } from '@/services/api/CoinMarketClient';
import type { AppThunk } from '../thunk';

export interface MarketChartPoint {
  /** The point's time as a label. */
  hour: string;
  /** Decimal text. */
  value: string;
}

export interface CoinsState {
  loading: boolean;
  prices: readonly MarketChartPoint[];
  volume: number;
  marketCap: number;
  /** Chart and volume are in dollars: there was nothing in the currency asked for. */
  useDefaultCurrency: boolean;
}

const initialState: CoinsState = { loading: false, prices: [], volume: 0, marketCap: 0, useDefaultCurrency: false };

export const Types = {
  FETCH: 'coins@fetch',
  FETCH_MARKET_CHART_SUCCESS: 'coins@fetchMarketChartSuccess',
  FETCH_COIN_INFO_SUCCESS: 'coins@fetchCoinInfoSuccess',
  FETCH_FAILURE: 'coins@fetchFailure',
} as const;

const fetchStarted = createAction(Types.FETCH);
const chartFetched = createAction<Pick<CoinsState, 'prices' | 'volume' | 'useDefaultCurrency'>>(
  Types.FETCH_MARKET_CHART_SUCCESS,
);
const infoFetched = createAction<Pick<CoinsState, 'marketCap'>>(Types.FETCH_COIN_INFO_SUCCESS);
const fetchFailed = createAction(Types.FETCH_FAILURE);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(fetchStarted, (state) => ({ ...state, loading: true }))
    .addCase(chartFetched, (state, { payload }) => ({ ...state, ...payload, loading: false }))
    .addCase(infoFetched, (state, { payload }) => ({ ...state, ...payload, loading: false }))
    .addCase(fetchFailed, (state) => ({ ...state, loading: false })),
);

const SHOWN_POINTS = 100;

const labelPattern = (days: number) => (days === 1 ? 'hh:mm' : days > 30 ? 'MM.YY' : 'DD.MM');

export const formatPrices = (prices: readonly (readonly [time: number, price: number])[], days: number) =>
  prices
    .filter(([, price]) => Number.isFinite(price))
    .map(
      ([time, price]): MarketChartPoint => ({
        hour: dayjs(time).format(labelPattern(days)),
        value: new BigNumber(price).toFixed(),
      }),
    );

const thin = (points: MarketChartPoint[]) => {
  const step = Math.round(points.length / SHOWN_POINTS);
  return step === 0 ? points : points.filter((_, index) => index % step === 0);
};

const marketId = (name: string) =>
  (name === 'Binance Smart Chain' ? 'BinanceCoin' : name).toLowerCase().replaceAll(' ', '-');

/** An answer counts only for the asset and period that were asked for last. */
let latestChart = 0;
let latestInfo = 0;

export const fetchMarketChart =
  (days: number, currency: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const request = ++latestChart;
    dispatch(fetchStarted());
    try {
      const name = getState().assetControl.selectedAsset.get('name') ?? '';
      const { response, useDefaultCurrency } = await CoinMarketClient.getMarketChart(marketId(name), currency, days);
      if (request !== latestChart) return;
      if (!response.prices) throw new Error('There is no chart');
      const volume = response.total_volumes?.at(-1)?.[1] ?? 0;
      dispatch(chartFetched({ prices: thin(formatPrices(response.prices, days)), volume, useDefaultCurrency }));
    } catch (error) {
      logError('zel_fetchMarketChart_error', error);
      if (request === latestChart) dispatch(fetchFailed());
    }
  };

export const fetchCoinInfo = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const request = ++latestInfo;
  dispatch(fetchStarted());
  try {
    const name = getState().assetControl.selectedAsset.get('name') ?? '';
    const currency = getState().globals.currency.toLowerCase();
    const { market_data } = await CoinMarketClient.getCoinInfo(marketId(name));
    if (request === latestInfo) dispatch(infoFetched({ marketCap: market_data?.market_cap?.[currency] ?? 0 }));
  } catch (error) {
    logError('zel_fetchCoinInfo_error', error);
    if (request === latestInfo) dispatch(fetchFailed());
  }
};
