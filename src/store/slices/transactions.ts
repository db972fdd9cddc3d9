/**
 * The transaction list of the current account and asset. It begins with what is stored, which only the first page of a
 * history brings up to date; later pages are read when somebody wants to see more, and not stored. Between two pages there
 * may be a gap, and a payment missing in it would be made again: so the list ends at `readTo`, the block down to which the
 * pages leave none. What is known of older blocks comes with their page.
 */

import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CoinId } from '@wallet-sdk/coins';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { RUX_ADDRESS, SWAP_SMART_CONTRACT, ZEL_ADDRESS } from '@/config/tokens';
import { ChainService } from '@/services/chains/ChainService';
import { withNames } from '@/services/chains/transactionRows';
import { txUnion } from '@/services/chains/transactionWords';
import { type TransactionRow, TransactionStatus } from '@/services/chains/types';
import { isMainToken } from '@/utils/assets';
import { isMined } from '@/wallet/journal';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import { type TransactionNotification, transactionStore } from '../transactionStore';

interface TransactionsState {
  transactions: readonly TransactionRow[];
  loadingTransactions: boolean;
  /** The page to ask for when more rows are wanted. */
  currentPage: number;
  loadMore: boolean;
  /** The block down to which pages were read without a gap; null before the first. */
  readTo: number | null;
  transactionsVisible: boolean;
  /** How the latest reading of a history ended, and whose it was. */
  lastReading: { selection: string; isRead: boolean } | null;
}

const initialState: TransactionsState = {
  transactions: [],
  loadingTransactions: false,
  currentPage: 1,
  loadMore: false,
  readTo: null,
  transactionsVisible: false,
  lastReading: null,
};

export const Types = {
  LOAD: 'transactions@load',
  UPDATE_LIST: 'transaction@updateTransactioList',
  SET_LOADING: 'transactions@setLoading',
  SET_VISIBLE: 'transactions@setVisible',
  READING_ENDED: 'transactions@readingEnded',
} as const;

const listLoaded = createAction<{ list: readonly TransactionRow[]; currentPage: number }>(Types.LOAD);
const listUpdated = createAction<{
  result: readonly TransactionRow[];
  loadMore: boolean;
  currentPage: number;
  readTo?: number;
}>(Types.UPDATE_LIST);
const loadingSet = createAction<boolean>(Types.SET_LOADING);
const readingEnded = createAction<{ selection: string; isRead: boolean }>(Types.READING_ENDED);

export default createReducer(initialState, (builder) =>
  builder
    .addCase(listLoaded, (state, { payload }) => ({
      ...state,
      transactions: payload.list,
      currentPage: payload.currentPage,
      readTo: null,
    }))
    .addCase(listUpdated, (state, { payload: { result, ...position } }) => ({
      ...state,
      transactions: result,
      ...position,
    }))
    .addCase(loadingSet, (state, { payload }) => ({ ...state, loadingTransactions: payload }))
    .addCase(readingEnded, (state, { payload }) => ({ ...state, lastReading: payload })),
);

/** A coin's list covers every asset of its chain, a token's only the token. */
const listedAsset = ({ assetControl: { selectedAsset } }: RootState) => {
  const id = selectedAsset.get('id') ?? '';
  return isMainToken(id) ? undefined : id;
};

/** Answers are for the selection that they were asked for: ETH and BSC accounts have the same address. */
const selectionOf = (state: RootState) => {
  const { currentAddress, selectedAsset } = state.assetControl;
  return [currentAddress, selectedAsset.get('family'), selectedAsset.get('id')].join();
};

/** An empty list tells that there is nothing only when that was read. */
export function historyState(state: RootState): 'loading' | 'failed' | 'read' {
  const { lastReading } = state.transactions;
  if (!state.assetControl.currentAddress) return 'read';
  if (lastReading?.selection !== selectionOf(state)) return 'loading';
  return lastReading.isRead ? 'read' : 'failed';
}

