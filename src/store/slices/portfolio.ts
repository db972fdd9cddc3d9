/** The home list: every asset with its amount over all accounts, its price and value, and the total. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { PORTFOLIO_SWIPER } from '@/config/constants';
import { logError } from '@/config/logging';
import { WALLET_TOKENS, ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { Translator } from '@/i18n/translator';
import { ApiClient, type PortfolioSnapshotItem } from '@/services/api/ApiClient';
import { ChainService } from '@/services/chains/ChainService';
import { CmsClient } from '@/services/cms/CmsClient';
import type { Banner } from '@/services/cms/records';
import { type PortfolioRow, parsePortfolio } from '@/store/assetRows';
import { parsePriceChange } from '@/utils/amounts';
import { normalizeAssetId } from '@/utils/assets';
import { validateId } from '@/utils/texts';
import { syncExpired } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { orderAssets } from '../assetOrder';
import type { AppThunk } from '../thunk';

interface PortfolioState {
  list: readonly PortfolioRow[];
  total: number;
  displayTotal: string | number;
  /** False while nothing was ever fetched in the display currency: the total isn't zero then, but unknown. */
  isTotalKnown: boolean;
  searchValue: string;
  refreshing: boolean;
  refreshControlLoading: boolean;
  totalAccounts: number;
  totalCryptos: number;
  /** End of the last successful fetch; null forces the next one. */
  lastExecution: number | null;
  /** How often the next fetch was forced: one that runs meanwhile answers an older question. */
  resets: number;
  /** The last fetch brought nothing: everything here is older. */
  hasFailed: boolean;
  /** "NAME", "AMOUNT" or "RELEVANCE". */
  orderBy: string;
  /** An empty image stands for the app's own picture of that name. */
  banners: readonly Banner[];
  currencyUsed?: string;
  currencySymbolUsed?: string;
  filter?: unknown;
  filterOption?: unknown;
}

const createInitialState = (): PortfolioState => ({
  list: [],
  total: 0,
  displayTotal: 0,
  isTotalKnown: false,
  searchValue: '',
  refreshing: false,
  refreshControlLoading: false,
  totalAccounts: 0,
  totalCryptos: WALLET_TOKENS.length,
  lastExecution: null,
  resets: 0,
  hasFailed: false,
  orderBy: statusStore.homeOrderBy,
  banners: [{ name: PORTFOLIO_SWIPER.STAKING, image: '', href: '' }],
});

export const Types = {
  LOAD_PORTFOLIO: 'portfolio@load',
  CLEAN_PORTFOLIO: 'portfolio@clean',
  LOAD_FILTER_LIST: 'portfolio@filter',
  SET_FILTER_VALUE: 'portfolio@setFilterValue',
  SET_FILTER_OPT: 'portfolio@setFilterOpt',
  TOGGLE_ELEMENT: 'portfolio@toggle',
  TOGGLE_ALL_ELEMENTS: 'portfolio@toggleAll',
  SET_TOTAL: 'portfolio@setTotal',
  TOTAL_ACCOUNTS: 'portfolio@totalAccounts',
  SET_TOTAL_CRYPTOS: 'portfolio@totalCryptos',
  SET_LAST_EXECUTION: 'portifolio@lastExecution',
  FETCH_FAILED: 'portfolio@fetchFailed',
  RESET_LAST_EXECUTION: 'portifolio@resetExecution',
  START_LOADING: 'portfolio@startLoading',
  STOP_LOADING: 'portfolio@stopLoading',
  START_LOADING_REFRESH: 'portfolio@startRefreshControl',
  STOP_LOADING_REFRESH: 'portfolio@stopRefreshControl',
  UPDATE_LIST_ITEM: 'portfolio@updateItemList',
  SET_ORDERBY_VALUE: 'portfolio@setOrderByValue',
  PORTFOLIO_BANNERS: 'portfolio@banners',
} as const;

