/** The list of tokens that the user holds. Each token can be hidden from the balance lists. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { parseAssetToFilter, parseAssetToSearch, type TokenVisibilityRow } from '@/store/assetRows';
import type { BalanceFilter } from '@/wallet/accounts/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import type { AppThunk } from '../thunk';

interface BalanceFilterState {
  filter: readonly TokenVisibilityRow[];
  searchValue: string;
  filterOption: BalanceFilter | '';
  hideSmallTokens: boolean;
  /**
   * Position of the switch "visible" for all tokens. Despite the name of this field, true means that the switch is on,
   * so the tokens are shown.
   */
  hideAllTokens: boolean;
}

const initialState: BalanceFilterState = {
  filter: [],
  searchValue: '',
  filterOption: '',
  hideSmallTokens: false,
  hideAllTokens: false,
};

/** @public */
export const Types = {
  LOAD_TOKEN_FILTER: 'balancelist@loadTokenFilter',
  UPDATE_TOKEN_FILTER: 'balancelist@updateTokenFilter',
  TOKEN_VISIBLE_CHANGE: 'balanceList@tokenVisibleChange',
  TOGGLE_ALL_ELEMENTS: 'balanceList@toggleAll',
  UPDATE_SEARCH_VALUE: 'balanceList@updateSearchValue',
  SET_FILTER_OPT: 'balanceList@setFilterOpt',
  CLEAN_STORE: 'balanceList@cleanStore',
} as const;

type Rows = BalanceFilterState['filter'];

const tokensLoaded = createAction<Omit<BalanceFilterState, 'filter' | 'searchValue'> & { list: Rows }>(
  Types.LOAD_TOKEN_FILTER,
);
const rowsUpdated = createAction<Rows>(Types.UPDATE_TOKEN_FILTER);
const visibilityChanged = createAction<Pick<TokenVisibilityRow, 'id' | 'hide'>>(Types.TOKEN_VISIBLE_CHANGE);
const searchUpdated = createAction<string>(Types.UPDATE_SEARCH_VALUE);
const optionSet = createAction<BalanceFilter>(Types.SET_FILTER_OPT);
const storeCleaned = createAction(Types.CLEAN_STORE);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(tokensLoaded, (state, { payload: { list, ...settings } }) => ({ ...state, ...settings, filter: list }))
    .addCase(rowsUpdated, (state, { payload }) => ({ ...state, filter: payload }))
    // The list unmounts rows that are scrolled out of view, and mounts them again later. So the position of a row's
    // switch is stored here, and not in the row.
    .addCase(visibilityChanged, (state, { payload }) => ({
      ...state,
      filter: state.filter.map((row) => (row.id === payload.id ? { ...row, ...payload } : row)),
    }))
    .addCase(searchUpdated, (state, { payload }) => ({ ...state, searchValue: payload }))
    .addCase(optionSet, (state, { payload }) => ({ ...state, filterOption: payload }))
    .addCase(storeCleaned, () => initialState),
);

export const cleanStore = () => storeCleaned();

export const load =
  (family?: CoinId): AppThunk =>
  (dispatch) => {
    const store = openAccountsStore();
    const { hideSmallTokens, hideAllTokens } = statusStore;
    const list = parseAssetToFilter(store.balances(true, family));
    dispatch(tokensLoaded({ list, filterOption: store.getBalanceFilter(), hideSmallTokens, hideAllTokens }));
  };

export const search =
  (text: string, family?: CoinId): AppThunk =>
  (dispatch) => {
    dispatch(rowsUpdated(parseAssetToSearch(openAccountsStore().balanceSearch(text, family))));
    dispatch(searchUpdated(text));
  };

export const toggleVisible =
  (assetId: string, shown: boolean): AppThunk =>
  (dispatch) => {
    dispatch(visibilityChanged({ id: assetId, hide: !shown }));
    openAccountsStore().toggleAssetVisible(assetId, !shown);
    if (!shown) statusStore.hideAllTokens = true;
  };

/** Shows or hides all tokens, except the fixed ones, which always stay visible. */
export const toggleAllVisible =
  (shown: boolean): AppThunk =>
  (dispatch, getState) => {
    const rows = getState().balanceFilter.filter.map((row) => (row.fixed ? row : { ...row, hide: !shown }));
    dispatch(rowsUpdated(rows));
    openAccountsStore().toggleAllAssetVisible(!shown);
    statusStore.hideAllTokens = shown;
  };

export const toggleSmallAllVisible =
  (hide: boolean): AppThunk =>
  () => {
    statusStore.hideSmallTokens = hide;
  };

export const setFilter =
  (option: BalanceFilter, family?: CoinId): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const store = openAccountsStore();
    await store.setBalanceFilter(option);
    dispatch(optionSet(store.getBalanceFilter()));
    const { searchValue } = getState().balanceFilter;
    dispatch(searchValue ? search(searchValue, family) : load(family));
  };