const isPending = ({ confirmed, status }: TransactionRow) => !confirmed && status === TransactionStatus.UNCONFIRMED;

export const hasPendingRow = ({ transactions }: RootState) => transactions.transactions.some(isPending);

/** Whose stored records are in the list; null for those of every asset. */
const storedAssets = (asset: string | undefined) => {
  const isSwapped = asset === ZEL_ADDRESS || asset === RUX_ADDRESS;
  return asset ? [asset, ...(isSwapped ? [SWAP_SMART_CONTRACT] : [])] : null;
};

/** What is stored shows at once. */
export const loadTransactionsRealm =
  (family: CoinId, address: string): AppThunk =>
  (dispatch, getState) => {
    const asset = listedAsset(getState());
    const assets = storedAssets(asset);
    const { result } = transactionStore.getAssetTransactions(address, assets, family, PAGINATION_LIST_SIZE);
    const list = new ChainService(family).parseTransactionsToUI(result, address, asset);
    dispatch(listLoaded({ list, currentPage: 1 }));
  };

const blockOf = ({ block }: TransactionRow) => (block && block > 0 ? block : Number.POSITIVE_INFINITY);

type Position = Pick<TransactionsState, 'currentPage' | 'loadMore'> & { readTo: number };

/**
 * Returns how far down the history is known once a page has arrived, and the page to ask for next. `next` is the one after
 * the page that arrived.
 *
 * A first page without any known transaction may leave a gap below it, so the list begins anew. Otherwise users keep their
 * place further down. The server's pages have shifted by then: a new transaction moves known ones onto the next page, which
 * does no harm. A pending one that was dropped moves an unknown one off it, so the pages are read again from the second.
 */
function positionAfter(
  list: readonly TransactionRow[],
  page: number,
  next: Pick<Position, 'currentPage' | 'loadMore'>,
  { transactions, readTo, currentPage, loadMore }: TransactionsState,
): Position {
  const oldest = Math.min(...list.map(blockOf));
  const ids = new Set(list.map(({ id }) => id));
  const isListed = ({ id }: TransactionRow) => ids.has(id);
  const isJoined =
    readTo !== null &&
    (page > 1 || transactions.some((row) => isMined(row) && blockOf(row) >= readTo && isListed(row)));
  const reach = isJoined ? Math.min(readTo, oldest) : oldest;
  const isPlaceKept = page === 1 && isJoined && currentPage > 1 && transactions.filter(isPending).every(isListed);
  const position = isPlaceKept ? { currentPage, loadMore } : next;
  return { ...position, readTo: position.loadMore ? reach : 0 };
}

/** Servers that are behind others leave gaps between their pages: what is stored of them belongs there. */
function fillGap(
  rows: readonly TransactionRow[],
  page: readonly TransactionRow[],
  family: CoinId,
  address: string,
  asset?: string,
) {
  const oldest = Math.min(...page.map(blockOf));
  const shown = new Set(rows.map(({ id }) => id));
  const missing = transactionStore
    .getTransactionsSince(oldest, address, storedAssets(asset), family)
    .filter(({ hash }) => !shown.has(hash));
  return txUnion(rows, new ChainService(family).parseTransactionsToUI(missing, address, asset));
}

