/** The transaction that the details screen shows. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { parseTxToDetail, type TransactionDetail } from '@/services/chains/transactionWords';
import type { AppThunk } from '../thunk';

interface TransactionDetailsState {
  /**
   * Empty until the first transaction is loaded, so each field may be missing.
   */
  transaction: Partial<TransactionDetail>;
  loadMore: boolean;
}

const initialState: TransactionDetailsState = { transaction: {}, loadMore: false };

/** @public */
export const Types = { LOAD: 'transactionDetails@load' } as const;

const detailLoaded = createAction<TransactionDetail>(Types.LOAD);

export default createReducer(initialState, (builder) =>
  builder.addCase(detailLoaded, (state, { payload }) => ({ ...state, transaction: payload })),
);

/**
 * Takes the transaction from the list that is already in the store, without a request. An id that
 * isn't in the list gives `parseTxToDetail` undefined.
 */
export const load =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const detail = parseTxToDetail(getState().transactions.transactions.find((row) => row.id === id));
    // Without a detail, nothing is dispatched, and the transaction that was loaded before stays in
    // the state.
    if (detail) dispatch(detailLoaded(detail));
  };
