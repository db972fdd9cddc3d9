/** Decides when the app asks the user for a rating, and stores the user's answer. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import { WEEK_IN_MILLISECONDS } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { REVIEW_DATE } from '@/config/storageKeys';
import { deviceInfo } from '@/platform/device';
import { CmsClient } from '@/services/cms/CmsClient';
import { compareVersions } from '@/utils/versions';
import { openAccountsStore } from '@/wallet/accountsStore';
import { deviceId } from '@/wallet/deviceId';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { walletSdk } from '@/wallet/sdk';
import type { AppDispatch, AppThunk } from '../thunk';

/** @public */
export interface ReviewRecord {
  shouldOpen: boolean;
  /** The rating from 1 to 5, or 0 if the user hasn't rated the app yet. */
  rate: number;
  description: string;
  options: readonly string[];
  /** Version of the app when the user last rated it or declined to. */
  appVersion: string;
  /** When the app first asked for a rating, or when the user last declined or sent one. In ISO 8601 format. */
  date: string | null;
}

interface ReviewState {
  review: ReviewRecord;
}

const NEVER = '0.0.0';
const initialState: ReviewState = {
  review: { shouldOpen: false, rate: 0, description: '', options: [], appVersion: NEVER, date: null },
};

/** @public */
export const Types = { UPDATE_REVIEW: 'review@updateReview' } as const;

const reviewUpdated = createAction<ReviewRecord>(Types.UPDATE_REVIEW);

export default createReducer(initialState, (builder) =>
  builder.addCase(reviewUpdated, (_, { payload }) => ({ review: payload })),
);

const APP = 'Pelora-App';
const BEST = 5;

async function storeReview(dispatch: AppDispatch, review: ReviewRecord) {
  await keyValueStorage.setJSON(REVIEW_DATE, review).catch((error) => logError('pe_review_error', error));
  dispatch(reviewUpdated(review));
}

async function loadSentReview(): Promise<ReviewRecord> {
  const { review } = initialState;
  try {
    const { rating } = await walletSdk.loadReviews({ deviceID: await deviceId(), app: APP });
    if (!rating) return review;
    const { rate = 0, description = '', options = [], appversion: appVersion = NEVER } = rating;
    return { ...review, rate, description, options, appVersion };
  } catch (error) {
    logError('zel_load_reviews_sdk', error);
    return review;
  }
}

export const loadReview = (): AppThunk<Promise<void>> => async (dispatch) => {
  try {
    const reviewVersion = await CmsClient.loadReviewVersion();
    const stored = (await keyValueStorage.json<ReviewRecord>(REVIEW_DATE)) ?? (await loadSentReview());
    const isAskedAgain =
      compareVersions(appManifest.version, reviewVersion) === 0 &&
      compareVersions(stored.appVersion, reviewVersion) < 0 &&
      stored.rate < BEST;
    await storeReview(dispatch, { ...stored, ...(isAskedAgain && { rate: 0, date: null }), shouldOpen: false });
  } catch (error) {
    logError('pelora_load_review', error);
  }
};

/**
 * Asks for a rating if the user hasn't sent one yet. Asks again a week after the user has declined, at the earliest.
 */
export const tryToOpenReview = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  try {
    const { review } = getState().review;
    const { reviewVersion } = getState().globals.remoteConfig;
    if (review.rate !== 0) return;
    const isDue = !review.date || Date.now() >= Date.parse(review.date) + WEEK_IN_MILLISECONDS;
    const isWanted = compareVersions(appManifest.version, reviewVersion) === 0;
    await storeReview(dispatch, {
      ...review,
      shouldOpen: isDue && isWanted,
      date: review.date ?? new Date().toISOString(),
    });
  } catch (error) {
    logError('pelora_tr_to_open_review', error);
  }
};

/**
 * Sends a rating. `starIndex` starts at 0. Resolves with whether the rating was sent. If so, the dialog stays open and
 * shows a thank-you message.
 */
export const submitReview =
  (starIndex = 1, description = '', options: readonly string[] = []): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    try {
      const { version: appVersion } = appManifest;
      const answer = { rate: starIndex + 1, description, options: [...options] };
      const { model } = await deviceInfo();
      const mainAddress = openAccountsStore().mainAddress() ?? '';
      const ratings = [{ ...answer, model, appVersion, app: APP }];
      await walletSdk.saveReviews({ review: { deviceID: await deviceId(), mainAddress, ratings } });
      await storeReview(dispatch, { ...answer, shouldOpen: true, appVersion, date: new Date().toISOString() });
      return true;
    } catch (error) {
      logError('pelora_submit_review', error);
      return false;
    }
  };

/** Stores that the user doesn't want to rate the app now. */
export const updateReviewDate = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  try {
    const { review } = getState().review;
    const { version: appVersion } = appManifest;
    await storeReview(dispatch, { ...review, shouldOpen: false, date: new Date().toISOString(), appVersion });
  } catch (error) {
    logError('pelora_update_review_date', error);
  }
};

export const closeReviewModal = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  try {
    await storeReview(dispatch, { ...getState().review.review, shouldOpen: false });
  } catch (error) {
    logError('pelora_close_review_modal', error);
  }
};
