/** The user's referral code with its earnings, and entering the code of the friend who invited the user. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { logError } from '@/config/logging';
import { openAccountsStore } from '@/wallet/accountsStore';
import { getReferralCode, LinkCodeWithAddress, type ReferralData } from '@/wallet/referrals';
import { statusStore } from '@/wallet/status/statusStore';
import type { AppThunk } from '../thunk';

export interface ReferralState {
  /**
   * Keeps its previous value when a load fails, because only a successful load or `cleanStore`
   * replaces it.
   */
  referralData: ReferralData;
  /**
   * Starts as true, so a screen that opens before the first load shows loading rather than an
   * empty code.
   */
  isLoading: boolean;
  fetchError: boolean;
  isLoadingLink: boolean;
}

const initialState: ReferralState = {
  referralData: {
    code: '',
    reflink: '',
    address: '',
    commission: { total: 0, amount: 0, service: '' },
    totalReferrals: '',
  },
  isLoading: true,
  fetchError: false,
  isLoadingLink: false,
};

/** @public */
export const Types = {
  LOAD_REFERRAL_DATA: 'referral@loadReferralData',
  LOADING: 'referral@loading',
  FETCH_STATUS: 'referral@fetchStatus',
  CLEAN_STORE: 'referral@cleanStore',
  LOAD_REF_LINK: 'referral@refLink',
  LINK_SUCCESS: 'referral@linkSuccess',
} as const;

const dataLoaded = createAction<ReferralData>(Types.LOAD_REFERRAL_DATA);
const loading = createAction<boolean>(Types.LOADING);
const fetchStatus = createAction<boolean>(Types.FETCH_STATUS);
const storeCleaned = createAction<ReferralState>(Types.CLEAN_STORE);
const linkLoading = createAction<boolean>(Types.LOAD_REF_LINK);

/**
 * Success and failure both end `isLoading`, so neither needs a separate `loading(false)`. Starting
 * a load leaves `fetchError` as it is: after a failure it stays true during the retry, until data
 * arrives or the store is cleaned.
 */
export default createReducer(initialState, (builder) =>
  builder
    .addCase(dataLoaded, (state, { payload }) => ({
      ...state,
      referralData: payload,
      isLoading: false,
      fetchError: false,
    }))
    .addCase(loading, (state, { payload }) => ({ ...state, isLoading: payload }))
    .addCase(fetchStatus, (state, { payload }) => ({ ...state, fetchError: payload, isLoading: false }))
    .addCase(storeCleaned, (state, { payload }) => ({ ...state, ...payload }))
    .addCase(linkLoading, (state, { payload }) => ({ ...state, isLoadingLink: payload })),
);

/**
 * Sends the whole initial state as the payload, which overwrites every field. This also sets
 * `isLoading` back to true, and it stays so until a load succeeds or fails.
 */
export const cleanStore = () => storeCleaned(initialState);

export const loadReferralData = (): AppThunk<Promise<void>> => async (dispatch) => {
  dispatch(loading(true));
  try {
    // Without a main address, the request is still made, with an empty string.
    dispatch(dataLoaded(await getReferralCode(openAccountsStore().mainAddress() ?? '')));
  } catch (error) {
    logError('pe_load_referral_code_reducer_error', error);
    dispatch(fetchStatus(true));
  }
};

/**
 * Registers the referral code with which the user was invited. Calls the callback with this code, or with false if the
 * code doesn't exist. If the request fails, the callback isn't called.
 */
export const linkCode =
  (code: string, callback?: (linked: string | false) => void): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(linkLoading(true));
    try {
      const answer = await LinkCodeWithAddress(openAccountsStore().mainAddress() ?? '', code);
      // Awaited inside the `try`: if this call rejects, the status stays unchanged and the
      // callback isn't called, although the request itself succeeded.
      await statusStore.setShouldShowReferralToast(true, false, answer.code);
      // An empty code leaves the stored referral untouched.
      if (answer.code) statusStore.change({ referral: answer.code, linkedReferral: answer.code });
      callback?.(answer.code || false);
    } catch (error) {
      logError('zel_link_code', error);
    }
    // Reached after a failure too, since the `catch` doesn't rethrow. An error thrown by the
    // callback is also caught and logged there.
    dispatch(linkLoading(false));
  };
