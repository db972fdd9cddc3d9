/**
 * Buying crypto with a card: the available currencies, the quote, the request for the payment, and the user's orders. A
 * partner ("Simplex") processes the payments.
 */
import { createAction, createReducer, isAnyOf } from '@reduxjs/toolkit';
import { BigNumber } from 'bignumber.js';
import { FIRST_PAGE } from '@/config/constants';
import { logError } from '@/config/logging';
import { Translator } from '@/i18n/translator';
import { ERROR_TYPES } from '@/services/chains/errors';
import { CmsClient } from '@/services/cms/CmsClient';
import type { Banner } from '@/services/cms/records';
import type { BuyCryptoAsset } from '@/services/simplex/cryptos';
import {
  fetchSimplexCryptoCurrencies,
  fetchSimplexFiatCurrencies,
  fetchSimplexPaymentHistory,
  fetchSimplexPaymentRequest,
  fetchSimplexQuote,
  type PaymentRequest,
  type QuoteAnswer,
  type QuoteRequest,
} from '@/services/simplex/gateway';
import type { PortfolioRow } from '@/store/assetRows';
import { latest } from '@/utils/latest';
import type { SimplexPayments } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';

/** The partner's price offer. All amounts are decimal texts. */
export interface BuyCryptoQuote {
  /** Empty if the user can't pay with this quote. */
  quoteId: string;
  digitalMoney: { symbol: string; amount: string };
  /** `totalAmount` includes the partner's fee. */
  fiatMoney: { symbol: string; baseAmount: string; totalAmount: string };
}

export interface FiatCurrencyLimit {
  fiatCurrency: string;
  minAmount: number | string;
  maxAmount: number | string;
}

type PriceField = 'formatedPrice' | 'price' | 'currencySymbol' | 'priceChange' | 'displayPriceChange';
type PricedBuyCryptoAsset = BuyCryptoAsset & Partial<Pick<PortfolioRow, PriceField>>;

interface BuyCryptoState {
  isLoadingQuote: boolean;
  quote: BuyCryptoQuote;
  /**
   * The request that the quote belongs to, and the time of its response. The quote is only valid for `QUOTE_LIFETIME`.
   */
  quoted: (QuoteRequest & { at: number }) | null;
  /** The last error, a value of `ERROR_TYPES`. False or an empty text if there is none. */
  quoteError: string | false;
  isLoadingPaymentRequest: boolean;
  simplexCryptoCurrencies: readonly PricedBuyCryptoAsset[];
  isLoadingCryptoCurrencies: boolean;
  fiatCurrencyLimits: readonly FiatCurrencyLimit[];
  isLoadingFiatCurrencyLimits: boolean;
  paymentHistory: readonly SimplexPayments[];
  /** Number of the last page of orders that was loaded. */
  page?: number;
  loadMore?: boolean;
  isLoadindPaymentHistory: boolean;
  isLoadingPullHistory: boolean;
  /** True if the partner didn't return the orders. The orders on the screen may be outdated or incomplete then. */
  isHistoryUnread: boolean;
  bannerList: readonly Banner[];
  isLoadingBanners: boolean;
}

const initialState: BuyCryptoState = {
  isLoadingQuote: false,
  quote: {
    quoteId: '',
    digitalMoney: { symbol: '', amount: '' },
    fiatMoney: { symbol: '', baseAmount: '', totalAmount: '' },
  },
  quoted: null,
  quoteError: false,
  isLoadingPaymentRequest: false,
  simplexCryptoCurrencies: [],
  isLoadingCryptoCurrencies: false,
  fiatCurrencyLimits: [],
  isLoadingFiatCurrencyLimits: false,
  paymentHistory: [],
  isLoadindPaymentHistory: false,
  isLoadingPullHistory: false,
  isHistoryUnread: false,
  bannerList: [],
  isLoadingBanners: false,
};