const listLoaded = createAction<Pick<PortfolioState, 'list' | 'currencyUsed' | 'currencySymbolUsed'>>(
  Types.LOAD_PORTFOLIO,
);
const listCleaned = createAction<PortfolioState['list']>(Types.CLEAN_PORTFOLIO);
const filterLoaded = createAction<unknown>(Types.LOAD_FILTER_LIST);
const filterValueSet = createAction<string>(Types.SET_FILTER_VALUE);
const filterOptionSet = createAction<unknown>(Types.SET_FILTER_OPT);
const listToggled = createAction<PortfolioState['list']>(Types.TOGGLE_ELEMENT);
const totalSet = createAction<Pick<PortfolioState, 'total' | 'displayTotal' | 'isTotalKnown'>>(Types.SET_TOTAL);
const accountsCounted = createAction<number>(Types.TOTAL_ACCOUNTS);
const cryptosCounted = createAction<number>(Types.SET_TOTAL_CRYPTOS);
const executionSet = createAction(Types.SET_LAST_EXECUTION);
const fetchFailed = createAction(Types.FETCH_FAILED);
export const resetPortfolioTimer = createAction(Types.RESET_LAST_EXECUTION);
const loadingStarted = createAction(Types.START_LOADING);
const loadingStopped = createAction(Types.STOP_LOADING);
const refreshStarted = createAction(Types.START_LOADING_REFRESH);
const refreshStopped = createAction(Types.STOP_LOADING_REFRESH);
const orderSet = createAction<{ order: string; list: PortfolioState['list'] }>(Types.SET_ORDERBY_VALUE);
const bannersLoaded = createAction<PortfolioState['banners']>(Types.PORTFOLIO_BANNERS);

