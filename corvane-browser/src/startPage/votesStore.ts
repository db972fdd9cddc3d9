/** The Redux store for the community's votes on sites. Its content is lost when the wallet closes. */
import { configureStore, createAction, createReducer } from '@reduxjs/toolkit';
import { useDispatch, useSelector } from 'react-redux';

export interface SiteVote {
  /** The site's key in the CMS. */
  id: string;
  count: number | string | null;
}

const initialState = {
  allVotes: [] as readonly SiteVote[],
  /** The sites that this wallet has voted for. */
  userVotes: [] as readonly string[],
  votesSorted: true,
  /** True until the lists of votes have been loaded. */
  votesLoading: true,
  votesDisabled: false,
};
export type VotesState = typeof initialState;

export const fetchedAllVotes = createAction<readonly SiteVote[]>('FETCH_ALL_VOTES');
export const setAllVotes = createAction<readonly SiteVote[]>('SET_ALL_VOTES');
export const setUserVotes = createAction<readonly string[]>('SET_USER_VOTES');
/** @public */
export const setVotesSorted = createAction<boolean>('SET_VOTES_SORTED');
export const setVotesLoading = createAction<boolean>('SET_VOTES_LOADING');
/** @public */
export const setVotesDisabled = createAction<boolean>('SET_VOTES_DISABLE');

const reducer = createReducer(initialState, (builder) => {
  builder
    .addCase(fetchedAllVotes, (state, { payload }) => ({ ...state, allVotes: payload, votesLoading: false }))
    .addCase(setAllVotes, (state, { payload }) => ({ ...state, allVotes: payload }))
    .addCase(setUserVotes, (state, { payload }) => ({ ...state, userVotes: payload }))
    .addCase(setVotesSorted, (state, { payload }) => ({ ...state, votesSorted: payload }))
    .addCase(setVotesLoading, (state, { payload }) => ({ ...state, votesLoading: payload }))
    .addCase(setVotesDisabled, (state, { payload }) => ({ ...state, votesDisabled: payload }));
});

export const createVotesStore = () => configureStore({ reducer });
export const votesStore = createVotesStore();

export const useVotes = () => useSelector((state: VotesState) => state);
export const useVotesDispatch = useDispatch.withTypes<typeof votesStore.dispatch>();
