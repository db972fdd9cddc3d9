/**
 * Types of thunks: actions that are functions and get the store's `dispatch` and `getState`.
 *
 * A thunk logs its errors itself, because most callers don't wait for it: `void dispatch(thunk())`. The linter doesn't
 * notice if this `void` is missing.
 */
import type { ThunkAction, ThunkDispatch, UnknownAction } from '@reduxjs/toolkit';
import type { RootState } from './rootReducer';

export type AppThunk<Result = void> = ThunkAction<Result, RootState, unknown, UnknownAction>;
export type AppDispatch = ThunkDispatch<RootState, unknown, UnknownAction>;