/** @public */
export const Types = {
  QUOTE_LOADING: 'buyCrypto@simplexQuoteLoading',
  SET_QUOTE: 'buyCrypto@simplexQuote',
  QUOTE_ERROR: 'buyCrypto@quoteError',
  PAYMENT_REQ_LOADING: 'buyCrypto@paymentRequestLoading',
  SET_SIMPLEX_CRYPTO_CURRENCIES: 'buyCrypto@setCryptoCurrencies',
  SIMPLEX_CRYPTO_CURRENCIES_LOADING: 'buyCrypto@cryptoCurrenciesLoading',
  SET_FIAT_CURRENCY_LIMITS: 'buyCrypto@fiatCurrencyLimits',
  SIMPLEX_LIMITS_LOADING: 'buyCrypto@fiatCurrencyLimitsLoading',
  SIMPLEX_PAYMENT_HISTORY: 'buyCrypto@paymentHistory',
  SIMPLEX_PAYMENT_HISTORY_LOADING: 'buyCrypto@paymentHistoryLoading',
  SIMPLEX_BANNERS: 'buyCrypto@simplexBanners',
  LOADING_BANNERS: 'buyCrypto@loadingBanners',
} as const;

type Fields<Name extends keyof BuyCryptoState> = Pick<BuyCryptoState, Name>;

const quoteLoading = createAction<boolean>(Types.QUOTE_LOADING);
const quoteSet = createAction<Fields<'quote' | 'quoted' | 'quoteError'>>(Types.SET_QUOTE);
const quoteFailed = createAction<Fields<'quote' | 'quoteError' | 'isLoadingQuote'>>(Types.QUOTE_ERROR);
const paymentRequestLoading = createAction<boolean>(Types.PAYMENT_REQ_LOADING);
const cryptosSet = createAction<BuyCryptoState['simplexCryptoCurrencies']>(Types.SET_SIMPLEX_CRYPTO_CURRENCIES);
const cryptosLoading = createAction<boolean>(Types.SIMPLEX_CRYPTO_CURRENCIES_LOADING);
const limitsSet = createAction<BuyCryptoState['fiatCurrencyLimits']>(Types.SET_FIAT_CURRENCY_LIMITS);
const limitsLoading = createAction<boolean>(Types.SIMPLEX_LIMITS_LOADING);
const historySet = createAction<Fields<'paymentHistory' | 'page' | 'loadMore' | 'isHistoryUnread'>>(
  Types.SIMPLEX_PAYMENT_HISTORY,
);
const historyLoading = createAction<
  Fields<'isLoadindPaymentHistory' | 'isLoadingPullHistory'> & Partial<Fields<'isHistoryUnread'>>
>(Types.SIMPLEX_PAYMENT_HISTORY_LOADING);
const bannersSet = createAction<BuyCryptoState['bannerList']>(Types.SIMPLEX_BANNERS);
const bannersLoading = createAction<boolean>(Types.LOADING_BANNERS);

const noHistoryLoad = { isLoadindPaymentHistory: false, isLoadingPullHistory: false };

const buyCryptoReducer = createReducer(initialState, (builder) =>
  builder
    .addCase(quoteLoading, (state, { payload }) => ({ ...state, isLoadingQuote: payload }))
    .addCase(quoteSet, (state, { payload }) => ({ ...state, ...payload, isLoadingQuote: false }))
    .addCase(paymentRequestLoading, (state, { payload }) => ({ ...state, isLoadingPaymentRequest: payload }))
    .addCase(cryptosSet, (state, { payload }) => ({
      ...state,
      simplexCryptoCurrencies: payload,
      isLoadingCryptoCurrencies: false,
    }))
    .addCase(cryptosLoading, (state, { payload }) => ({ ...state, isLoadingCryptoCurrencies: payload }))
    .addCase(limitsSet, (state, { payload }) => ({
      ...state,
      fiatCurrencyLimits: payload,
      isLoadingFiatCurrencyLimits: false,
    }))
    .addCase(limitsLoading, (state, { payload }) => ({ ...state, isLoadingFiatCurrencyLimits: payload }))
    .addCase(historySet, (state, { payload }) => ({ ...state, ...payload, ...noHistoryLoad }))
    .addCase(bannersSet, (state, { payload }) => ({ ...state, bannerList: payload, isLoadingBanners: false }))
    .addCase(bannersLoading, (state, { payload }) => ({ ...state, isLoadingBanners: payload }))
    .addMatcher(isAnyOf(quoteFailed, historyLoading), (state, { payload }) => ({ ...state, ...payload })),
);
export default buyCryptoReducer;