export default createReducer(createInitialState, (builder) =>
  builder
    .addCase(listLoaded, (state, { payload }) => ({ ...state, ...payload, refreshing: false }))
    .addCase(listCleaned, (state, { payload }) => ({ ...state, list: payload, refreshing: false }))
    .addCase(filterLoaded, (state, { payload }) => ({ ...state, filter: payload }))
    .addCase(filterValueSet, (state, { payload }) => ({ ...state, searchValue: payload }))
    .addCase(filterOptionSet, (state, { payload }) => ({ ...state, filterOption: payload }))
    .addCase(listToggled, (state, { payload }) => ({ ...state, list: payload }))
    .addCase(totalSet, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(accountsCounted, (state, { payload }) => ({ ...state, totalAccounts: payload }))
    .addCase(cryptosCounted, (state, { payload }) => ({ ...state, totalCryptos: payload }))
    .addCase(executionSet, (state) => ({ ...state, lastExecution: Date.now(), hasFailed: false }))
    .addCase(fetchFailed, (state) => ({ ...state, hasFailed: true }))
    .addCase(resetPortfolioTimer, (state) => ({ ...state, lastExecution: null, resets: state.resets + 1 }))
    .addCase(loadingStarted, (state) => ({ ...state, refreshing: true }))
    .addCase(loadingStopped, (state) => ({ ...state, refreshing: false }))
    .addCase(refreshStarted, (state) => ({ ...state, refreshControlLoading: true }))
    .addCase(refreshStopped, (state) => ({ ...state, refreshControlLoading: false }))
    .addCase(orderSet, (state, { payload }) => ({ ...state, orderBy: payload.order, list: payload.list }))
    .addCase(bannersLoaded, (state, { payload }) => ({ ...state, banners: payload })),
);

/** @public */
export const cleanPortfolio = () => listCleaned([]);

/** Rebuilds the list from the stored snapshots. */
export const loadPortfolio = (): AppThunk => (dispatch, getState) => {
  const store = openAccountsStore();
  const { globals, portfolio } = getState();
  const snapshots = store.snapshotList();
  const { total, displayTotal, ...rows } = parsePortfolio(snapshots, globals.currency);
  const isTotalKnown =
    total > 0 || snapshots.length === 0 || snapshots.some(({ currency }) => currency === globals.currency);
  const list = orderAssets(rows.list, portfolio.orderBy);
  dispatch(listLoaded({ list, currencyUsed: rows.currency, currencySymbolUsed: rows.currencySymbol }));
  dispatch(totalSet({ total, displayTotal, isTotalKnown }));
  dispatch(accountsCounted(store.all().length));
  dispatch(cryptosCounted(list.length));
};

/** ZEL that is staked counts as held. */
async function stakedZel(assets: readonly { id: string }[]) {
  if (!assets.some(({ id }) => validateId(id, ZEL_TOKEN_ADDRESS))) return new BigNumber(0);
  const accounts = openAccountsStore().filterByFamily(COIN.TRX, true).records;
  const addresses = accounts.map(({ address }) => address);
  const staked = await new ChainService(COIN.TRX).stakingBalance(addresses, ZEL_TOKEN_ADDRESS);
  return BigNumber.sum(0, ...staked.map(({ stakingBalance }) => stakingBalance));
}

const isZel = ({ family, id }: PortfolioSnapshotItem) => validateId(normalizeAssetId(family, id), ZEL_TOKEN_ADDRESS);

function toHolding(item: PortfolioSnapshotItem, staked: BigNumber) {
  const assetId = normalizeAssetId(item.family, item.id);
  const price = new BigNumber(item.priceUsd ?? 0);
  const amount = new BigNumber(item.amount).plus(isZel(item) ? staked : 0);
  const totalPrice = isZel(item) ? price.times(amount) : new BigNumber(item.totalUsd);
  const numbers = { amount: amount.toNumber(), totalPrice: totalPrice.toNumber(), price: price.toNumber() };
  return { assetId, ...numbers, priceChange: parsePriceChange(item.priceVariation ?? 0, numbers.price) };
}

/** All together, or not at all. */
function saveHoldings(
  assets: readonly { id: string; family: CoinId }[],
  holdings: readonly ReturnType<typeof toHolding>[],
  currency: string,
) {
  const store = openAccountsStore();
  const families = new Set(store.all().records.map(({ family }) => family));
  // An asset of which no visible account can hold anything any more counts nothing.
  const abandoned = assets
    .filter(({ family }) => !families.has(family))
    .map(({ id: assetId }) => ({ assetId, amount: 0, totalPrice: 0, price: 0 }));
  store.write(() => {
    store.saveSnapshots([...holdings, ...abandoned].map((holding) => ({ ...holding, currency })));
    store.saveAssetPrices(holdings, currency);
  });
}

export const fetchPortfolio =
  ({ forceUpdate = false } = {}, refresh = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { portfolio, restore, globals } = getState();
    if (restore.fetchingRestoreData || !(forceUpdate || syncExpired(portfolio.lastExecution))) return;
    const { currency } = globals;
    dispatch(refresh ? refreshStarted() : loadingStarted());
    try {
      const assets = openAccountsStore().allPortfolioAssets().records;
      const [items, staked] = await Promise.all([
        ApiClient.fetchPortfolio(assets, currency),
        stakedZel(assets).catch((error) => logError('fetch_portifolio_error', error)),
      ]);
      // The question has changed since: other accounts, other assets, another currency.
      if (getState().portfolio.resets !== portfolio.resets) {
        await dispatch(fetchPortfolio({ forceUpdate: true }, refresh));
        return;
      }
      if (getState().globals.currency === currency) {
        // Without a word about what is staked, ZEL stays as it was last known.
        const known = staked ? items : items.filter((item) => !isZel(item));
        const holdings = known.map((item) => toHolding(item, staked ?? new BigNumber(0)));
        saveHoldings(assets, holdings, currency);
        dispatch(loadPortfolio());
        dispatch(executionSet());
      }
    } catch (error) {
      logError('fetch_portifolio_error', error);
      dispatch(fetchFailed());
    }
    dispatch(loadingStopped());
    dispatch(refreshStopped());
  };

/** Shows an asset in the list at once, or takes it out. */
export const updateItemList =
  (row: PortfolioRow & { hide: boolean }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { list, orderBy, currencyUsed } = getState().portfolio;
    const others = list.filter(({ id }) => id !== row.id);
    if (row.hide) {
      dispatch(listToggled(others));
      return;
    }
    const { id: assetId, amount, totalPrice, price } = row;
    await openAccountsStore().saveSnapshot({ assetId, amount, totalPrice, price, currency: currencyUsed ?? null });
    dispatch(listToggled(orderAssets([...others, row], orderBy)));
  };

export const setOrderByValue =
  (order: string): AppThunk =>
  (dispatch, getState) => {
    statusStore.homeOrderBy = order;
    dispatch(orderSet({ order, list: orderAssets(getState().portfolio.list, order) }));
  };

export const loadPorfolioBanners = (): AppThunk<Promise<void>> => async (dispatch) => {
  try {
    const banners = await CmsClient.fetchBanners(Translator.locale.toLowerCase(), 'portfolio_banners');
    const config = await CmsClient.fetchRemoteConfig();
    const shown = banners.filter(({ name }) => config?.enableSimplex || name !== PORTFOLIO_SWIPER.BUY_CRYPTO);
    if (shown.length > 0) dispatch(bannersLoaded(shown));
  } catch (error) {
    logError('pe_load_staking_banner_reducer_error', error);
  }
};
