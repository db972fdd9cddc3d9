/** Loads the community's votes for sites, and sends the user's votes. */
import type { ThunkAction, UnknownAction } from '@reduxjs/toolkit';
import { walletSdk } from '@/wallet/sdk';
import { EXCHANGE_VOTE_TYPE as type } from '../base/constants';
import type { CategorySite } from './browserCms';
import {
  fetchedAllVotes,
  type SiteVote,
  setAllVotes,
  setUserVotes,
  setVotesLoading,
  type VotesState,
} from './votesStore';

type Thunk<Result = void> = ThunkAction<Result, VotesState, unknown, UnknownAction>;

/** A site of a category, with its votes. */
export interface VotedSite extends CategorySite {
  count: number;
  /** Whether this wallet has voted for the site. */
  userVote: boolean;
}

/**
 * Adds the votes to the sites of a category. The sites with the most votes come first. A list that is already shown
 * keeps its order, so that no row moves under the user's finger after a vote. The list is sorted again only while the
 * community's or the user's votes are missing.
 */
export function arrangeSites(
  shown: readonly CategorySite[],
  websites: readonly CategorySite[],
  { allVotes, userVotes }: Pick<VotesState, 'allVotes' | 'userVotes'>,
): VotedSite[] {
  const counts = new Map(allVotes.map(({ id, count }) => [id, Number(count) || 0]));
  const sites = (shown.length > 0 ? shown : websites).map((site) => ({
    ...site,
    count: counts.get(site.websiteId) ?? 0,
    userVote: userVotes.includes(site.websiteId),
  }));
  const keepsOrder = shown.length > 0 && allVotes.length > 0 && userVotes.length > 0;
  return keepsOrder ? sites : sites.sort((one, other) => other.count - one.count);
}

export const loadVotes =
  (mainAddress: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      const all = await walletSdk.loadAllVotes({ type });
      const own = await walletSdk.loadUserVotes({ type, mainAddress });
      dispatch(fetchedAllVotes(all.votes ?? []));
      dispatch(setUserVotes(own.votes ?? []));
    } catch {
      dispatch(setVotesLoading(false));
    }
  };

const withVote = (votes: readonly string[], id: string, isVoted: boolean) =>
  isVoted ? [...votes.filter((other) => other !== id), id] : votes.filter((other) => other !== id);

/** Shows a vote, or its removal, on the screen without sending it to the vote service. */
const show =
  (id: string, isVoted: boolean): Thunk =>
  (dispatch, getState) => {
    const { userVotes, allVotes } = getState();
    dispatch(setUserVotes(withVote(userVotes, id, isVoted)));
    const recount = (count: SiteVote['count'] = null) =>
      count === null ? 1 : String(Number(count) + (isVoted ? 1 : -1));
    dispatch(setAllVotes(allVotes.map((vote) => (vote.id === id ? { id, count: recount(vote.count) } : vote))));
  };

let sending: Promise<unknown> = Promise.resolve();
let waiting = 0;

/**
 * Votes for a site, or takes the vote back. The service stores the complete list of the user's votes, and each new list
 * replaces it. So this function fetches the current list, changes it and sends it back, one vote after the other. If
 * that fails, the vote on the screen is undone.
 */
export const toggleVote =
  (id: string, mainAddress: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const isVoted = !getState().userVotes.includes(id);
    dispatch(show(id, isVoted));
    waiting++;
    const send = async () => {
      const { votes } = await walletSdk.loadUserVotes({ type, mainAddress });
      const merged = withVote(votes ?? [], id, isVoted);
      await walletSdk.saveUserVote({ type, mainAddress, votes: merged });
      return merged;
    };
    const sent = sending.then(send);
    sending = sent.catch(() => {});
    try {
      const merged = await sent;
      waiting--;
      if (waiting === 0) dispatch(setUserVotes(merged));
    } catch {
      waiting--;
      if (getState().userVotes.includes(id) === isVoted) dispatch(show(id, !isVoted));
    }
  };
