/** Votes for TRON's super representatives, which produce the blocks, and how an account distributes its votes. */
import { createAction, createReducer, isAnyOf } from '@reduxjs/toolkit';
import { COIN, type CoinId, type Witness } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { ONE_TRX } from '@/config/constants';
import { logError } from '@/config/logging';
import { ZEL_SR_ADDRESS } from '@/config/tokens';
import { t } from '@/i18n/translator';
import { type TronAccount, votesOf } from '@/services/api/tronIndexer';
import { ChainService } from '@/services/chains/ChainService';
import { walletSdk } from '@/wallet/sdk';
import type { RootState } from '../rootReducer';
import type { AppThunk } from '../thunk';
import { syncFreeze } from './freeze';

export interface RepresentativeRow extends Witness {
  /** The number of votes that the account gives this representative. */
  votesCount: number;
  /** True for the representative of Pelora, the company behind the app. */
  official: boolean;
}

export interface VoteEntry {
  voteAddress: string;
  value: number;
}

export interface VoteState {
  /** The account whose votes are shown. */
  address: string | null;
  /** The rows on the screen: all loaded representatives, or those that a search found. */
  voteList: readonly RepresentativeRow[];
  completeVoteList: readonly RepresentativeRow[];
  /** The account's votes, with the changes that the user has made but not submitted yet. */
  currentVotes: readonly VoteEntry[];
  /** The representative of Pelora, the company behind the app. Undefined until it is loaded. */
  peloraVote: RepresentativeRow | undefined;
  /** The number of votes that all accounts on the chain have given. */
  totalVotes: number;
  /** The number of votes that the account can still give. */
  totalRemaining: number;
  /** The reward that the account can withdraw, in TRX. */
  allowance: number;
  /** When the account last withdrew rewards, in milliseconds. 0 if it never did. */
  lastWithdraw: number;
  refreshing: boolean;
  firstLoading: boolean;
  isLoadingMore: boolean;
  /** True while the account's data is being loaded, and after a failed load. The user can't withdraw rewards then. */
  withdrawDisabled: boolean;
  isSearching: boolean;
  searchPreview: string;
  currentPage: number;
  totalPages: number;
}

const initialState: VoteState = {
  address: null,
  voteList: [],
  completeVoteList: [],
  currentVotes: [],
  peloraVote: undefined,
  totalVotes: 0,
  totalRemaining: 0,
  allowance: 0,
  lastWithdraw: 0,
  refreshing: false,
  firstLoading: true,
  isLoadingMore: false,
  withdrawDisabled: true,
  isSearching: false,
  searchPreview: '',
  currentPage: 1,
  totalPages: 1,
};

/** @public */
export const Types = {
  LOAD_VOTE: 'vote@load',
  ADD_VOTE: 'vote@add',
  UPDATE_LIST: 'vote@updateList',
  UPDATE_TOTALREMAINING: 'vote@updateTotalRemaining',
  UPDATE_CORVANE_VOTE: 'vote@updatePeloraVote',
  REFRESHING: 'vote@refreshing',
  SEARCHING: 'vote@searching',
  SEARCH_CLICK: 'vote@search',
  SEARCH_VOTE: 'vote@searchVote',
  COMPLETE_VOTE_LIST: 'vote@completeVoteList',
  FIRST_LOADING: 'vote@firstLoading',
  CLEAN_STATES: 'vote@cleanStates',
  WITHDRAW_BUTTON_DISABLED: 'vote@withdrawDisabled',
  LOADING_MORE: 'vote@loadingMore',
  STOP_ALL_LOADING: 'vote@stopAllLoading',
} as const;

const voteLoaded = createAction<Partial<VoteState>>(Types.LOAD_VOTE);
const voteAdded = createAction<VoteState['currentVotes']>(Types.ADD_VOTE);
const listUpdated = createAction<Pick<VoteState, 'voteList' | 'completeVoteList'>>(Types.UPDATE_LIST);
const totalRemainingUpdated = createAction<number>(Types.UPDATE_TOTALREMAINING);
const peloraVoteUpdated = createAction<VoteState['peloraVote']>(Types.UPDATE_CORVANE_VOTE);
const refreshingSet = createAction<boolean>(Types.REFRESHING);
const searchToggled = createAction<Pick<VoteState, 'isSearching' | 'voteList'>>(Types.SEARCHING);
const suggested = createAction<Pick<VoteState, 'searchPreview' | 'voteList'>>(Types.SEARCH_CLICK);
const found = createAction<Pick<VoteState, 'searchPreview' | 'voteList'>>(Types.SEARCH_VOTE);
const completeListLoaded = createAction<VoteState['completeVoteList']>(Types.COMPLETE_VOTE_LIST);
const firstLoadingSet = createAction<boolean>(Types.FIRST_LOADING);
const cleaned = createAction(Types.CLEAN_STATES);
const withdrawDisabledSet = createAction<boolean>(Types.WITHDRAW_BUTTON_DISABLED);
const loadingMoreSet = createAction<boolean>(Types.LOADING_MORE);
const allLoadingStopped = createAction(Types.STOP_ALL_LOADING);

