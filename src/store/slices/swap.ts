/**
 * State that the swap screens share: the pairs that can be swapped, the prices of the selected pair, the VIP tier
 * (which lowers the exchange's fee), and the network fee.
 */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, Version } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import type { FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { t } from '@/i18n/translator';
import { ApiClient, type KeyPair, type KeyPairPrice } from '@/services/api/ApiClient';
import { ChainService } from '@/services/chains/ChainService';
import { ERROR_TYPES, OperationError, reasonOf } from '@/services/chains/errors';
import { canSelectTxPriority } from '@/services/chains/sendRules';
import type { ProviderTier, SwapForm, SwapPairInfo } from '@/services/swap/arithmetic';
import { parseTokenList, type SwapToken } from '@/services/swap/tokenLists';
import { getVipTier, getVipTierListData, type VipTier } from '@/services/swap/vipTiers';
import { type ZelFee, zelFeeTransfer } from '@/services/swap/zelFee';
import { CRYPTO_PRECISION } from '@/utils/amounts';
import { type FeeEstimate, normalizeAssetId } from '@/utils/assets';
import type { SwapLinkData } from '@/utils/invoice';
import { latest } from '@/utils/latest';
import { syncExpired } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { createPriceWatch } from '../priceWatch';
import type { AppThunk } from '../thunk';

/** The prices of the selected pair. The amounts are numbers before the first load, and decimal texts afterwards. */
export interface SwapPrices {
  /** The amount that the user gets for one unit of the currency that is paid. */
  price: string | number;
  minAmountPay: string | number;
  minAmountGet: string | number;
  maxAmountPay: string | number;
  providerTiers: readonly ProviderTier[];
  /** The amount of ZEL that one unit of the paid currency is worth. */
  swapTokenPrice?: string;
  usdPrice?: string;
}

interface SwapState {
  /** The content of a link or QR code for a swap. Stored until the swap screen is open and the pairs are loaded. */
  link: SwapLinkData | null;
  keyPairs: readonly KeyPair[];
  swapTokens: readonly SwapToken[];
  loading: boolean;
  /** True if the user started the refresh by pulling the screen down. */
  loadingPull: boolean;
  prices: SwapPrices;
  fetchError: boolean;
  fetchKeyPairError: boolean;
  fetchVipTierError: boolean;
  isLoadingKeyPair: boolean;
  vipTier: VipTier | null;
  vipTierList: readonly VipTier[];
  isLoadingVipTier: boolean;
  isLoadingVipTierList: boolean;
  /** The network fee of the deposit (the transfer to the exchange), in the chain's main coin. */
  networkFee: string;
  /** The fee estimates from which `networkFee` was calculated. */
  feeLevels?: FeeEstimate;
  errorCalcFee: boolean;
  errorCalcFeeMessage: string;
  isLoadingNetworkFee: boolean;
}

const initialState: SwapState = {
  link: null,
  keyPairs: [],
  swapTokens: [],
  loading: false,
  loadingPull: false,
  prices: { minAmountPay: 0, minAmountGet: 0, maxAmountPay: 0, price: 0, providerTiers: [] },
  fetchError: false,
  fetchKeyPairError: false,
  fetchVipTierError: false,
  isLoadingKeyPair: false,
  vipTier: null,
  vipTierList: [],
  isLoadingVipTier: false,
  isLoadingVipTierList: false,
  networkFee: '0',
  errorCalcFee: false,
  errorCalcFeeMessage: '',
  isLoadingNetworkFee: false,
};

/** @public */
export const Types = {
  LOAD_TOKENS: 'swap@load',
  START_LOADING: 'swap@startLoading',
  STOP_LOADING: 'swap@stopLoading',
  LOAD_PRICES: 'swap@loadPrices',
  FETCH_ERROR: 'swap@fetchPriceError',
  FETCH_KEYPAIR_ERROR: 'swap@fetchKeyPairError',
  SET_LINK: 'swap@setLink',
  FETCH_VIPTIER_ERROR: 'swap@fetchVipTierError',
  START_LOADING_KEYPAIR: 'swap@startLoadingKeyPair',
  LOAD_VIPTIER: 'swap@loadVipTier',
  LOAD_VIPTIER_LIST: 'swap@loadVipTierList',
  START_LOADING_VIP: 'swap@startLoadingVip',
  STOP_LOADING_VIP: 'swap@stopLoadingVip',
  START_LOADING_VIP_LIST: 'swap@startLoadingVipList',
  STOP_LOADING_VIP_LIST: 'swap@stopLoadingVipList',
  START_LOADING_PULL: 'swap@startLoadingPull',
  STOP_LOADING_PULL: 'swap@StopLoadingPull',
  LOAD_NETWORKFEE: 'swap@loadNetworkFee',
  NETWORK_FEE: 'swap@networkFee',
} as const;

const tokensLoaded = createAction<Pick<SwapState, 'keyPairs' | 'swapTokens'>>(Types.LOAD_TOKENS);
const loadingStarted = createAction(Types.START_LOADING);
const loadingStopped = createAction(Types.STOP_LOADING);
const pricesLoaded = createAction<SwapPrices>(Types.LOAD_PRICES);
const fetchFailed = createAction(Types.FETCH_ERROR);
const keyPairsFailed = createAction(Types.FETCH_KEYPAIR_ERROR);
const vipTierFailed = createAction(Types.FETCH_VIPTIER_ERROR);
const keyPairsStarted = createAction(Types.START_LOADING_KEYPAIR);
const vipTierLoaded = createAction<VipTier>(Types.LOAD_VIPTIER);
const vipTierListLoaded = createAction<readonly VipTier[]>(Types.LOAD_VIPTIER_LIST);
export const setSwapLink = createAction<SwapLinkData | null>(Types.SET_LINK);
const vipTierStarted = createAction(Types.START_LOADING_VIP);
const vipTierStopped = createAction(Types.STOP_LOADING_VIP);
const vipTierListStarted = createAction(Types.START_LOADING_VIP_LIST);
const vipTierListStopped = createAction(Types.STOP_LOADING_VIP_LIST);
const pullStarted = createAction(Types.START_LOADING_PULL);
const pullStopped = createAction(Types.STOP_LOADING_PULL);
const networkFeeLoading = createAction<boolean>(Types.LOAD_NETWORKFEE);
const networkFeeSet = createAction<
  Pick<SwapState, 'networkFee' | 'errorCalcFee' | 'feeLevels'> & { errorCalcFeeMessage?: string }
>(Types.NETWORK_FEE);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(tokensLoaded, (state, { payload }) => ({
      ...state,
      ...payload,
      fetchKeyPairError: false,
      isLoadingKeyPair: false,
    }))
    .addCase(setSwapLink, (state, { payload }) => ({ ...state, link: payload }))
    .addCase(loadingStarted, (state) => ({ ...state, loading: true }))
    .addCase(loadingStopped, (state) => ({ ...state, loading: false }))
    .addCase(pricesLoaded, (state, { payload }) => ({ ...state, prices: payload, fetchError: false }))
    .addCase(fetchFailed, (state) => ({ ...state, fetchError: true }))
    .addCase(keyPairsFailed, (state) => ({ ...state, fetchKeyPairError: true, isLoadingKeyPair: false }))
    .addCase(vipTierFailed, (state) => ({ ...state, fetchVipTierError: true, isLoadingVipTier: false, vipTier: null }))
    .addCase(keyPairsStarted, (state) => ({ ...state, isLoadingKeyPair: true }))
    .addCase(vipTierLoaded, (state, { payload }) => ({
      ...state,
      vipTier: payload,
      isLoadingVipTier: false,
      fetchVipTierError: false,
    }))
    .addCase(vipTierListLoaded, (state, { payload }) => ({
      ...state,
      vipTierList: payload,
      isLoadingVipTierList: false,
    }))
    .addCase(vipTierStarted, (state) => ({ ...state, isLoadingVipTier: true }))
    .addCase(vipTierStopped, (state) => ({ ...state, isLoadingVipTier: false }))
    .addCase(vipTierListStarted, (state) => ({ ...state, isLoadingVipTierList: true }))
    .addCase(vipTierListStopped, (state) => ({ ...state, isLoadingVipTierList: false }))
    .addCase(pullStarted, (state) => ({ ...state, loadingPull: true }))
    .addCase(pullStopped, (state) => ({ ...state, loadingPull: false }))
    .addCase(networkFeeLoading, (state, { payload }) => ({ ...state, isLoadingNetworkFee: payload }))
    .addCase(networkFeeSet, (state, { payload }) => ({ ...state, errorCalcFeeMessage: '', ...payload })),
);

