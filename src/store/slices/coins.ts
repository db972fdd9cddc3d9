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
  /** The label for the time of this point. */
  hour: string;
  /** The price as decimal text. */
  value: string;
}

interface CoinsState {
  /** The asset that this state describes, and the currency in which its data was requested. */
  assetId: string;
  currency: string;
  loading: boolean;
  prices: readonly MarketChartPoint[];
  /** Number of days that `prices` cover, or 0 while there are no prices. */
  days: number;
  volume: number;
  marketCap: number;
  /** True if the chart and the volume are in dollars, because there is no data in the requested currency. */
  useDefaultCurrency: boolean;
}

const initialState: CoinsState = {
  assetId: '',
  currency: '',
  loading: false,
  prices: [],
  days: 0,
  volume: 0,
  marketCap: 0,
  useDefaultCurrency: false,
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
    // Deletes the data if it belongs to another asset or currency.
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

/** Used to ignore the response to an older request, which may be for another asset or period. */
const askForChart = latest();
const askForInfo = latest();

/** Fetches the price chart of the selected asset. Resolves with false if the chart couldn't be loaded. */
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
  // Uses the currency of the price that is shown next to the market capitalisation.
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
