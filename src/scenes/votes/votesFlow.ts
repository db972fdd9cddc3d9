/** State of the votes screen: lets the user change and submit the account's votes, and withdraw its rewards. */
import { COIN, OPERATION } from '@wallet-sdk/coins';
import { observedValue } from '@/platform/observedValue';
import { setSelectedAsset } from '@/store/slices/assetControl';
import {
  addVote,
  cleanVoteStates,
  lessThan24Hours,
  loadMoreSr,
  type RepresentativeRow,
  sumOfVotes,
  syncVote,
  type VoteState,
} from '@/store/slices/vote';
import { store } from '@/store/store';
import { shortenString } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { timeOfNow, type VotesPayload, type WithdrawPayload } from '../shared/tronOperation';

export interface Voting {
  /** True if the user has changed the votes since they were loaded from the chain. */
  isChanged: boolean;
  /** Representative whose votes are being entered, or null. */
  chosen: RepresentativeRow | null;
}

/** Opens the screen on which the user confirms the votes or the withdrawal. */
type OnConfirm = (payload: VotesPayload | WithdrawPayload) => void;

const family = COIN.TRX;
const { dispatch, getState } = store;

/** Returns whether the last load failed. */
export const isOutdated = ({ withdrawDisabled, firstLoading, refreshing, isLoadingMore }: VoteState) =>
  withdrawDisabled && !firstLoading && !refreshing && !isLoadingMore;

/** After a failed load, the votes can't be sent: they would replace all earlier ones, and those are unknown. */
export const canConfirm = (vote: VoteState, { isChanged }: Voting) =>
  isChanged && sumOfVotes(vote.currentVotes) > 0 && !vote.refreshing && !vote.isSearching && !isOutdated(vote);

/** Returns whether the rewards can be withdrawn now. */
export const canWithdraw = (vote: VoteState) =>
  vote.allowance > 0 && !vote.refreshing && !vote.withdrawDisabled && !lessThan24Hours(vote);

export function createVoting(onConfirm: OnConfirm) {
  const selected = getState().assetControl;
  const isSelected = selected.family === family;
  // The votes always come from the account that was selected when the screen opened. If another chain is selected, for
  // example after a tap on a notification, the main TRON account votes.
  const address = (isSelected ? selected.currentAddress : openAccountsStore().mainAddress()) ?? '';
  const voting = observedValue<Voting>({ isChanged: false, chosen: null });
  const change = (changes: Partial<Voting>) => voting.set({ ...voting.get(), ...changes });
  const common = () => ({ family, address, time: timeOfNow() });

  return {
    get: voting.get,
    subscribe: voting.subscribe,

    open() {
      if (!isSelected) dispatch(setSelectedAsset(String(family), address)).catch(() => {}); // Errors are logged where they occur.
      dispatch(cleanVoteStates());
      void dispatch(syncVote(address, family, true));
    },
    refresh() {
      change({ isChanged: false });
      void dispatch(syncVote(address, family));
    },
    loadMore: () => void dispatch(loadMoreSr(family, address)),

    choose: (chosen: RepresentativeRow) => change({ chosen }),
    cancel: () => change({ chosen: null }),
    /** Replaces the chosen representative's number of votes. */
    accept(count: number) {
      const { chosen } = voting.get();
      if (!chosen) return;
      dispatch(addVote(chosen.address, count));
      change({ isChanged: true, chosen: null });
    },

    confirm() {
      const { vote } = getState();
      if (!canConfirm(vote, voting.get())) return;
      // Includes the votes that didn't change. A new vote on TRON replaces all earlier ones, so a representative that
      // is missing here would lose its votes.
      const votesToSubmit = vote.currentVotes.map((entry) => {
        const row = vote.completeVoteList.find((one) => one.address === entry.voteAddress);
        return { ...entry, name: row?.name ?? shortenString(entry.voteAddress) };
      });
      onConfirm({ ...common(), type: OPERATION.VOTES, votesToSubmit, totalVotes: sumOfVotes(votesToSubmit) });
    },
    withdraw() {
      const { vote } = getState();
      if (canWithdraw(vote)) onConfirm({ ...common(), type: OPERATION.WITHDRAW, withdrawAmount: vote.allowance });
    },
  };
}