const swapVersions = () => ({ appVersion: appManifest.version, coreVersion: Version });

// --- Pairs ---

/**
 * When the pairs were last requested, in milliseconds. Used to request them at most once a minute. 0 allows the next
 * request at once.
 */
let keyPairsAskedAt = 0;

/** Fetches all pairs that can be swapped. Converts their token ids to the form that the wallet uses. */
export async function readKeyPairs(): Promise<KeyPair[]> {
  const pairs = await ApiClient.fetchKeyPairs(swapVersions());
  return pairs.map((pair) => ({
    ...pair,
    baseTokenId: normalizeAssetId(pair.baseFamily, pair.baseTokenId),
    quoteTokenId: normalizeAssetId(pair.quoteFamily, pair.quoteTokenId),
  }));
}

/** Refreshes the list of pairs, at most once a minute. */
export const fetchKeyPairs =
  (onLoaded?: () => void): AppThunk<Promise<void>> =>
  async (dispatch) => {
    if (!syncExpired(keyPairsAskedAt)) return;
    dispatch(keyPairsStarted());
    keyPairsAskedAt = Date.now();
    try {
      const keyPairs = await readKeyPairs();
      dispatch(tokensLoaded({ keyPairs, swapTokens: parseTokenList(keyPairs) }));
      onLoaded?.();
    } catch (error) {
      logError('swap_keyPairs', error);
      dispatch(keyPairsFailed());
      keyPairsAskedAt = 0;
    }
  };

