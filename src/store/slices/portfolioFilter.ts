/**
 * The token search of the home screen. The search lists all known tokens, and the user chooses which of them the home
 * screen shows.
 */

import { createAction, createReducer } from '@reduxjs/toolkit';
import { COIN, isEvm } from '@wallet-sdk/coins';
import { ALL_FAMILIES, type FamilyFilter } from '@/config/coins';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { ApiClient, type TokenListing } from '@/services/api/ApiClient';
import {
  parseAssetFromServiceToSave,
  parseAssetFromServiceToShow,
  sortByAbbr,
  type TokenVisibilityRow,
} from '@/store/assetRows';
import { isMainToken } from '@/utils/assets';
import { latest } from '@/utils/latest';
import { validateId } from '@/utils/texts';
import type { Asset } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';
import { resetPortfolioTimer, updateItemList } from './portfolio';

interface PortfolioFilterState {
  /** All tokens that the last search found. */
  allTokens: readonly TokenListing[];
  /** The rows on the screen: the first pages of `allTokens`. */
  filter: readonly TokenVisibilityRow[];
  loading: boolean;
  totalTokens: number;
  loadMore: boolean;
  /** Index of the last page on the screen, starting at 0. */
  page: number;
  /** True if the back end couldn't be reached. Only assets that are stored on this device are shown then. */
  fetchError: boolean;
  selectedFamily: FamilyFilter;
}

const initialState: PortfolioFilterState = {
  allTokens: [],
  filter: [],
  loading: true,
  totalTokens: 0,
  loadMore: false,
  page: 0,
  fetchError: false,
  selectedFamily: ALL_FAMILIES,
};

/** @public */
export const Types = {
  LOAD_TOKEN_FILTER: 'portfolioFilter@loadTokenFilter',
  LOAD_MORE: 'portfolioFilter@loadMore',
  TOKEN_VISIBLE_CHANGE: 'portfolioFilter@tokenVisibleChange',
  TOGGLE_ALL_ELEMENTS: 'portfolioFilter@toggleAll',
  FETCH_STATUS: 'portfolioFilter@fetchStatus',
  START_LOADING: 'portfolioFilter@startLoading',
  STOP_LOADING: 'portfolioFilter@stopLoading',
  CLEAN_STORE: 'portfolioFilter@cleanStore',
} as const;

type Page = Pick<PortfolioFilterState, 'page' | 'loadMore'> & { list: PortfolioFilterState['filter'] };

const tokensLoaded = createAction<Page & Pick<PortfolioFilterState, 'allTokens' | 'totalTokens'>>(
  Types.LOAD_TOKEN_FILTER,
);
const moreLoaded = createAction<Page>(Types.LOAD_MORE);
const visibilityChanged = createAction<Pick<TokenVisibilityRow, 'id' | 'hidePortfolio'>>(Types.TOKEN_VISIBLE_CHANGE);
const fetchStatusSet = createAction<boolean>(Types.FETCH_STATUS);
const loadingStarted = createAction(Types.START_LOADING);
const loadingStopped = createAction(Types.STOP_LOADING);
const storeCleaned = createAction(Types.CLEAN_STORE);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(tokensLoaded, (state, { payload: { list, ...rest } }) => ({ ...state, ...rest, filter: list }))
    .addCase(moreLoaded, (state, { payload: { list, ...rest } }) => ({ ...state, ...rest, filter: list }))
    // The list unmounts rows that are scrolled out of view, and mounts them again later. So the position of a row's
    // switch is stored here, and not in the row.
    .addCase(visibilityChanged, (state, { payload }) => ({
      ...state,
      filter: state.filter.map((row) => (validateId(row.id, payload.id) ? { ...row, ...payload } : row)),
    }))
    .addCase(fetchStatusSet, (state, { payload }) => ({ ...state, fetchError: payload }))
    .addCase(loadingStarted, (state) => ({ ...state, loading: true }))
    .addCase(loadingStopped, (state) => ({ ...state, loading: false }))
    .addCase(storeCleaned, () => initialState),
);

function tokenType({ id, family, isTRC20 }: Pick<Asset, 'id' | 'family' | 'isTRC20'>) {
  if (family === COIN.TRX) return isTRC20 ? 'TRC20' : 'TRC10';
  if (isMainToken(id)) return '';
  if (family === COIN.BNB) return 'BEP2';
  return isEvm(family) ? 'ERC20' : '';
}

const toListing = (asset: Asset): TokenListing => ({
  id_token: asset.id,
  blockchain_id: asset.family,
  token_type: tokenType(asset),
  name: asset.name,
  abbr: asset.abbr,
  icon: asset.icon,
  fixed: asset.fixed ?? false,
  hidePortfolio: asset.hidePortfolio ?? false,
  decimals: asset.precision,
});

