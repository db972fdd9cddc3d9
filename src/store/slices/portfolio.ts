/**
 * The list on the home screen: each asset with its amount in all accounts, its price and its value, and the total of
 * all values.
 */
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
import { normalizeAssetId, normalizeFamily } from '@/utils/assets';
import { validateId } from '@/utils/texts';
import { syncExpired } from '@/utils/time';
import { createSum, heldOnHome } from '@/wallet/accounts/heldOnHome';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { orderAssets } from '../assetOrder';
import { showAtHome, tokensNewToHome } from '../publishedTokens';
import type { AppThunk } from '../thunk';

interface PortfolioState {
  list: readonly PortfolioRow[];
  total: number;
  displayTotal: string | number;
  /** False if no amounts were ever fetched in the display currency. The total is unknown then, not zero. */
  isTotalKnown: boolean;
  /**
   * False if the price of an asset that the user holds is only known in another currency. The total is incomplete then.
   */
  isTotalWhole: boolean;
  searchValue: string;
  refreshing: boolean;
  refreshControlLoading: boolean;
  totalAccounts: number;
  totalCryptos: number;
  /**
   * Time of the last successful fetch. Used to fetch the list at most once a minute. Null allows the next fetch at
   * once.
   */
  lastExecution: number | null;
  /**
   * Counts how often `lastExecution` was reset, for example because the user has added an account. If this number
   * changes during a fetch, the response is outdated.
   */
  resets: number;
  /** True if the last fetch failed, so that the amounts may be outdated. */
  hasFailed: boolean;
  /** The order of the list: "NAME", "AMOUNT" or "RELEVANCE". */
  orderBy: string;
  /**
   * The banners at the top of the home screen. If `image` is empty, the app's own picture for the banner's `name` is
   * shown.
   */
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
  isTotalWhole: true,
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
  BALANCES_OUTDATED: 'portfolio@balancesOutdated',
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
const totalSet = createAction<Pick<PortfolioState, 'total' | 'displayTotal' | 'isTotalKnown' | 'isTotalWhole'>>(
  Types.SET_TOTAL,
);
const accountsCounted = createAction<number>(Types.TOTAL_ACCOUNTS);
const cryptosCounted = createAction<number>(Types.SET_TOTAL_CRYPTOS);
const executionSet = createAction(Types.SET_LAST_EXECUTION);
const fetchFailed = createAction(Types.FETCH_FAILED);
/**
 * Reports that the stored account balances of some assets are outdated, because a newer response contains other
 * amounts. The payload contains the ids of these assets. Each balance is refreshed as soon as a screen needs it.
 */
export const balancesOutdated = createAction<readonly string[]>(Types.BALANCES_OUTDATED);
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

/**
 * Removes the times at which the balances of the assets `assetIds` were last refreshed. Balances are refreshed at most
 * once a minute, and without such a time the next refresh may start at once. Each key of `times` ends with an asset id.
 * The value null marks a failed refresh and is kept.
 */
export const withoutTimes = <Time>(times: Readonly<Record<string, Time>>, assetIds: readonly string[]) =>
  Object.fromEntries(
    Object.entries(times).filter(([key, time]) => time === null || !assetIds.some((id) => key.endsWith(`-${id}`))),
  );

/** @public */
export const cleanPortfolio = () => listCleaned([]);

/** Rebuilds the list of the home screen from the stored amounts and prices. */
export const loadPortfolio = (): AppThunk => (dispatch, getState) => {
  const store = openAccountsStore();
  const { globals, portfolio } = getState();
  const held = heldOnHome(store);
  const { total, displayTotal, ...rows } = parsePortfolio(held, globals.currency);
  const isCounted = ({ currency }: { currency: string | null }) => currency === globals.currency;
  const isTotalWhole = held.every((holding) => holding.totalPrice === 0 || isCounted(holding));
  const wasFetched = held.length === 0 || store.snapshotList().some(isCounted);
  const isTotalKnown = total > 0 || (isTotalWhole && wasFetched);
  const list = orderAssets(rows.list, portfolio.orderBy);
  dispatch(listLoaded({ list, currencyUsed: rows.currency, currencySymbolUsed: rows.currencySymbol }));
  dispatch(totalSet({ total, displayTotal, isTotalKnown, isTotalWhole }));
  dispatch(accountsCounted(store.all().length));
  dispatch(cryptosCounted(list.length));
};

const trxAddresses = () =>
  openAccountsStore()
    .filterByFamily(COIN.TRX, true)
    .records.map(({ address }) => address);

const stakeOf = (address: string) =>
  openAccountsStore().getBalancesController(address, COIN.TRX).holding(ZEL_TOKEN_ADDRESS).staked;

/** Returns the staked ZEL of all accounts. The home screen adds it to the amount of ZEL. */
const stakedZel = () => BigNumber.sum(0, ...trxAddresses().map((address) => stakeOf(address) ?? 0));

/** Fetches the staked ZEL of each account. Resolves with null if it can't be read. */
async function fetchStakes(assets: readonly { id: string }[]): Promise<ReadonlyMap<string, string> | null> {
  if (!assets.some(({ id }) => validateId(id, ZEL_TOKEN_ADDRESS))) return new Map();
  try {
    const addresses = trxAddresses();
    const stakes = await new ChainService(COIN.TRX).stakingBalance(addresses, ZEL_TOKEN_ADDRESS);
    // The response leaves out addresses without staked ZEL, so they are added with an amount of 0.
    const nothing = addresses.map((address) => [address, '0'] as const);
    return new Map([...nothing, ...stakes.map((stake) => [stake.address, stake.stakingBalance] as const)]);
  } catch (error) {
    logError('fetch_portifolio_error', error);
    return null;
  }
}

const isZel = ({ family, id }: PortfolioSnapshotItem) => validateId(normalizeAssetId(family, id), ZEL_TOKEN_ADDRESS);

function toAssetTotal(item: PortfolioSnapshotItem, staked: BigNumber.Value) {
  const assetId = normalizeAssetId(item.family, item.id);
  const price = new BigNumber(item.priceUsd ?? 0);
  const amount = new BigNumber(item.amount).plus(isZel(item) ? staked : 0);
  const totalPrice = isZel(item) ? price.times(amount) : new BigNumber(item.totalUsd);
  const numbers = { amount: amount.toNumber(), totalPrice: totalPrice.toNumber(), price: price.toNumber() };
  const family = normalizeFamily(item.family);
  return { assetId, family, ...numbers, priceChange: parsePriceChange(item.priceVariation ?? 0, numbers.price) };
}

/**
 * Returns whether a fetched amount belongs to an asset. Compares the chain, too, because ETH and BSC can each have a
 * token with the same address.
 */
const isOf = (asset: { id: string; family: CoinId }, { assetId, family }: ReturnType<typeof toAssetTotal>) =>
  asset.id === assetId && asset.family === family;

/**
 * Stores the fetched amounts and prices in one write block. Returns the ids of the assets whose stored account balances
 * don't add up to the fetched amount. These account balances are outdated.
 */
function saveAssetTotals(
  assets: readonly { id: string; family: CoinId }[],
  assetTotals: readonly ReturnType<typeof toAssetTotal>[],
  currency: string,
) {
  const store = openAccountsStore();
  const sumOf = createSum(store);
  const families = new Set(store.all().records.map(({ family }) => family));
  // If no account on a chain is visible any more, the amounts of the chain's assets are set to 0.
  const abandoned = assets
    .filter(({ family }) => !families.has(family))
    .map(({ id: assetId }) => ({ assetId, amount: 0, totalPrice: 0, price: 0 }));
  const snapshots = [...assetTotals, ...abandoned].map((assetTotal) => {
    const asset = assets.find(({ id }) => id === assetTotal.assetId);
    return { ...assetTotal, currency, isSum: asset !== undefined && sumOf(asset).amount === assetTotal.amount };
  });
  store.write(() => {
    store.saveSnapshots(snapshots);
    store.saveAssetPrices(assetTotals, currency);
    for (const { assetId, amount } of assetTotals) if (amount > 0) store.addMissingBalances(assetId);
  });
  return snapshots.filter(({ isSum }) => !isSum).map(({ assetId }) => assetId);
}

/** Number of the latest request for the home screen. */
let latestRequest = 0;
/**
 * Number of the request whose response was stored last. Responses may arrive in another order than the requests were
 * sent, and an older response must not replace a newer one.
 */
let storedRequest = 0;

export const fetchPortfolio =
  ({ forceUpdate = false } = {}, refresh = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { portfolio, restore, globals } = getState();
    if (restore.fetchingRestoreData || !(forceUpdate || syncExpired(portfolio.lastExecution))) return;
    const { currency } = globals;
    const request = ++latestRequest;
    const isOutdated = () => request < storedRequest;
    dispatch(refresh ? refreshStarted() : loadingStarted());
    try {
      const shown = openAccountsStore().allPortfolioAssets().records;
      const others = await tokensNewToHome();
      const [items, stakes] = await Promise.all([
        ApiClient.fetchPortfolio([...shown, ...others], currency),
        fetchStakes(shown),
      ]);
      // If `resets` has changed, the accounts, the assets or the currency have changed during the request. The response
      // is outdated then, so the data is requested again.
      if (getState().portfolio.resets !== portfolio.resets) {
        await dispatch(fetchPortfolio({ forceUpdate: true }, refresh));
        return;
      }
      if (getState().globals.currency === currency && !isOutdated()) {
        storedRequest = request;
        const store = openAccountsStore();
        if (stakes) store.saveStakes(ZEL_TOKEN_ADDRESS, stakes);
        const areStakesKnown = stakes !== null || trxAddresses().every((address) => stakeOf(address) !== null);
        const staked = stakedZel();
        const fetched = items.map((item) => toAssetTotal(item, staked));
        await showAtHome(
          others.filter((token) => fetched.some((holding) => holding.amount > 0 && isOf(token, holding))),
        );
        const assets = store.allPortfolioAssets().records;
        const assetTotals = fetched.filter((assetTotal) => assets.some((asset) => isOf(asset, assetTotal)));
        dispatch(balancesOutdated(saveAssetTotals(assets, assetTotals, currency)));
        dispatch(loadPortfolio());
        dispatch(areStakesKnown ? executionSet() : fetchFailed());
      }
    } catch (error) {
      logError('fetch_portifolio_error', error);
      if (!isOutdated()) dispatch(fetchFailed());
    }
    if (request < latestRequest) return;
    dispatch(loadingStopped());
    dispatch(refreshStopped());
  };

/**
 * Adds an asset to the list or removes it, without waiting for a request. An asset that the home screen has never shown
 * gets its real amount with the next fetch.
 */
export const updateItemList =
  ({ id, hide }: Pick<PortfolioRow, 'id'> & { hide: boolean }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (hide) {
      dispatch(listToggled(getState().portfolio.list.filter((row) => row.id !== id)));
      return;
    }
    const store = openAccountsStore();
    if (!store.latestSnapshot(id)) {
      await store.saveSnapshot({ assetId: id, amount: 0, totalPrice: 0, price: 0, currency: null });
    }
    dispatch(loadPortfolio());
  };

/**
 * Sorts the home screen. Starts from the stored amounts instead of the list on the screen, because equal rows would
 * otherwise keep the places of the previous order, and change them at the next refresh.
 */
export const setOrderByValue =
  (order: string): AppThunk =>
  (dispatch, getState) => {
    statusStore.homeOrderBy = order;
    const { list } = parsePortfolio(heldOnHome(openAccountsStore()), getState().globals.currency);
    dispatch(orderSet({ order, list: orderAssets(list, order) }));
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
