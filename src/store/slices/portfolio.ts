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
  /** False while nothing was ever fetched in the display currency: the total isn't zero then, but unknown. */
  isTotalKnown: boolean;
  /** False while something held is priced in another currency: the total is without it. */
  isTotalWhole: boolean;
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
/** Other amounts of these assets were told than their accounts know of: whoever looks at those asks anew. */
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
 * Returns the times of refreshes without those of some assets, whose ids end the keys. A failed refresh, whose time is
 * null, stays one until the next refresh.
 */
export const withoutTimes = <Time>(times: Readonly<Record<string, Time>>, assetIds: readonly string[]) =>
  Object.fromEntries(
    Object.entries(times).filter(([key, time]) => time === null || !assetIds.some((id) => key.endsWith(`-${id}`))),
  );

/** @public */
export const cleanPortfolio = () => listCleaned([]);

/** Rebuilds the list from what is stored. */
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

/** ZEL that is staked counts as held. */
const stakedZel = () => BigNumber.sum(0, ...trxAddresses().map((address) => stakeOf(address) ?? 0));

/** Returns the staked ZEL by address, or null when it couldn't be read. */
async function fetchStakes(assets: readonly { id: string }[]): Promise<ReadonlyMap<string, string> | null> {
  if (!assets.some(({ id }) => validateId(id, ZEL_TOKEN_ADDRESS))) return new Map();
  try {
    const addresses = trxAddresses();
    const stakes = await new ChainService(COIN.TRX).stakingBalance(addresses, ZEL_TOKEN_ADDRESS);
    // The answer leaves out addresses without a stake.
    const nothing = addresses.map((address) => [address, '0'] as const);
    return new Map([...nothing, ...stakes.map((stake) => [stake.address, stake.stakingBalance] as const)]);
  } catch (error) {
    logError('fetch_portifolio_error', error);
    return null;
  }
}

const isZel = ({ family, id }: PortfolioSnapshotItem) => validateId(normalizeAssetId(family, id), ZEL_TOKEN_ADDRESS);

function toHolding(item: PortfolioSnapshotItem, staked: BigNumber.Value) {
  const assetId = normalizeAssetId(item.family, item.id);
  const price = new BigNumber(item.priceUsd ?? 0);
  const amount = new BigNumber(item.amount).plus(isZel(item) ? staked : 0);
  const totalPrice = isZel(item) ? price.times(amount) : new BigNumber(item.totalUsd);
  const numbers = { amount: amount.toNumber(), totalPrice: totalPrice.toNumber(), price: price.toNumber() };
  const family = normalizeFamily(item.family);
  return { assetId, family, ...numbers, priceChange: parsePriceChange(item.priceVariation ?? 0, numbers.price) };
}

/** Compares the family, too: ETH and BSC may have a token each at the same address. */
const isOf = (asset: { id: string; family: CoinId }, { assetId, family }: ReturnType<typeof toHolding>) =>
  asset.id === assetId && asset.family === family;

/** All together, or not at all. Answers the assets whose balances have changed since they were read. */
function saveHoldings(
  assets: readonly { id: string; family: CoinId }[],
  holdings: readonly ReturnType<typeof toHolding>[],
  currency: string,
) {
  const store = openAccountsStore();
  const sumOf = createSum(store);
  const families = new Set(store.all().records.map(({ family }) => family));
  // An asset of which no visible account can hold anything any more counts nothing.
  const abandoned = assets
    .filter(({ family }) => !families.has(family))
    .map(({ id: assetId }) => ({ assetId, amount: 0, totalPrice: 0, price: 0 }));
  const snapshots = [...holdings, ...abandoned].map((holding) => {
    const asset = assets.find(({ id }) => id === holding.assetId);
    return { ...holding, currency, isSum: asset !== undefined && sumOf(asset).amount === holding.amount };
  });
  store.write(() => {
    store.saveSnapshots(snapshots);
    store.saveAssetPrices(holdings, currency);
    for (const { assetId, amount } of holdings) if (amount > 0) store.addMissingBalances(assetId);
  });
  return snapshots.filter(({ isSum }) => !isSum).map(({ assetId }) => assetId);
}

/**
 * The numbers of the latest request, and of the request whose answer was stored last. Answers may arrive in another order
 * than their requests were sent: an older one must not replace a newer one.
 */
let [latestRequest, storedRequest] = [0, 0];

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
      // The question has changed since: other accounts, other assets, another currency.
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
        const told = items.map((item) => toHolding(item, staked));
        await showAtHome(others.filter((token) => told.some((holding) => holding.amount > 0 && isOf(token, holding))));
        const assets = store.allPortfolioAssets().records;
        const holdings = told.filter((holding) => assets.some((asset) => isOf(asset, holding)));
        dispatch(balancesOutdated(saveHoldings(assets, holdings, currency)));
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

/** Shows an asset in the list at once, or takes it out. How much there is of a new one, the next fetch tells. */
export const updateItemList =
  ({ id, hide }: Pick<PortfolioRow, 'id'> & { hide: boolean }): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { list, orderBy } = getState().portfolio;
    const others = list.filter((row) => row.id !== id);
    if (hide) {
      dispatch(listToggled(others));
      return;
    }
    const store = openAccountsStore();
    const isOf = ({ assetId }: { assetId: string }) => assetId === id;
    if (!store.latestSnapshot(id)) {
      await store.saveSnapshot({ assetId: id, amount: 0, totalPrice: 0, price: 0, currency: null });
    }
    const { list: shown } = parsePortfolio(heldOnHome(store).filter(isOf));
    dispatch(listToggled(orderAssets([...others, ...shown], orderBy)));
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