const voteReducer = createReducer(initialState, (builder) =>
  builder
    .addCase(voteAdded, (state, { payload }) => ({ ...state, currentVotes: payload }))
    .addCase(totalRemainingUpdated, (state, { payload }) => ({ ...state, totalRemaining: payload }))
    .addCase(peloraVoteUpdated, (state, { payload }) => ({ ...state, peloraVote: payload }))
    .addCase(refreshingSet, (state, { payload }) => ({ ...state, refreshing: payload }))
    .addCase(completeListLoaded, (state, { payload }) => ({ ...state, completeVoteList: payload }))
    .addCase(firstLoadingSet, (state, { payload }) => ({ ...state, firstLoading: payload }))
    .addCase(cleaned, () => initialState)
    .addCase(withdrawDisabledSet, (state, { payload }) => ({ ...state, withdrawDisabled: payload }))
    .addCase(loadingMoreSet, (state, { payload }) => ({ ...state, isLoadingMore: payload }))
    .addCase(allLoadingStopped, (state) => ({
      ...state,
      firstLoading: false,
      refreshing: false,
      isLoadingMore: false,
    }))
    .addMatcher(isAnyOf(voteLoaded, listUpdated, searchToggled, suggested, found), (state, { payload }) => ({
      ...state,
      ...payload,
    })),
);
export default voteReducer;

/**
 * Returns the amount of TRX that the account has frozen, which is also its number of votes. Includes TRX whose
 * bandwidth or energy the account has given to others.
 */
export function totalFrozen({ freeze: { freeze }, vote: { address } }: RootState): number {
  if (!freeze || freeze.address !== address) return 0;
  const { bandwidth, energy } = freeze;
  const frozen = [bandwidth?.frozen, energy?.frozen, energy?.delegated, bandwidth?.delegated];
  return BigNumber.sum(0, ...frozen.map((amount) => amount ?? 0)).toNumber();
}

const remainingVotes = (state: RootState, plan: readonly VoteEntry[]) =>
  BigNumber.max(0, new BigNumber(totalFrozen(state)).minus(sumOfVotes(plan))).toNumber();

export const sumOfVotes = (plan: readonly VoteEntry[]) => plan.reduce((sum, { value }) => sum + value, 0);

const DAY = 24 * 60 * 60_000;

/** Returns whether the account has withdrawn rewards in the last 24 hours. TRON then refuses another withdrawal. */
export const lessThan24Hours = ({ lastWithdraw }: Pick<VoteState, 'lastWithdraw'>) => Date.now() - lastWithdraw < DAY;

const PAGE_SIZE = 30;
const COMPANY = 'Pelora';

/** @public */
export async function fetchWitnessPage(page: number, size: number) {
  try {
    return await walletSdk.witnessList(COIN.TRX, page, size);
  } catch (error) {
    logError('cv_fetch_vote_list_error', error);
    return undefined;
  }
}

const toRow = (witness: Witness, plan: readonly VoteEntry[]): RepresentativeRow => {
  const official = witness.address === ZEL_SR_ADDRESS;
  return {
    ...witness,
    name: official ? COMPANY : witness.name,
    votesCount: plan.find(({ voteAddress }) => voteAddress === witness.address)?.value ?? 0,
    official,
  };
};

function readDetails(account: TronAccount) {
  const { allowance = 0, lastWithdraw = 0 } = account.details ?? {};
  return {
    votes: Object.entries(votesOf(account)).map(
      ([voteAddress, count]): VoteEntry => ({ voteAddress, value: Number(count) }),
    ),
    allowance: new BigNumber(allowance).div(ONE_TRX).toNumber(),
    lastWithdraw,
  };
}

