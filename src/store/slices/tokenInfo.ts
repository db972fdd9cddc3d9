/** Information about the selected token: a description from the CMS, and the ratings of the users. */
import { createAction, createReducer } from '@reduxjs/toolkit';
import type { CategoryRate, TokenRatings } from '@wallet-sdk';
import { logError } from '@/config/logging';
import { CmsClient } from '@/services/cms/CmsClient';
import type { TokenInfoContent } from '@/services/cms/records';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import type { AppThunk } from '../thunk';

/**
 * Both fields are optional, so an empty object is a valid value. `loadAddressRating` stores one
 * when the response has no `token`.
 */
export interface AddressRating {
  categories?: readonly CategoryRate[];
  updatedAt?: number;
}

interface TokenInfoState {
  info: TokenInfoContent | null;
  /** The average of all ratings. Undefined while it is being loaded, and null if it couldn't be read. */
  averageRating?: TokenRatings | null;
  /**
   * The user's own rating. Undefined while it is being loaded, null if it couldn't be read, and an empty object if the
   * user hasn't rated the token.
   */
  addressRating?: AddressRating | null;
  /**
   * True from the start of `sendRateToken` until the rating is saved or has failed. This includes
   * the time in which the user's own rating is loaded again.
   */
  voteLoading: boolean;
  /**
   * Whether the last attempt to send a rating failed. The next attempt clears it when it starts.
   */
  voteError: boolean;
}

const initialState: TokenInfoState = {
  info: null,
  voteLoading: false,
  voteError: false,
};

/** @public */
export const Types = {
  FETCH: 'tokenInfo@fetch',
  LOAD_AVERAGE_RATING: 'tokenInfo@loadAverageRating',
  LOAD_ADDRESS_RATING: 'tokenInfo@loadAddressRating',
  LOAD_TOKEN: 'tokenInfo@loadToken',
  LOAD_TOKEN_ERROR: 'tokenInfo@loadTokenError',
  LOAD_AVERAGE_RATING_SUCCESS: 'tokenInfo@loadAverageRatingSuccess',
  LOAD_ADDRESS_RATING_SUCCESS: 'tokenInfo@loadAddressRatingSuccess',
  SEND_RATE_TOKEN: 'tokenInfo@sendRateToken',
  SEND_RATE_TOKEN_SUCCESS: 'tokenInfo@sendRateTokenSuccess',
  SEND_RATE_TOKEN_FAILURE: 'tokenInfo@sendRateTokenError',
} as const;

const averageLoading = createAction(Types.LOAD_AVERAGE_RATING);
const ownLoading = createAction(Types.LOAD_ADDRESS_RATING);
const infoLoaded = createAction<{ info: TokenInfoContent | null }>(Types.LOAD_TOKEN);
const infoFailed = createAction(Types.LOAD_TOKEN_ERROR);
const averageLoaded = createAction<{ averageRating: TokenRatings | null }>(Types.LOAD_AVERAGE_RATING_SUCCESS);
const ownLoaded = createAction<{ addressRating: AddressRating | null }>(Types.LOAD_ADDRESS_RATING_SUCCESS);
const ratingSent = createAction(Types.SEND_RATE_TOKEN);
const ratingSaved = createAction(Types.SEND_RATE_TOKEN_SUCCESS);
const ratingFailed = createAction(Types.SEND_RATE_TOKEN_FAILURE);

/**
 * When ratings start to load, the old value is replaced by undefined. So a rating of the token
 * that was selected before isn't shown for the new one.
 */
