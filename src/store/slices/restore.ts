/** Loads the tokens of a wallet that was just restored, so that the home screen shows those that its accounts hold. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { readPublishedTokens } from '../publishedTokens';
import type { AppThunk } from '../thunk';
import { fetchPortfolio } from './portfolio';

interface RestoreState {
  fetchingRestoreData: boolean;
}

/** @public */
export const Types = {
  START_FETCH_RESTORE: 'global@initFetchRestore',
  STOP_FETCH_RESTORE: 'global@finishFetchRestore',
} as const;

const started = createAction(Types.START_FETCH_RESTORE);
const finished = createAction(Types.STOP_FETCH_RESTORE);

export default createReducer({ fetchingRestoreData: false } as RestoreState, (builder) =>
  builder
    .addCase(started, () => ({ fetchingRestoreData: true }))
    .addCase(finished, () => ({ fetchingRestoreData: false })),
);

/**
 * Loads the list of published tokens, and then refreshes the home screen. The refresh finds out which of these tokens
 * the accounts hold. If the list doesn't arrive in time, a later refresh of the home screen finds these tokens.
 */
export const savePublishedTokensWithBalance = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(started());
  await readPublishedTokens();
  dispatch(finished());
  await dispatch(fetchPortfolio({ forceUpdate: true }));
};
