/**
 * The transaction list of the selected account and asset.
 *
 * The list first shows the stored transactions. Only the first page of the history updates them. Later pages are
 * fetched when the user wants to see more, and aren't stored.
 *
 * There may be a gap between two pages, and a user who doesn't see a payment might make it again. So the list ends at
 * the block `readTo`: from the newest transaction down to this block, the fetched pages have no gaps. Older
 * transactions that are stored are only shown when their page is fetched.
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
  /** The page to fetch when the user wants to see more. */
  currentPage: number;
  loadMore: boolean;
  /**
   * The fetched pages have no gaps from the newest transaction down to this block. Null until the first page is
   * fetched.
   */
  readTo: number | null;
  /** The first page as the server listed it last. Empty until it is fetched. */
  firstPage: readonly TransactionRow[];
  transactionsVisible: boolean;
  /** Whether the last request for a history succeeded, and which account and asset it was for. */
  lastReading: { selection: string; isRead: boolean } | null;
}

const initialState: TransactionsState = {
  transactions: [],
  loadingTransactions: false,
  currentPage: 1,
  loadMore: false,
  readTo: null,
  firstPage: [],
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
  firstPage?: readonly TransactionRow[];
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
      firstPage: [],
    }))
    .addCase(listUpdated, (state, { payload: { result, ...position } }) => ({
      ...state,
      transactions: result,
      ...position,
    }))
    .addCase(loadingSet, (state, { payload }) => ({ ...state, loadingTransactions: payload }))
    .addCase(readingEnded, (state, { payload }) => ({ ...state, lastReading: payload })),
);

/**
 * Returns the id of the token whose history is shown. Returns undefined if a coin is selected, because its list
 * contains the transactions of all assets on its chain.
 */
const listedAsset = ({ assetControl: { selectedAsset } }: RootState) => {
  const id = selectedAsset.get('id') ?? '';
  return isMainToken(id) ? undefined : id;
};

/**
 * Returns a key for the selected account and asset. If the key changes during a request, the response is ignored. The
 * address alone isn't enough, because ETH and BSC accounts can have the same address.
 */
const selectionOf = (state: RootState) => {
  const { currentAddress, selectedAsset } = state.assetControl;
  return [currentAddress, selectedAsset.get('family'), selectedAsset.get('id')].join();
};

/**
 * Returns whether the history of the selected account was fetched. If the list is empty, only "read" means that there
 * are no transactions.
 */
export function historyState(state: RootState): 'loading' | 'failed' | 'read' {
  const { lastReading } = state.transactions;
  if (!state.assetControl.currentAddress) return 'read';
  if (lastReading?.selection !== selectionOf(state)) return 'loading';
  return lastReading.isRead ? 'read' : 'failed';
}

const isPending = ({ confirmed, status }: TransactionRow) => !confirmed && status === TransactionStatus.UNCONFIRMED;

export const hasPendingRow = ({ transactions }: RootState) => transactions.transactions.some(isPending);

/**
 * Returns the ids of the assets whose stored transactions are shown in the transaction list of `asset`. Returns null if
 * the list shows all assets. The lists of ZEL and RUX also show the transactions of the contract that swaps RUX for
 * ZEL.
 */
const storedAssets = (asset: string | undefined) => {
  const isSwapped = asset === ZEL_ADDRESS || asset === RUX_ADDRESS;
  return asset ? [asset, ...(isSwapped ? [SWAP_SMART_CONTRACT] : [])] : null;
};

/** Shows the transactions from the local database, until the first page is fetched from the network. */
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

/**
 * Returns whether a pending transaction of an earlier first page is missing on a later one. Pending transactions that
 * the server has never listed don't count, because they take no place on its pages.
 */
function isAnyDropped(before: readonly TransactionRow[], now: readonly TransactionRow[]) {
  const ids = new Set(now.map(({ id }) => id));
  return before.some((row) => isPending(row) && !ids.has(row.id));
}

type Position = Pick<TransactionsState, 'currentPage' | 'loadMore'> & { readTo: number };

/**
 * Called when a page of the history has arrived. Returns which page to fetch next, and `readTo`, the block down to
 * which the list has no gaps. `next` is the page after the one that arrived.
 *
 * If a first page ends above the newest block of the first page before, there may be a gap between the two, so the list
 * starts again with this page. Otherwise the older rows stay, so that users keep their place in the list. Since those
 * rows were fetched, transactions may have moved to other pages of the server:
 *
 * - A new transaction moves known ones to the next page. That does no harm.
 * - If a pending transaction was dropped, an unknown one has moved from the next page to a page that was fetched
 *   already. The list would miss that transaction, so the pages are fetched again from the second one.
 */