/** Answers whether the history could be read. When it couldn't, the list and its next page stay. */
export const syncTransactions =
  (family: CoinId, address: string, page = 1): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const asked = selectionOf(getState());
    const isAskedStill = () => selectionOf(getState()) === asked && getState().assetControl.currentAddress === address;
    const asset = listedAsset(getState());
    const end = getState().transactions.readTo;
    // A refresh may begin the list anew meanwhile. A later page only continues the list that it was asked for.
    const isFitting = () => page === 1 || getState().transactions.readTo === end;
    let isRead = false;
    dispatch(loadingSet(true));
    try {
      const answer = await transactionStore.fetchTransactions(family, address, asset, page);
      const { list, page: currentPage, pageCount } = answer;
      // Page 0 stands for a failure, not for the end of the history.
      isRead = currentPage > 0;
      if (isRead && isAskedStill() && isFitting()) {
        // What waited may be gone with its record: its sender has replaced it.
        const before = getState().transactions.transactions.filter(
          (row) => !isPending(row) || transactionStore.getTransaction(row.id),
        );
        // Of transactions in one block, those of a later page come later.
        const places = new Map(page > 1 ? before.map(({ id }, index) => [id, index]) : []);
        const placeOf = ({ id }: TransactionRow) => places.get(id) ?? before.length;
        const rows = txUnion(list, before);
        const next = { currentPage, loadMore: currentPage <= pageCount };
        const position = positionAfter(list, page, next, getState().transactions);
        // What is older comes with its page: until then nobody would see what is missing before it.
        const result = (page > 1 ? fillGap(rows, list, family, address, asset) : rows)
          .filter((row) => blockOf(row) >= position.readTo)
          .sort((one, other) => other.time - one.time || placeOf(one) - placeOf(other));
        dispatch(listUpdated({ result, ...position }));
      }
    } catch (error) {
      logError('syncTransactions_error', error);
    }
    if (isAskedStill()) dispatch(readingEnded({ selection: asked, isRead }));
    dispatch(loadingSet(false));
    return isRead;
  };

/** After a transfer the first page is due again; whoever asks for more wants to see more. */
export const loadMoreTx =
  (family: CoinId, address: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const look = () => ({ ...getState().transactions, selection: selectionOf(getState()) });
    const before = look();
    const isRead = await dispatch(syncTransactions(family, address, before.currentPage));
    const after = look();
    const isNextOpen = after.loadMore && after.currentPage > before.currentPage && after.selection === before.selection;
    const shown = new Set(before.transactions.map(({ id }) => id));
    const isNoneNew = after.transactions.every(({ id }) => shown.has(id));
    return isRead && isNextOpen && isNoneNew ? dispatch(loadMoreTx(family, address)) : isRead;
  };

/** A transaction that just went out stands on top until the next sync brings the chain's version. */
export const updateUIList =
  ({ family, transaction }: TransactionNotification, address: string): AppThunk =>
  (dispatch, getState) => {
    const { assetControl, transactions } = getState();
    if (address !== assetControl.currentAddress || family !== assetControl.selectedAsset.get('family')) return;
    const assetId = assetControl.selectedAsset.get('id');
    const rows = new ChainService(family).parseTransactionsToUI([transaction], address, assetId);
    const others = transactions.transactions.filter(({ id }) => id !== transaction.hash);
    dispatch(listUpdated({ result: [...rows, ...others], loadMore: transactions.loadMore, currentPage: 1 }));
  };

/** What waits for its block may fail while it is shown. */
export const updatePendingRows = (): AppThunk => (dispatch, getState) => {
  const { assetControl, transactions } = getState();
  const { currentAddress, selectedAsset } = assetControl;
  const changed = transactions.transactions.flatMap(({ id, confirmed, status }) => {
    const record = confirmed ? null : transactionStore.getTransaction(id);
    return record && record.status !== status ? record : [];
  });
  if (changed.length === 0 || !currentAddress) return;
  const service = new ChainService(selectedAsset.get('family') as CoinId);
  const rows = new Map(
    service.parseTransactionsToUI(changed, currentAddress, selectedAsset.get('id')).map((row) => [row.id, row]),
  );
  const result = transactions.transactions.map((row) => rows.get(row.id) ?? row);
  dispatch(listUpdated({ result, loadMore: transactions.loadMore, currentPage: transactions.currentPage }));
};

/** Somebody got another name meanwhile. */
export const renameRows = (): AppThunk => (dispatch, getState) => {
  const { assetControl, transactions } = getState();
  const result = transactions.transactions.map((row) => withNames(row, assetControl.family));
  dispatch(listUpdated({ result, loadMore: transactions.loadMore, currentPage: transactions.currentPage }));
};

export const clearTransactionList = () => listLoaded({ list: [], currentPage: 1 });
