/** The list for choosing a token: all tokens that an address holds, loaded page by page. */

import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { parseAssetFromRealm, type TokenPickerRow } from '@/store/assetRows';
import { openAccountsStore } from '@/wallet/accountsStore';
import type { AppThunk } from '../thunk';

interface SelectTokenListState {
  /**
   * The page loaded last, counted from 0. A search sets it back to 0.
   */
  page: number;
  total: number;
  list: readonly TokenPickerRow[];
}

/** @public */
export const Types = { LOAD_TOKENS: 'selectTokenList@loadTokens' } as const;

const tokensLoaded = createAction<SelectTokenListState>(Types.LOAD_TOKENS);

/**
 * The payload replaces the whole state without merging, so each dispatch has to carry all three
 * fields.
 */
export default createReducer({ page: 0, total: 0, list: [] } as SelectTokenListState, (builder) =>
  builder.addCase(tokensLoaded, (_, { payload }) => payload),
);

/**
 * Page 0 starts a new list, and later pages are appended to the current one. Callers have to ask
 * for pages 0, 1, 2 in this order: rows aren't compared, so loading page 1 twice would add its
 * rows twice.
 */
export const load =
  (family: CoinId, address: string, page = 0, pageSize = PAGINATION_LIST_SIZE): AppThunk =>
  (dispatch, getState) => {
    const { total, result } = openAccountsStore().currentBalances(family, address, false, false, page, pageSize);
    const rows = parseAssetFromRealm(result);
    dispatch(tokensLoaded({ page, total, list: page === 0 ? rows : [...getState().selectTokenList.list, ...rows] }));
  };

/**
 * Replaces the list with the matches and passes no page. To return to the full list, call `load`
 * with page 0, because a later page would be appended to the matches.
 */
export const search =
  (text: string, family: CoinId, address: string): AppThunk =>
  (dispatch) => {
    const { total, result } = openAccountsStore().currentBalancesSearch(text, family, address, false, false);
    dispatch(tokensLoaded({ page: 0, total, list: parseAssetFromRealm(result) }));
  };
