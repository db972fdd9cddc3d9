/** Buying with a card: what can be bought, its quote, the request for the payment, and the user's orders. */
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

/** Amounts are decimal texts. */
export interface BuyCryptoQuote {
  /** Empty when the quote is not to be used. */
  quoteId: string;
  digitalMoney: { symbol: string; amount: string };
  /** The total holds the fee. */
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
  /** What the quote answers, and when it came: it holds for a while only. */
  quoted: (QuoteRequest & { at: number }) | null;
  /** One of `ERROR_TYPES`; false or empty when nothing is wrong. */
  quoteError: string | false;
  isLoadingPaymentRequest: boolean;
  simplexCryptoCurrencies: readonly PricedBuyCryptoAsset[];
  isLoadingCryptoCurrencies: boolean;
  fiatCurrencyLimits: readonly FiatCurrencyLimit[];
  isLoadingFiatCurrencyLimits: boolean;
  paymentHistory: readonly SimplexPayments[];
  /** The latest that was loaded. */
  page?: number;
  loadMore?: boolean;
  isLoadindPaymentHistory: boolean;
  isLoadingPullHistory: boolean;
  /** The partner didn't tell them: what is shown may be old, or not all. */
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

/** By it the partner knows the user. */
function endUserId(): string {
  const address = openAccountsStore().mainAddress();
  if (!address) throw new Error('There is no TRX account');
  return address;
}

// --- Quotes ---

/** Plain digits: a small amount would else be read as "1e-7". */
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

/** The side that was typed stays, the other one is zero. */
const echo = (quote: BuyCryptoQuote, { crypto, requested, amount }: QuoteRequest): BuyCryptoQuote => {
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

/** An answer that something newer has overtaken is of no use: it is about other amounts than those on the screen. */
const quoteAnew = latest();

export const setQuoteError =
  (quoteError: string): AppThunk =>
  (dispatch, getState) => {
    quoteAnew();
    const { quote } = getState().buyCrypto;
    dispatch(quoteFailed({ quoteError, isLoadingQuote: false, quote: { ...quote, quoteId: '' } }));
  };

const requestQuote =
  (userId: string, request: QuoteRequest): AppThunk<Promise<BuyCryptoQuote | null>> =>
  async (dispatch, getState) => {
    const isLatest = quoteAnew();
    dispatch(quoteLoading(true));
    try {
      const answer = await fetchSimplexQuote(userId, request);
      if (!isLatest()) return null;
      const quote = readQuote(answer) ?? echo(getState().buyCrypto.quote, request);
      dispatch(quoteSet({ quote, quoted: { ...request, at: Date.now() }, quoteError: answer.ErrorName ?? '' }));
      return quote;
    } catch (error) {
      logError('zel_fetch_simplex_quote', error);
      dispatch(setQuoteError(ERROR_TYPES.SIMPLEX_UNKOWN));
      return null;
    }
  };

/** Answers what the quote is now, or null when it isn't the one that was asked for here. No amount costs nothing. */
export const fetchQuote =
  (crypto = 'BTC', fiat = 'USD', requested = 'USD', amount = '100'): AppThunk<Promise<BuyCryptoQuote | null>> =>
  async (dispatch, getState) => {
    try {
      if (Number(amount)) return await dispatch(requestQuote(endUserId(), { crypto, fiat, requested, amount }));
      quoteAnew();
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

/** Milliseconds for which a price is good. */
export const QUOTE_LIFETIME = 5 * 60_000;

/** Asks for the same again: prices hold for a while only, and a quote is good for one payment. */
export const renewQuote = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { quoted } = getState().buyCrypto;
  if (quoted) await dispatch(fetchQuote(quoted.crypto, quoted.fiat, quoted.requested, quoted.amount));
};

// --- Payment ---

/** Whether the partner has the order; undefined when it doesn't tell. */
async function isOrdered(userId: string, paymentId: string) {
  const orders = await fetchSimplexPaymentHistory(userId, FIRST_PAGE);
  return orders?.paymentHistory.some((order) => order.paymentId === paymentId);
}

/** Its checkout has yet to open: who asks for the same again goes on with it, if it is there, instead of a second one. */
let waiting: { paymentId: string; wish: string } | undefined;

/** Answers the payment's id, and whether its checkout goes on. */
async function order(payment: Omit<PaymentRequest, 'paymentId' | 'orderId'>, asked: Partial<QuoteRequest> | null) {
  const userId = endUserId();
  const { crypto, address, tag } = payment;
  const wish = [userId, crypto, address, tag, asked?.fiat, asked?.requested, asked?.amount].join();
  if (waiting?.wish === wish) {
    const { paymentId } = waiting;
    const isThere = await isOrdered(userId, paymentId);
    if (isThere !== false) return { paymentId, canGoOn: isThere };
  }
  const [paymentId, orderId] = [globalThis.crypto.randomUUID(), globalThis.crypto.randomUUID()];
  waiting = { paymentId, wish };
  const answer = await fetchSimplexPaymentRequest(userId, { ...payment, paymentId, orderId });
  if (answer && !answer.isKycUpdateRequired) waiting = undefined;
  // A refusal proves nothing: a browser may have sent the request twice by itself, and the second one is refused.
  const canGoOn = answer ? answer.isKycUpdateRequired : await isOrdered(userId, paymentId);
  return { paymentId, canGoOn: canGoOn || undefined };
}

/**
 * Calls back with the payment's id, and whether the partner's checkout goes on with it; that is missing when the request
 * failed. False tells that the user has left meanwhile. While one request runs, no other is sent.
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
      if (canGoOn && !isLeft) waiting = undefined;
    } catch (error) {
      logError('pe_payment_request_simplex', error);
      dispatch(paymentRequestLoading(false));
    }
  };

// --- What can be bought ---

const withPrice = (asset: BuyCryptoAsset, rows: readonly PortfolioRow[]): PricedBuyCryptoAsset => {
  const row = rows.find(({ id }) => id === asset.id);
  if (!row) return asset;
  const { formatedPrice, price, currencySymbol, priceChange, displayPriceChange } = row;
  return { ...asset, formatedPrice, price, currencySymbol, priceChange, displayPriceChange };
};

/** What both the maker offers and the partner supports. */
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

/** What can be paid at once in each currency. */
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
        .catch(() => {}); // Logged where it failed; the orders are at the partner.
      const loadMore = answer.pageCount > answer.page;
      dispatch(historySet({ paymentHistory, page: answer.page, loadMore, isHistoryUnread: false }));
    } catch {
      // Logged where it failed.
      dispatch(historyLoading({ ...noHistoryLoad, isHistoryUnread: true }));
    }
  };

export const loadMoreOrders = (): AppThunk<Promise<void>> => (dispatch, getState) =>
  dispatch(fetchPaymentHistory(Number(getState().buyCrypto.page ?? 0) + 1));

/** The orders of the last time show at once; `onLoaded` then fetches the new ones. */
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