// --- Prices ---

export type PricedPair = Pick<SwapPairInfo, 'baseTokenId' | 'quoteTokenId' | 'baseFamily' | 'quoteFamily'>;

const POLL_PAUSE = 15_000;

const watch = createPriceWatch<PricedPair>(
  (one, other) => one.baseTokenId === other.baseTokenId && one.quoteTokenId === other.quoteTokenId,
);

export async function readPrice(pair: PricedPair): Promise<KeyPairPrice | undefined> {
  const entries = await ApiClient.fetchKeyPairPrices(pair, swapVersions());
  return entries.find(({ direction }) => direction === 'BUY' || direction === 'SELL');
}

function toPrices(entry: KeyPairPrice, amount: string): SwapPrices | undefined {
  const { providerTiers, priceWithSpread, basePrecision = CRYPTO_PRECISION, minAmount, maxAmount } = entry;
  const band = providerTiers?.find(({ baseAmount }) => Number(baseAmount) >= Number(amount));
  if (!band) return;
  return {
    price: String(priceWithSpread),
    minAmountPay: new BigNumber(minAmount).toFixed(basePrecision, BigNumber.ROUND_DOWN),
    minAmountGet: new BigNumber(minAmount).times(priceWithSpread).minus(band.quoteFee).toString(),
    maxAmountPay: String(maxAmount),
    providerTiers,
    ...(entry.zelPriceWithSpread !== undefined && { swapTokenPrice: String(entry.zelPriceWithSpread) }),
    ...(entry.usdPrice !== undefined && { usdPrice: String(entry.usdPrice) }),
  };
}

const refreshPrices =
  (pair: PricedPair, amount: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const entry = await readPrice(pair);
    if (!watch.isWanted(pair)) return;
    const prices = entry && toPrices(entry, amount);
    if (prices) {
      watch.keep(pair);
      dispatch(pricesLoaded(prices));
    } else if (!entry || !watch.isKept(pair)) {
      dispatch(fetchFailed());
    }
  };

export const removeManualSubscribeFetchkeyPairs = (): AppThunk => watch.stop;

