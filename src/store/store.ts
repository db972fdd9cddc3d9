/** The Redux store of the app, and the hooks with which components use it. */
import { configureStore as createStore, Tuple } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';
import { thunk } from 'redux-thunk';
import { type RootState, rootReducer } from './rootReducer';
import type { AppDispatch } from './thunk';

export const configureStore = (preloadedState: Partial<RootState> = {}) =>
  createStore({ reducer: rootReducer, preloadedState, middleware: () => new Tuple(thunk) });

export const store = configureStore();

export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
export const useAppSelector = useSelector.withTypes<RootState>();