/** Returns the id by which the partner identifies the user: the wallet's main TRON address. */
function endUserId(): string {
  const address = openAccountsStore().mainAddress();
  if (!address) throw new Error('There is no TRX account');
  return address;
}

// --- Quotes ---

/** Converts an amount to text without an exponent. `String` would turn a small amount into "1e-7". */
const toText = (amount: number | string | null | undefined) => {
  const decimal = new BigNumber(amount ?? 0);
  return decimal.isFinite() ? decimal.toFixed() : '0';
};

function readQuote({ QuoteID = '', DigitalMoney, FiatMoney }: QuoteAnswer): BuyCryptoQuote | undefined {
  if (!DigitalMoney?.Currency || !FiatMoney?.Currency) return;
  return {
    quoteId: QuoteID,
    digitalMoney: { symbol: DigitalMoney.Currency, amount: toText(DigitalMoney.Amount) },
    fiatMoney: {
      symbol: FiatMoney.Currency,
      baseAmount: toText(FiatMoney.BaseAmount),
      totalAmount: toText(FiatMoney.TotalAmount),
    },
  };
}

/** Returns a quote without a price: the amount that the user typed stays, and the other amount is 0. */
const withoutPrice = (quote: BuyCryptoQuote, { crypto, requested, amount }: QuoteRequest): BuyCryptoQuote => {
  const { digitalMoney, fiatMoney } = quote;
  return requested === crypto
    ? {
        quoteId: '',
        digitalMoney: { ...digitalMoney, amount },
        fiatMoney: { ...fiatMoney, baseAmount: '0', totalAmount: '0' },
      }
    : {
        quoteId: '',
        digitalMoney: { ...digitalMoney, amount: '0' },
        fiatMoney: { ...fiatMoney, totalAmount: amount },
      };
};

/** Used to ignore the response to an older request, which may be for other amounts than those on the screen. */
const askForQuote = latest();

export const setQuoteError =
  (quoteError: string): AppThunk =>
  (dispatch, getState) => {
    askForQuote();
    const { quote } = getState().buyCrypto;
    dispatch(quoteFailed({ quoteError, isLoadingQuote: false, quote: { ...quote, quoteId: '' } }));
  };

const requestQuote =
  (userId: string, request: QuoteRequest): AppThunk<Promise<BuyCryptoQuote | null>> =>
  async (dispatch, getState) => {
    const isLatest = askForQuote();
    dispatch(quoteLoading(true));
    try {
      const answer = await fetchSimplexQuote(userId, request);
      if (!isLatest()) return null;
      const quote = readQuote(answer) ?? withoutPrice(getState().buyCrypto.quote, request);
      dispatch(quoteSet({ quote, quoted: { ...request, at: Date.now() }, quoteError: answer.ErrorName ?? '' }));
      return quote;
    } catch (error) {
      logError('zel_fetch_simplex_quote', error);
      dispatch(setQuoteError(ERROR_TYPES.SIMPLEX_UNKOWN));
      return null;
    }
  };

/**
 * Fetches a quote for an amount. Resolves with null if the request failed, or if a newer request has replaced it. If
 * the amount is 0, resolves with an empty quote without sending a request.
 */
export const fetchQuote =
  (crypto = 'BTC', fiat = 'USD', requested = 'USD', amount = '100'): AppThunk<Promise<BuyCryptoQuote | null>> =>
  async (dispatch, getState) => {
    try {
      if (Number(amount)) return await dispatch(requestQuote(endUserId(), { crypto, fiat, requested, amount }));
      askForQuote();
      dispatch(quoteLoading(true));
      const { digitalMoney, fiatMoney } = getState().buyCrypto.quote;
      const quote = {
        quoteId: '',
        digitalMoney: { ...digitalMoney, amount: '0' },
        fiatMoney: { ...fiatMoney, baseAmount: '0', totalAmount: '0' },
      };
      dispatch(quoteSet({ quote, quoted: null, quoteError: false }));
      return quote;
    } catch (error) {
      logError('zel_teste_err', error);
      return null;
    }
  };

