/** How an account spreads its votes, and gets its rewards. The screen draws where it stands, and passes on presses. */
import { COIN, OPERATION } from '@wallet-sdk/coins';
import { observedValue } from '@/platform/observedValue';
import { setSelectedAsset } from '@/store/slices/assetControl';
import {
  addVote,
  cleanVoteStates,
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
  /** The user has changed what was read from the chain. */
  isChanged: boolean;
  /** Whose votes are being entered. */
  chosen: RepresentativeRow | null;
}

/** Shows them for a last look. */
type OnConfirm = (payload: VotesPayload | WithdrawPayload) => void;

const family = COIN.TRX;
const { dispatch, getState } = store;

export const canConfirm = ({ currentVotes, refreshing, isSearching }: VoteState, { isChanged }: Voting) =>
  isChanged && sumOfVotes(currentVotes) > 0 && !refreshing && !isSearching;

export const canWithdraw = ({ allowance, refreshing, withdrawDisabled, lessThan24Hours }: VoteState) =>
  allowance > 0 && !refreshing && !withdrawDisabled && !lessThan24Hours;

export function createVoting(onConfirm: OnConfirm) {
  const selected = getState().assetControl;
  const isSelected = selected.family === family;
  // The account of this moment votes, whatever is selected later. A notification may lead here from another chain.
  const address = (isSelected ? selected.currentAddress : openAccountsStore().mainAddress()) ?? '';
  const voting = observedValue<Voting>({ isChanged: false, chosen: null });
  const change = (changes: Partial<Voting>) => voting.set({ ...voting.get(), ...changes });
  const common = () => ({ family, address, time: timeOfNow() });

  return {
    get: voting.get,
    subscribe: voting.subscribe,

    open() {
      if (!isSelected) dispatch(setSelectedAsset(String(family), address)).catch(() => {}); // Logged where it failed.
      dispatch(cleanVoteStates());
      dispatch(syncVote(address, family, true));
    },
    refresh() {
      change({ isChanged: false });
      dispatch(syncVote(address, family));
    },
    loadMore: () => void dispatch(loadMoreSr(family, address)),

    choose: (chosen: RepresentativeRow) => change({ chosen }),
    cancel: () => change({ chosen: null }),
    /** The chosen representative's votes, in place of what it had. */
    accept(count: number) {
      const { chosen } = voting.get();
      if (!chosen) return;
      dispatch(addVote(chosen.address, count));
      change({ isChanged: true, chosen: null });
    },

    confirm() {
      const { vote } = getState();
      if (!canConfirm(vote, voting.get())) return;
      // All of them: a vote takes the place of the one before, so whoever is missing would lose what it has.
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