export default createReducer(initialState, (builder) =>
  builder
    .addCase(averageLoading, (state) => ({ ...state, averageRating: undefined }))
    .addCase(ownLoading, (state) => ({ ...state, addressRating: undefined }))
    .addCase(infoLoaded, (state, { payload }) => ({ ...state, info: payload.info }))
    .addCase(infoFailed, (state) => ({ ...state, info: null }))
    .addCase(averageLoaded, (state, { payload }) => ({ ...state, averageRating: payload.averageRating }))
    .addCase(ownLoaded, (state, { payload }) => ({ ...state, addressRating: payload.addressRating }))
    .addCase(ratingSent, (state) => ({ ...state, voteError: false, voteLoading: true }))
    .addCase(ratingSaved, (state) => ({ ...state, voteError: false, voteLoading: false }))
    .addCase(ratingFailed, (state) => ({ ...state, voteError: true, voteLoading: false })),
);

/** Id of the token on the screen. A response for another token is ignored. */
let shownToken = '';

/** Loads the description of a token. Resolves with whether it could be read. */
export const loadTokenInfo =
  (assetId: string): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    // Removes the description of the token that was shown before.
    if (assetId !== shownToken) dispatch(infoLoaded({ info: null }));
    // Must be set before the request, because the response is compared with it. For example, if
    // token B is opened while A is still loading, this is B when A's response arrives, so that
    // response isn't stored.
    shownToken = assetId;
    try {
      const info = await CmsClient.fetchTokenInfo(assetId);
      if (shownToken === assetId) dispatch(infoLoaded({ info }));
      // Also true if the response was ignored because another token is shown by now. The result
      // only tells whether the request worked.
      return true;
    } catch (error) {
      logError('token_info_fetch_data', error);
      // If the same token is loaded again, its description stays during the request, and is only
      // removed here if the request fails.
      if (shownToken === assetId) dispatch(infoFailed());
      return false;
    }
  };

const mainAddress = () => openAccountsStore().mainAddress() ?? '';

/**
 * Loads the average rating of the selected token. The response is only stored if the same token is
 * still selected when it arrives.
 */
export const loadAverageRating = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  // A function and not a value, because the selection has to be read again after the request.
  const tokenID = () => getState().assetControl.selectedAsset.get('id') ?? '';
  const asked = tokenID();
  dispatch(averageLoading());
  try {
    const averageRating = await walletSdk.getTokenRatings({ tokenID: asked });
    if (tokenID() === asked) dispatch(averageLoaded({ averageRating }));
  } catch (error) {
    logError('zel_loadAverageRating_error', error);
    // Null ends the loading state, because undefined would mean that the rating is still being
    // loaded.
    if (tokenID() === asked) dispatch(averageLoaded({ averageRating: null }));
  }
};

export const loadAddressRating = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const tokenID = () => getState().assetControl.selectedAsset.get('id') ?? '';
  const asked = tokenID();
  dispatch(ownLoading());
  try {
    // The default only replaces undefined. It turns a response without a `token` into "not rated",
    // which differs from the null that is stored after an error.
    const { token = {} } = await walletSdk.getUserTokenRatings({ tokenID: asked, mainAddress: mainAddress() });
    if (tokenID() === asked) dispatch(ownLoaded({ addressRating: token }));
  } catch (error) {
    logError('zel_loadAddressRating_error', error);
    if (tokenID() === asked) dispatch(ownLoaded({ addressRating: null }));
  }
};

/**
 * Sends the user's rating of the selected token. Errors aren't passed on: the promise resolves
 * anyway, and a failure shows in `voteError`.
 */
export const sendRateToken =
  (categories: CategoryRate[], callback: () => void): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(ratingSent());
    try {
      const id = getState().assetControl.selectedAsset.get('id') ?? '';
      await walletSdk.setTokenRatingsReview({ rating: { mainAddress: mainAddress(), token: { categories, id } } });
      // Loads the rating again before `voteLoading` ends. `loadAddressRating` handles its own
      // errors, so if only this step fails, the vote still counts as saved, and `addressRating`
      // becomes null.
      await dispatch(loadAddressRating());
      dispatch(ratingSaved());
      callback();
    } catch (error) {
      logError('zel_sendRateToken_error', error);
      dispatch(ratingFailed());
    }
  };