/** How long a quote is valid, in milliseconds. */
export const QUOTE_LIFETIME = 5 * 60_000;

/**
 * Requests a new quote for the same amounts and currencies as the last one. That is necessary when the last quote has
 * expired or was used, because each quote is valid for a limited time and for one payment.
 */
export const renewQuote = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { quoted } = getState().buyCrypto;
  if (quoted) await dispatch(fetchQuote(quoted.crypto, quoted.fiat, quoted.requested, quoted.amount));
};

// --- Payment ---

/** Resolves with whether the partner has an order with this id, or with undefined if the partner doesn't answer. */
async function isOrdered(userId: string, paymentId: string) {
  const orders = await fetchSimplexPaymentHistory(userId, FIRST_PAGE);
  return orders?.paymentHistory.some((order) => order.paymentId === paymentId);
}

/**
 * The last order whose checkout page hasn't been opened yet. `wish` describes the purchase: it joins the user, the
 * currencies, the amount and the receiver. If the user starts the same purchase again and the partner has this order,
 * its checkout page is opened instead of creating a second order.
 */
let unopenedOrder: { paymentId: string; wish: string } | undefined;

/**
 * Creates an order at the partner. If there already is an order for the same purchase whose checkout page wasn't
 * opened, returns that order instead. `canGoOn` is true if the checkout page can be opened now.
 */
async function order(payment: Omit<PaymentRequest, 'paymentId' | 'orderId'>, asked: Partial<QuoteRequest> | null) {
  const userId = endUserId();
  const { crypto, address, tag } = payment;
  const wish = [userId, crypto, address, tag, asked?.fiat, asked?.requested, asked?.amount].join();
  if (unopenedOrder?.wish === wish) {
    const { paymentId } = unopenedOrder;
    const isThere = await isOrdered(userId, paymentId);
    if (isThere !== false) return { paymentId, canGoOn: isThere };
  }
  const paymentId = globalThis.crypto.randomUUID();
  const orderId = globalThis.crypto.randomUUID();
  unopenedOrder = { paymentId, wish };
  const answer = await fetchSimplexPaymentRequest(userId, { ...payment, paymentId, orderId });
  if (answer && !answer.isKycUpdateRequired) unopenedOrder = undefined;
  // The partner may have the order although the request failed. A browser sometimes sends a request twice, and the
  // partner refuses the second one. So the partner's list of orders is checked.
  const canGoOn = answer ? answer.isKycUpdateRequired : await isOrdered(userId, paymentId);
  return { paymentId, canGoOn: canGoOn || undefined };
}

/**
 * Requests a payment, and calls `onAnswer` with its id and `isKycUpdateRequired`. That name comes from the partner's
 * response and is misleading: true means that the checkout page can be opened, and undefined means that it can't.
 * `onAnswer` returns false if the user has left the screen in the meantime. Does nothing while another request is
 * running.
 */
export const fetchPaymentRequest =
  (
    quoteId: string,
    crypto: string,
    address: string,
    tag = '',
    onAnswer: (paymentId: string, isKycUpdateRequired?: boolean) => unknown,
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { isLoadingPaymentRequest, quoted } = getState().buyCrypto;
    if (isLoadingPaymentRequest) return;
    dispatch(paymentRequestLoading(true));
    try {
      const { paymentId, canGoOn } = await order({ quoteId, crypto, address, tag }, quoted);
      dispatch(paymentRequestLoading(false));
      const isLeft = onAnswer(paymentId, canGoOn) === false;
      if (canGoOn && !isLeft) unopenedOrder = undefined;
    } catch (error) {
      logError('pe_payment_request_simplex', error);
      dispatch(paymentRequestLoading(false));
    }
  };

// --- Available currencies ---

const withPrice = (asset: BuyCryptoAsset, rows: readonly PortfolioRow[]): PricedBuyCryptoAsset => {
  const row = rows.find(({ id }) => id === asset.id);
  if (!row) return asset;
  const { formatedPrice, price, currencySymbol, priceChange, displayPriceChange } = row;
  return { ...asset, formatedPrice, price, currencySymbol, priceChange, displayPriceChange };
};

