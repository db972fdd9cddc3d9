/** State that the whole app shares: the display currency, the remote configuration and the lists of risky websites. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId, tickerOf } from '@wallet-sdk/coins';
import { DEFAULT_CURRENCY, DEFAULT_CURRENCY_SYMBOL } from '@/config/constants';
import { symbolOf } from '@/config/currencies';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { REMOTE_CONFIG } from '@/config/storageKeys';
import { CmsClient } from '@/services/cms/CmsClient';
import type { RemoteConfig } from '@/services/cms/records';
import { syncExpired } from '@/utils/time';
import { compareVersions } from '@/utils/versions';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { statusStore } from '@/wallet/status/statusStore';
import type { AppThunk } from '../thunk';

interface GlobalsState {
  currency: string;
  currencySymbol: string | undefined;
  /**
   * When the remote configuration was last fetched successfully, in milliseconds. Used to fetch it at most every five
   * minutes. Null allows the next request at once.
   */
  lastExecution: number | null;
  loadingEstimatedFee: boolean;
  highRiskUrls: readonly string[];
  blockedUrls: readonly string[];
  remoteConfig: Omit<RemoteConfig, 'enableSimplex'> & Partial<Pick<RemoteConfig, 'enableSimplex'>>;
}

const initialState: GlobalsState = {
  currency: DEFAULT_CURRENCY,
  currencySymbol: DEFAULT_CURRENCY_SYMBOL,
  lastExecution: null,
  loadingEstimatedFee: false,
  highRiskUrls: [],
  blockedUrls: [],
  remoteConfig: {
    isReferalActive: false,
    isBuyCriptoActive: false,
    isSystemStatusActive: false,
    statusMessage: '',
    statusColor: '',
    messageColor: '',
    reviewVersion: '',
  },
};

/** @public */
export const Types = {
  LOAD_CURRENCY: 'global@loadCurrency',
  UPDATE_SYSTEM_STATUS_EXECUTION: 'global@updateSystemStatusExecution',
  LOAD_ESTIMATED_FEE: 'global@loadEstimatedFee',
  FETCH_HIGH_RISK_URLS: 'global@fetchHighRiskUrls',
  FETCH_BLOCKED_URLS: 'global@fetchBlockedUrls',
  FETCH_REMOTE_CONFIG: 'global@fetchRemoteConfig',
} as const;

const currencyLoaded = createAction<{ currency: string; symbol: string | undefined }>(Types.LOAD_CURRENCY);
const configFetchedAt = createAction<number | null>(Types.UPDATE_SYSTEM_STATUS_EXECUTION);
const feeLoading = createAction<boolean>(Types.LOAD_ESTIMATED_FEE);
const highRiskUrlsFetched = createAction<readonly string[]>(Types.FETCH_HIGH_RISK_URLS);
const blockedUrlsFetched = createAction<readonly string[]>(Types.FETCH_BLOCKED_URLS);
const configFetched = createAction<GlobalsState['remoteConfig']>(Types.FETCH_REMOTE_CONFIG);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(currencyLoaded, (state, { payload }) => ({
      ...state,
      currency: payload.currency,
      currencySymbol: payload.symbol,
    }))
    .addCase(configFetchedAt, (state, { payload }) => ({ ...state, lastExecution: payload }))
    .addCase(feeLoading, (state, { payload }) => ({ ...state, loadingEstimatedFee: payload }))
    .addCase(highRiskUrlsFetched, (state, { payload }) => ({ ...state, highRiskUrls: payload }))
    .addCase(blockedUrlsFetched, (state, { payload }) => ({ ...state, blockedUrls: payload }))
    .addCase(configFetched, (state, { payload }) => ({ ...state, remoteConfig: payload })),
);

/** The last version of the app without a referral programme. */
const LAST_WITHOUT_REFERRAL = '4.0.7';
const CONFIG_MINUTES = 5;

export const loadGlobalCurrency = (): AppThunk<Promise<void>> => async (dispatch) => {
  const currency = await statusStore.getCurrency();
  dispatch(currencyLoaded({ currency, symbol: symbolOf(currency) }));
};

export const setCurrency =
  (currency: string = DEFAULT_CURRENCY): AppThunk =>
  (dispatch) => {
    void statusStore.setCurrency(currency);
    dispatch(currencyLoaded({ currency, symbol: symbolOf(currency) }));
  };

/**
 * Refreshes the remote configuration, at most every five minutes unless `forceUpdate` is true. The stored configuration
 * is used until the new one arrives.
 */
export const fetchSystemData =
  ({ forceUpdate = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!forceUpdate && !syncExpired(getState().globals.lastExecution, CONFIG_MINUTES)) return;
    try {
      const cached = await keyValueStorage.json<RemoteConfig>(REMOTE_CONFIG);
      // Most screens show `statusMessage` at the top. An earlier version of the app may have stored something other
      // than a text, which would make all these screens fail.
      if (typeof cached?.statusMessage === 'string') dispatch(configFetched(cached));
      const fetched = await CmsClient.fetchRemoteConfig();
      if (!fetched) return;
      const hasReferral = compareVersions(appManifest.version, LAST_WITHOUT_REFERRAL) > 0;
      const config = { ...fetched, isReferalActive: fetched.isReferalActive && hasReferral };
      dispatch(configFetched(config));
      await keyValueStorage.setJSON(REMOTE_CONFIG, config);
      dispatch(configFetchedAt(Date.now()));
    } catch (error) {
      logError('pe_remove_config_handler_error', error);
      dispatch(configFetchedAt(null));
    }
  };

/**
 * Refreshes the list of risky websites, about which the wallet's browser warns the user. If the request fails, the old
 * list stays in use.
 */
export const fetchHighRiskUrls = (): AppThunk<Promise<void>> => async (dispatch) => {
  const urls = await CmsClient.fetchHighRiskUrls();
  if (urls) dispatch(highRiskUrlsFetched(urls));
};

export const fetchBlockedUrls = (): AppThunk<Promise<void>> => async (dispatch) => {
  const urls = await CmsClient.fetchBlockedUrls();
  if (urls) dispatch(blockedUrlsFetched(urls));
};

export const fetchEstimatedFee =
  (family: CoinId): AppThunk<Promise<void>> =>
  async (dispatch) => {
    if (family === COIN.TRX) return;
    dispatch(feeLoading(true));
    const ticker = tickerOf(family);
    if (ticker) await statusStore.setEstimatedNetworkFee(ticker);
    dispatch(feeLoading(false));
  };
