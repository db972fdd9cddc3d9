/** Market data of the selected coin: its chart, traded volume and capitalisation. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import { BigNumber } from 'bignumber.js';
import dayjs from 'dayjs';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { logError } from '@/config/logging';
import { CoinMarketClient } from '@/services/api/CoinMarketClient';
import { latest } from '@/utils/latest';
import type { AppThunk } from '../thunk';

export interface MarketChartPoint {
  /** The point's time as a label. */
  hour: string;
  /** Decimal text. */
  value: string;
}

interface CoinsState {
  /** Of the asset that the rest is about, and the currency that it was asked for in. */
  assetId: string;
  currency: string;
  loading: boolean;
  prices: readonly MarketChartPoint[];
  /** That the prices are of; 0 without any. */
  days: number;
  volume: number;
  marketCap: number;
  /** Chart and volume are in dollars: there was nothing in the currency asked for. */
  useDefaultCurrency: boolean;
}

const initialState: CoinsState = {
  ...{ assetId: '', currency: '', loading: false, prices: [], days: 0 },
  ...{ volume: 0, marketCap: 0, useDefaultCurrency: false },
};

/** @public */
export const Types = {
  FETCH: 'coins@fetch',
  FETCH_MARKET_CHART_SUCCESS: 'coins@fetchMarketChartSuccess',
  FETCH_COIN_INFO_SUCCESS: 'coins@fetchCoinInfoSuccess',
  FETCH_FAILURE: 'coins@fetchFailure',
} as const;

const fetchStarted = createAction<Pick<CoinsState, 'assetId' | 'currency'>>(Types.FETCH);
const chartFetched = createAction<Pick<CoinsState, 'prices' | 'days' | 'volume' | 'useDefaultCurrency'>>(
  Types.FETCH_MARKET_CHART_SUCCESS,
);
const infoFetched = createAction<Pick<CoinsState, 'marketCap'>>(Types.FETCH_COIN_INFO_SUCCESS);
const fetchFailed = createAction(Types.FETCH_FAILURE);

export default createReducer(initialState, (builder) =>
  builder
    // What is known of another asset says nothing about this one, and dollars are no yen.
    .addCase(fetchStarted, (state, { payload }) => ({
      ...(payload.assetId === state.assetId && payload.currency === state.currency ? state : initialState),
      ...payload,
      loading: true,
    }))
    .addCase(chartFetched, (state, { payload }) => ({ ...state, ...payload, loading: false }))
    .addCase(infoFetched, (state, { payload }) => ({ ...state, ...payload, loading: false }))
    .addCase(fetchFailed, (state) => ({ ...state, loading: false })),
);

const SHOWN_POINTS = 100;

const labelPattern = (days: number) => (days === 1 ? 'hh:mm' : days > 30 ? 'MM.YY' : 'DD.MM');

/** @public */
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
const askForChart = latest();
const askForInfo = latest();

/** Answers false when there is no such chart now. */
export const fetchMarketChart =
  (days: number, currency: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const isLatest = askForChart();
    const { selectedAsset } = getState().assetControl;
    dispatch(fetchStarted({ assetId: selectedAsset.get('id') ?? '', currency }));
    try {
      const name = selectedAsset.get('name') ?? '';
      const { response, useDefaultCurrency } = await CoinMarketClient.getMarketChart(marketId(name), currency, days);
      if (!isLatest()) return true;
      if (!response.prices) throw new Error('There is no chart');
      const volume = response.total_volumes?.at(-1)?.[1] ?? 0;
      dispatch(chartFetched({ prices: thin(formatPrices(response.prices, days)), days, volume, useDefaultCurrency }));
      return true;
    } catch (error) {
      logError('zel_fetchMarketChart_error', error);
      if (!isLatest()) return true;
      dispatch(fetchFailed());
      return false;
    }
  };

export const fetchCoinInfo = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const isLatest = askForInfo();
  const { selectedAsset } = getState().assetControl;
  // That of the price beside it.
  const currency = selectedAsset.get('currency') ?? DEFAULT_CURRENCY;
  dispatch(fetchStarted({ assetId: selectedAsset.get('id') ?? '', currency }));
  try {
    const name = selectedAsset.get('name') ?? '';
    const { market_data } = await CoinMarketClient.getCoinInfo(marketId(name));
    const marketCap = market_data?.market_cap?.[currency.toLowerCase()] ?? 0;
    if (isLatest()) dispatch(infoFetched({ marketCap }));
  } catch (error) {
    logError('zel_fetchCoinInfo_error', error);
    if (isLatest()) dispatch(fetchFailed());
  }
};