function positionAfter(
  list: readonly TransactionRow[],
  page: number,
  next: Pick<Position, 'currentPage' | 'loadMore'>,
  { firstPage, readTo, currentPage, loadMore }: TransactionsState,
): Position {
  const oldest = Math.min(...list.map(blockOf));
  const newestBefore = Math.max(0, ...firstPage.filter(isMined).map(blockOf));
  const isJoined = readTo !== null && (page > 1 || oldest <= newestBefore);
  const reach = isJoined ? Math.min(readTo, oldest) : oldest;
  const isPlaceKept = page === 1 && isJoined && currentPage > 1 && !isAnyDropped(firstPage, list);
  const position = isPlaceKept ? { currentPage, loadMore } : next;
  return { ...position, readTo: position.loadMore ? reach : 0 };
}

/**
 * Returns whether a later page is newer than the first page. That happens if many transactions have arrived since the
 * first page was fetched, and there may be others between the two pages.
 */
function isAbove(page: readonly TransactionRow[], firstPage: readonly TransactionRow[]) {
  const blocks = page.filter(isMined).map(blockOf);
  const firstBlocks = firstPage.filter(isMined).map(blockOf);
  return blocks.length > 0 && firstBlocks.length > 0 && Math.min(...blocks) > Math.max(...firstBlocks);
}

/**
 * Adds stored transactions that are missing between two pages. Such a gap appears if the second page comes from a
 * server that is behind.
 */
function fillGap(
  rows: readonly TransactionRow[],
  page: readonly TransactionRow[],
  family: CoinId,
  address: string,
  asset?: string,
) {
  const oldest = Math.min(...page.map(blockOf));
  const shownIds = new Set(rows.map(({ id }) => id));
  const missing = transactionStore
    .getTransactionsSince(oldest, address, storedAssets(asset), family)
    .filter(({ hash }) => !shownIds.has(hash));
  return txUnion(rows, new ChainService(family).parseTransactionsToUI(missing, address, asset));
}

/** Number of the latest request for a page, and of the request whose first page the list was last updated with. */
let lastRequest = 0;
let lastFirstPage = 0;

/**
 * Fetches a page of the history, and resolves with whether that worked. If the request fails, the list stays as it is,
 * and `loadMoreTx` fetches the same page again.
 */
export const syncTransactions =
  (family: CoinId, address: string, page = 1): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const asked = selectionOf(getState());
    const isAskedStill = () => selectionOf(getState()) === asked && getState().assetControl.currentAddress === address;
    const asset = listedAsset(getState());
    const before = getState().transactions;
    // During this request, a refresh may have started the list again from its first page, or noticed that a pending
    // payment was dropped, which moves all others to earlier pages. So a later page is only added if it is still the next
    // one, if the list still ends at the same block, and if no pending payment was dropped. A first page is ignored if a
    // newer one is shown already, because there may be a gap between them.
    const request = ++lastRequest;
    const isFitting = () => {
      const { currentPage, readTo, firstPage } = getState().transactions;
      if (page === 1) return readTo === null || request > lastFirstPage;
      return currentPage === page && readTo === before.readTo && !isAnyDropped(before.firstPage, firstPage);
    };
    let isRead = false;
    dispatch(loadingSet(true));
    try {
      const answer = await transactionStore.fetchTransactions(family, address, asset, page);
      const { list, page: currentPage, pageCount } = answer;
      // The page number 0 means that the request has failed, and not that the history has ended.
      isRead = currentPage > 0;
      const isUsed = isRead && isAskedStill() && isFitting();
      const { transactions: result, firstPage } = getState().transactions;
      if (isUsed && page > 1 && isAbove(list, firstPage)) {
        dispatch(listUpdated({ result, loadMore: true, currentPage: 1 }));
      } else if (isUsed) {
        if (page === 1) lastFirstPage = request;
        // Removes the rows of pending transactions whose stored record was deleted. These transactions were mined or
        // replaced, so they aren't pending any more.
        const shown = getState().transactions.transactions.filter(
          (row) => !isPending(row) || transactionStore.getTransaction(row.id),
        );
        // If transactions are in the same block, those from a later page are listed below those from an earlier page.
        const places = new Map(page > 1 ? shown.map(({ id }, index) => [id, index]) : []);
        const placeOf = ({ id }: TransactionRow) => places.get(id) ?? shown.length;
        const rows = txUnion(list, shown);
        const next = { currentPage, loadMore: currentPage <= pageCount };
        const position = positionAfter(list, page, next, getState().transactions);
        // Transactions older than the block `readTo` aren't shown until their page is fetched. Until then, some
        // transactions between them and the newer rows may be missing, and the user wouldn't notice that.
        const result = (page > 1 ? fillGap(rows, list, family, address, asset) : rows)
          .filter((row) => blockOf(row) >= position.readTo)
          .sort((one, other) => other.time - one.time || placeOf(one) - placeOf(other));
        // If the server is behind, it may list a payment as pending that the wallet knows to be mined. The server doesn't
        // know the block of this payment yet, nor other transactions that are almost as new.
        const asListed = (row: TransactionRow) =>
          transactionStore.getTransaction(row.id)?.handOver ? { ...row, block: null } : row;
        dispatch(listUpdated({ result, ...position, firstPage: page === 1 ? list.map(asListed) : firstPage }));
      }
    } catch (error) {
      logError('syncTransactions_error', error);
    }
    if (isAskedStill()) dispatch(readingEnded({ selection: asked, isRead }));
    dispatch(loadingSet(false));
    return isRead;
  };

