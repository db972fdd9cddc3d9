/** Fetches the price of the asset on the screen, at most once a minute. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { symbolOf } from '@/config/currencies';
import { logError } from '@/config/logging';
import { type AssetPrice, fetchAssetPriceData } from '@/services/api/prices';
import { syncExpired } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';

/**
 * When the price of each asset was last requested, in milliseconds, by asset id. Used to request a price at most once a
 * minute. Null allows the next request at once.
 */
type RequestTimes = Readonly<Record<string, number | null>>;

interface PriceState {
  refreshing: boolean;
  lastExecution: RequestTimes;
}

/** @public */
export interface PriceQuote extends AssetPrice {
  currency: string;
  currencySymbol: string | undefined;
}

const initialState: PriceState = { refreshing: false, lastExecution: {} };

/** @public */
export const Types = {
  START_LOADING: 'price@startLoading',
  STOP_LOADING: 'price@stopLoading',
  FETCH_PRICES_ERROR: 'price@error',
  SET_ASSET_PRICE_TIMER: 'price@setAssetPriceTimer',
} as const;

const loadingStarted = createAction<RequestTimes>(Types.START_LOADING);
const loadingStopped = createAction(Types.STOP_LOADING);
const fetchFailed = createAction<RequestTimes>(Types.FETCH_PRICES_ERROR);
const requestTimesSet = createAction<RequestTimes>(Types.SET_ASSET_PRICE_TIMER);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(loadingStarted, (_, { payload }) => ({ refreshing: true, lastExecution: payload }))
    .addCase(loadingStopped, (state) => ({ ...state, refreshing: false }))
    .addCase(fetchFailed, (_, { payload }) => ({ refreshing: false, lastExecution: payload }))
    .addCase(requestTimesSet, (state, { payload }) => ({ ...state, lastExecution: payload })),
);

/**
 * Called with the new price, or without an argument if no new price was fetched. Not called if the new price can't be
 * stored.
 */
type QuoteCallback = (quote?: PriceQuote) => void;

export const resetPriceTimer =
  (assetId = ''): AppThunk =>
  (dispatch, getState) =>
    void dispatch(requestTimesSet(assetId ? { ...getState().price.lastExecution, [assetId]: null } : {}));

/** @public */
export const fetchAssetPriceHandler =
  (assetId: string, name: string, callback: QuoteCallback): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const withRequestTime = (time: number | null) => ({ ...getState().price.lastExecution, [assetId]: time });
    const { currency } = getState().globals;
    dispatch(loadingStarted(withRequestTime(Date.now())));
    let price: AssetPrice | undefined;
    try {
      price = await fetchAssetPriceData(assetId, name, currency);
    } catch (error) {
      logError('zel_fetchAssetPriceHandler_error', error);
      dispatch(fetchFailed(withRequestTime(null)));
      callback();
      return;
    }
    // True if the user has changed the display currency during the request. Then this price is in the wrong currency
    // and isn't stored.
    const isForeign = getState().globals.currency !== currency;
    if (isForeign) dispatch(requestTimesSet(withRequestTime(null)));
    if (!price || isForeign) {
      dispatch(loadingStopped());
      callback();
      return;
    }
    try {
      await openAccountsStore().saveAssetPrice(assetId, price.price, price.priceChange, currency);
    } catch (error) {
      logError('zel_saveAssetPrice_error', error);
      dispatch(fetchFailed(withRequestTime(null)));
      return;
    }
    dispatch(loadingStopped());
    callback({ ...price, currency, currencySymbol: symbolOf(currency) });
  };

export const fetchAssetPrice =
  (
    assetId: string,
    name: string,
    callback: QuoteCallback = () => {},
    { forceUpdate = false } = {},
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!forceUpdate && !syncExpired(getState().price.lastExecution[assetId])) callback();
    else await dispatch(fetchAssetPriceHandler(assetId, name, callback));
  };
