/** After a wallet is restored: adds the published tokens of which its accounts hold something. */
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

/** Home asks for what is held of them with everything else, now or at a later look. */
export const savePublishedTokensWithBalance = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(started());
  await readPublishedTokens();
  dispatch(finished());
  await dispatch(fetchPortfolio({ forceUpdate: true }));
};