/** Loads the votes of an account and one page of the list of representatives. */
export const syncVote =
  (address: string, family: CoinId, isLoadingMore = false, page = 1): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    dispatch(voteLoaded({ address }));
    if (!isLoadingMore) dispatch(refreshingSet(true));
    dispatch(withdrawDisabledSet(true));
    const planBefore = getState().vote.currentVotes;
    try {
      const [account, witnesses] = await Promise.all([
        new ChainService(family).getAccountBasicInfo(address),
        fetchWitnessPage(page, PAGE_SIZE),
        page === 1 && dispatch(syncFreeze(address, family)),
      ]);
      if (!witnesses) throw new Error('There are no representatives');
      const { votes, ...rewards } = readDetails(account as TronAccount);

      const now = getState().vote;
      // The response is ignored if the user has selected another account in the meantime. A later page is also ignored
      // if the list was reloaded during the request, because the page then no longer continues the list.
      if (now.address !== address || (page > 1 && now.currentPage !== page - 1)) return;
      // If the user has changed votes during the request, the changes are kept.
      const currentVotes = page > 1 || now.currentVotes !== planBefore ? now.currentVotes : votes;
      const listed = page > 1 ? now.completeVoteList : [];
      const isNew = (row: Witness) => !listed.some((other) => other.address === row.address);
      const rows = witnesses.tronWitenesses.filter(isNew).map((witness) => toRow(witness, currentVotes));
      const completeVoteList = [...listed, ...rows];
      const isFound = (row: Witness) => now.voteList.some((other) => other.address === row.address);
      const isFiltered = now.isSearching && now.voteList.length > 0;

      dispatch(
        voteLoaded({
          ...rewards,
          currentVotes,
          voteList: isFiltered ? completeVoteList.filter(isFound) : completeVoteList,
          totalVotes: witnesses.totalVotes,
          totalRemaining: remainingVotes(getState(), currentVotes),
          peloraVote: completeVoteList.find(({ official }) => official),
          currentPage: page,
          totalPages: witnesses.totalPages,
        }),
      );
      dispatch(completeListLoaded(completeVoteList));
      dispatch(allLoadingStopped());
      dispatch(withdrawDisabledSet(false));
    } catch (error) {
      logError('cv_sync_vote_error', error);
      if (getState().vote.address !== address) return;
      dispatch(withdrawDisabledSet(true));
      dispatch(allLoadingStopped());
    }
  };

export const loadMoreSr =
  (family: CoinId, address: string): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    dispatch(loadingMoreSet(true));
    return dispatch(syncVote(address, family, true, getState().vote.currentPage + 1));
  };

/** Sets the number of votes for a representative. 0 removes the representative from the account's votes. */
export const addVote =
  (address: string, count: number): AppThunk =>
  (dispatch, getState) => {
    const { currentVotes, peloraVote, voteList, completeVoteList, isSearching } = getState().vote;
    const entry = { voteAddress: address, value: count };
    const isKnown = currentVotes.some(({ voteAddress }) => voteAddress === address);
    const plan = isKnown
      ? currentVotes.map((vote) => (vote.voteAddress === address ? entry : vote))
      : [...currentVotes, entry];
    const votes = plan.filter(({ value }) => value > 0);
    dispatch(voteAdded(votes));

    const update = (row: RepresentativeRow) => (row.address === address ? { ...row, votesCount: count } : row);
    if (peloraVote) dispatch(peloraVoteUpdated(update(peloraVote)));
    const complete = completeVoteList.map(update);
    dispatch(listUpdated({ voteList: isSearching ? voteList.map(update) : complete, completeVoteList: complete }));
    dispatch(totalRemainingUpdated(remainingVotes(getState(), votes)));
  };

/**
 * Starts or ends a search. A search begins with suggestions: the representative of Pelora, the company behind the app,
 * and those that the account votes for.
 */
export const onSearch = (): AppThunk => (dispatch, getState) => {
  const { isSearching, completeVoteList } = getState().vote;
  dispatch(searchToggled({ isSearching: !isSearching, voteList: completeVoteList }));
  if (isSearching) return;
  const own = completeVoteList.filter(({ official, votesCount }) => !official && votesCount > 0);
  const voteList = [...completeVoteList.filter(({ official }) => official), ...own];
  dispatch(suggested({ searchPreview: t('votes.search.searchPreview'), voteList }));
};

export const onSearching =
  (text: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { address, completeVoteList } = getState().vote;
    if (address && completeVoteList.length === 0) await dispatch(syncVote(address, COIN.TRX));
    const part = text.toLowerCase();
    const voteList = getState().vote.completeVoteList.filter(({ name }) => name.toLowerCase().includes(part));
    dispatch(found({ searchPreview: `${t('votes.search.results')}: ${voteList.length}`, voteList }));
  };

export const cleanVoteStates = cleaned;