/** @public */
export const manualSubscribeFetchkeyPairs =
  (pair: PricedPair, amount: string): AppThunk =>
  (dispatch) => {
    watch.want(pair);
    watch.start(() => {
      dispatch(refreshPrices(pair, amount)).catch((error) => {
        logError('swap_fetch_swap_prices_subscribe', error);
        if (watch.isWanted(pair)) dispatch(fetchFailed());
      });
    }, POLL_PAUSE);
  };

const load = latest();

export const fetchSwapPrices =
  (pair: PricedPair, amount: string, subscribe = true, pull = false): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isLatest = load();
    dispatch(pull ? pullStarted() : loadingStarted());
    try {
      dispatch(removeManualSubscribeFetchkeyPairs());
      watch.want(pair);
      if (subscribe) dispatch(manualSubscribeFetchkeyPairs(pair, amount));
      await dispatch(refreshPrices(pair, amount));
    } catch (error) {
      logError('swap_fetch_swap_prices', error);
      if (watch.isWanted(pair)) dispatch(fetchFailed());
    }
    if (pull) dispatch(pullStopped());
    // If a newer request for a price is still running, `loading` stays true.
    if (isLatest()) dispatch(loadingStopped());
  };

// --- VIP tiers, which lower the exchange's fee ---

export const loadVipTierList = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(vipTierListStarted());
  try {
    dispatch(vipTierListLoaded(await getVipTierListData()));
  } catch (error) {
    logError('swap_load_viptier_list', error);
    dispatch(fetchFailed());
    dispatch(vipTierListLoaded([]));
  }
};

/** Loads the VIP tier of an address. If `amount` is given, also refreshes the swap's exchange rate for this amount. */
export const loadVipTier =
  (
    address: string,
    pairKey = '',
    amount: { youPayAmount: string } | null = null,
    onAnswer?: (tier: VipTier | null) => void,
  ): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(vipTierStarted());
    try {
      const tier = await getVipTier(address, pairKey);
      if (amount && watch.wanted) await dispatch(refreshPrices(watch.wanted, amount.youPayAmount));
      dispatch(vipTierLoaded(tier));
      onAnswer?.(tier);
    } catch (error) {
      logError('swap_load_viptier', error);
      dispatch(vipTierFailed());
      onAnswer?.(null);
    }
  };

// --- Network fee ---

const askFee = latest();

/** Calculates the network fee of the deposit, which is the transfer from the user to the exchange. */
export const calcNetworkFee =
  (
    { selectedAsset, amount, available }: SwapForm,
    priority: FeePriority,
    zelFee: ZelFee | null = null,
  ): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isLatest = askFee();
    dispatch(networkFeeLoading(true));
    let answer: Parameters<typeof networkFeeSet>[0];
    try {
      const { family, assetId, abbr, precision } = selectedAsset;
      const store = openAccountsStore();
      // Refreshes the exchange's deposit addresses first. A deposit to an address that the exchange doesn't use any
      // more would be lost.
      await statusStore.setSwapDepositAddress();
      const feeLevels = canSelectTxPriority(family) ? await statusStore.fetchFeeLevels(family) : undefined;
      const transfer = {
        to: statusStore.getSwapDepositAddressByNetwork(family).address ?? '',
        from: store.currentAddress ?? '',
        token: { id: assetId, name: store.getAsset(family)?.name ?? '', abbr, amount, precision, value: available },
        feeLevels,
        ...(family === COIN.TRX && zelFee && { first: zelFeeTransfer(zelFee) }),
      };
      const fee = await new ChainService(family).calcFee(transfer, priority);
      if (typeof fee !== 'string') throw new OperationError(ERROR_TYPES.CALC_FEE);
      answer = { networkFee: fee, feeLevels, errorCalcFee: false };
    } catch (error) {
      logError('pe_swap_get_network_fee', error);
      const errorCalcFeeMessage = reasonOf(error) ?? t('scanPayment.makePayment.error.calcFeeError');
      answer = { networkFee: '0', errorCalcFee: true, errorCalcFeeMessage };
    }
    if (!isLatest()) return;
    dispatch(networkFeeSet(answer));
    dispatch(networkFeeLoading(false));
  };