/**
 * Fetches the next page of the history. After the user has sent a transfer, this is the first page again, because the
 * new transfer is listed there. If the list has nothing new afterwards, also fetches the page that is next then, because
 * the user wants to see more. If that is the first page, this happens only once, as `canStartAgain` says. Otherwise
 * servers that contradict each other could cause endless requests.
 */
export const loadMoreTx =
  (family: CoinId, address: string, canStartAgain = true): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const currentList = () => ({ ...getState().transactions, selection: selectionOf(getState()) });
    const before = currentList();
    const isRead = await dispatch(syncTransactions(family, address, before.currentPage));
    const after = currentList();
    const isLater = after.currentPage > before.currentPage;
    const isStartingAgain = canStartAgain && after.currentPage < before.currentPage;
    const isNextOpen = after.loadMore && (isLater || isStartingAgain) && after.selection === before.selection;
    const shownIds = new Set(before.transactions.map(({ id }) => id));
    const isNoneNew = after.transactions.every(({ id }) => shownIds.has(id));
    return isRead && isNextOpen && isNoneNew ? dispatch(loadMoreTx(family, address, canStartAgain && isLater)) : isRead;
  };

/**
 * Shows a transaction that was just sent at the top of the list. The next refresh replaces it with the chain's record.
 */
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

/**
 * Updates the status of pending transactions, because they may fail while the list is shown. The server drops a payment
 * that has failed, which moves all others to earlier pages. So the pages are then fetched again from the first one.
 */
export const updatePendingRows = (): AppThunk => (dispatch, getState) => {
  const { assetControl, transactions } = getState();
  const { currentAddress, selectedAsset } = assetControl;
  const family = selectedAsset.get('family');
  const changed = transactions.transactions.flatMap(({ id, confirmed, status }) => {
    const record = confirmed ? null : transactionStore.getTransaction(id);
    return record && record.status !== status ? record : [];
  });
  if (changed.length === 0 || !currentAddress || family === undefined) return;
  const service = new ChainService(family);
  const rows = new Map(
    service.parseTransactionsToUI(changed, currentAddress, selectedAsset.get('id')).map((row) => [row.id, row]),
  );
  const result = transactions.transactions.map((row) => rows.get(row.id) ?? row);
  const isDropped = changed.some((record) => record.status === TransactionStatus.FAILED && !isMined(record));
  const currentPage = isDropped ? 1 : transactions.currentPage;
  dispatch(listUpdated({ result, loadMore: transactions.loadMore, currentPage }));
};

/** Updates the names in the list after an account or contact was renamed. */
export const renameRows = (): AppThunk => (dispatch, getState) => {
  const { assetControl, transactions } = getState();
  const result = transactions.transactions.map((row) => withNames(row, assetControl.family));
  dispatch(listUpdated({ result, loadMore: transactions.loadMore, currentPage: transactions.currentPage }));
};

export const clearTransactionList = () => listLoaded({ list: [], currentPage: 1 });