/** Fetches the currencies that can be bought. The wallet's CMS must list them, and the partner must support them. */
export const fetchCryptoCurrencies = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!getState().globals.remoteConfig.enableSimplex) dispatch(cryptosSet([]));
  dispatch(cryptosLoading(true));
  try {
    const [offered, supported] = await Promise.all([
      CmsClient.fetchSimplexCryptoCurrencies(),
      fetchSimplexCryptoCurrencies(),
    ]);
    if (!offered || !supported) throw new Error('It is unknown what can be bought');
    const tickers = new Set(supported.map(({ TickerSymbol }) => TickerSymbol));
    const rows = getState().portfolio.list;
    dispatch(cryptosSet(offered.filter(({ abbr }) => tickers.has(abbr)).map((asset) => withPrice(asset, rows))));
  } catch (error) {
    logError('pe_fetch_crypto_currencies', error);
    dispatch(cryptosLoading(false));
  }
};

/** Fetches the smallest and the largest payment that the partner accepts in each currency. */
export const fetchFiatLimits = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(limitsLoading(true));
  try {
    const currencies = await fetchSimplexFiatCurrencies();
    if (!currencies) throw new Error('The currencies are unknown');
    dispatch(
      limitsSet(
        currencies.map(({ TickerSymbol, MinAmount, MaxAmount }) => ({
          fiatCurrency: TickerSymbol,
          minAmount: MinAmount,
          maxAmount: MaxAmount,
        })),
      ),
    );
  } catch (error) {
    logError('pe_fetch_fiat_currencies', error);
    dispatch(limitsLoading(false));
  }
};

export const fetchBannerList = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (!getState().globals.remoteConfig.enableSimplex) dispatch(bannersSet([]));
  dispatch(bannersLoading(true));
  try {
    dispatch(bannersSet(await CmsClient.fetchBanners(Translator.locale.toLowerCase(), 'buycrypto_banners')));
  } catch (error) {
    logError('pe_load_staking_banner_reducer_error', error);
    dispatch(bannersLoading(false));
  }
};

// --- Orders ---

export const fetchPaymentHistory =
  (page = FIRST_PAGE, isPull = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(historyLoading({ isLoadindPaymentHistory: !isPull, isLoadingPullHistory: isPull }));
    try {
      const answer = await fetchSimplexPaymentHistory(endUserId(), page);
      if (!answer) throw new Error('The orders are unknown');
      const known = page === FIRST_PAGE ? [] : getState().buyCrypto.paymentHistory;
      const ids = new Set(known.map(({ paymentId }) => paymentId));
      const paymentHistory = [...known, ...answer.paymentHistory.filter(({ paymentId }) => !ids.has(paymentId))];
      openAccountsStore()
        .clearAndSavePaymentHistory(paymentHistory)
        .catch(() => {}); // The partner has the orders, so nothing is lost if they can't be stored here.
      const loadMore = answer.pageCount > answer.page;
      dispatch(historySet({ paymentHistory, page: answer.page, loadMore, isHistoryUnread: false }));
    } catch {
      // `fetchSimplexPaymentHistory` has logged the error.
      dispatch(historyLoading({ ...noHistoryLoad, isHistoryUnread: true }));
    }
  };

export const loadMoreOrders = (): AppThunk<Promise<void>> => (dispatch, getState) =>
  dispatch(fetchPaymentHistory(Number(getState().buyCrypto.page ?? 0) + 1));

/** Shows the stored orders, and then calls `onLoaded`, which fetches the new ones. */
export const loadPaymentHistoryFromCache =
  (onLoaded: () => void): AppThunk =>
  (dispatch) => {
    try {
      const paymentHistory = openAccountsStore().getPaymentHistory();
      dispatch(historySet({ paymentHistory, page: FIRST_PAGE, loadMore: false, isHistoryUnread: false }));
      onLoaded();
    } catch (error) {
      logError('pe_load_simplex_realm', error);
    }
  };