const isShown = ({ hidePortfolio }: TokenListing) => !hidePortfolio;

/** Sorts the tokens that are shown on the home screen before all others. */
const shownFirst = (tokens: readonly TokenListing[]) => [
  ...tokens.filter(isShown),
  ...tokens.filter((token) => !isShown(token)),
];

const isOfFamily = (family: FamilyFilter) => (token: TokenListing) =>
  family === ALL_FAMILIES || Number(token.blockchain_id) === family;

/**
 * Searches the back end for tokens. `hidePortfolio` of each token says whether the home screen hides the token. If the
 * search text is empty, the result also contains the assets on the home screen that the back end didn't return.
 */
async function findTokens(text: string, family: FamilyFilter): Promise<readonly TokenListing[]> {
  const published = sortByAbbr((await ApiClient.fetchSearchTokens(text)).filter(isOfFamily(family)));
  const stored = openAccountsStore().allAssets().records;
  const byId = new Map(stored.map((asset) => [asset.id.toLowerCase(), asset]));
  const matched = published.map((token): TokenListing => {
    const known = byId.get(token.id_token.toLowerCase());
    if (!known) return { ...token, hidePortfolio: true };
    return { ...token, id_token: known.id, icon: known.icon, hidePortfolio: known.hidePortfolio ?? false };
  });
  if (text) return matched;
  const listed = new Set(matched.filter(isShown).map((token) => token.id_token));
  const own = stored
    .filter(({ id, hidePortfolio }) => !hidePortfolio && !listed.has(id))
    .map(toListing)
    .filter(isOfFamily(family));
  return shownFirst(sortByAbbr([...matched, ...own]));
}

const findStored = (text: string, family: FamilyFilter) =>
  shownFirst(
    openAccountsStore()
      .assetsSearch(text, family || null)
      .map(toListing),
  );

const beginSearch = latest();

export const searchTokens =
  (text = '', family: FamilyFilter = ALL_FAMILIES): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const isLatest = beginSearch();
    dispatch(loadingStarted());
    let allTokens: readonly TokenListing[];
    let fetchError = false;
    try {
      allTokens = await findTokens(text, family);
    } catch (error) {
      logError('pelora_error_fetch_search_token', error);
      allTokens = findStored(text, family);
      fetchError = true;
    }
    if (!isLatest()) return;
    const list = parseAssetFromServiceToShow(allTokens.slice(0, PAGINATION_LIST_SIZE));
    const totalTokens = allTokens.length;
    dispatch(fetchStatusSet(fetchError));
    dispatch(tokensLoaded({ allTokens, list, totalTokens, loadMore: totalTokens > list.length, page: 0 }));
    dispatch(loadingStopped());
  };

export const loadMoreAction = (): AppThunk => (dispatch, getState) => {
  const { allTokens, filter, page: lastPage, totalTokens } = getState().portfolioFilter;
  const page = lastPage + 1;
  const next = allTokens.slice(page * PAGINATION_LIST_SIZE, (page + 1) * PAGINATION_LIST_SIZE);
  const list = [...filter, ...parseAssetFromServiceToShow(next)];
  dispatch(moreLoaded({ list, page, loadMore: totalTokens > list.length }));
};

/**
 * Resets the state when the search screen closes. `beginSearch` makes sure that the result of a search that is still
 * running is ignored.
 */
export const cleanStore = (): AppThunk => (dispatch) => {
  beginSearch();
  dispatch(storeCleaned());
};

/** Adds a token to the wallet. Its balance is stored as 0 for the oldest account on the token's chain. */
async function addToken(listing: TokenListing | undefined) {
  if (!listing) throw new Error('The token is not in the list');
  const [token] = parseAssetFromServiceToSave([listing]);
  const store = openAccountsStore();
  const address = token && store.mainAddress(token.family);
  if (!address) throw new Error(`There is no account for ${listing.id_token}`);
  await store.getBalancesController(address, token.family).save({ ...token, balance: '0' }, false, token.fixed);
}

export const toggleVisible =
  (assetId: string, shown: boolean): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { portfolio, portfolioFilter } = getState();
    if (portfolio.lastExecution) dispatch(resetPortfolioTimer());
    dispatch(visibilityChanged({ id: assetId, hidePortfolio: !shown }));
    const store = openAccountsStore();
    if (shown && !store.getAsset(assetId)) {
      try {
        await addToken(portfolioFilter.allTokens.find(({ id_token }) => validateId(id_token, assetId)));
      } catch (error) {
        logError('pelora_error_save_asset', error);
      }
    }
    store.portifolioToggleVisible(assetId, !shown);
    if (store.getAsset(assetId)) await dispatch(updateItemList({ id: assetId, hide: !shown }));
  };
