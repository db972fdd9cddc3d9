/** TRON's representatives: the user spreads the account's votes over them, and withdraws what they pay. */
import { GradientButton } from '@ui/buttons';
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, Divisory, Empty, Gradient } from '@ui/kit';
import { LoadMoreButton } from '@ui/lists';
import { RetryErrorBox } from '@ui/sendSummary';
import { type LiteralColor, useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { COIN, OPERATION } from '@wallet-sdk/coins';
import { useLayoutEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { setSelectedAsset } from '@/store/slices/assetControl';
import {
  addVote,
  cleanVoteStates,
  loadMoreSr,
  onSearch,
  onSearching,
  type RepresentativeRow,
  sumOfVotes,
  syncVote,
  totalFrozen,
} from '@/store/slices/vote';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { shortenString } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { timeOfNow, type VotesPayload, type WithdrawPayload } from '../shared/tronOperation';
import { VoteItem } from './VoteItem';
import { VoteModal } from './VoteModal';
import { VotesHeader } from './VotesHeader';

const family = COIN.TRX;

export default function VotesScreen({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { background } = useTheme().common;
  const selected = useAppSelector((state) => state.assetControl);
  // The account of this moment votes, whatever is selected later. A notification may lead here from another chain.
  const [address] = useState(
    () => (selected.family === family ? selected.currentAddress : openAccountsStore().mainAddress()) ?? '',
  );
  const vote = useAppSelector((state) => state.vote);
  const frozen = useAppSelector(totalFrozen);
  const [startedVoting, setStartedVoting] = useState(false);
  const [currentVoteItem, setCurrentVoteItem] = useState<RepresentativeRow | null>(null);

  useLayoutEffect(() => {
    if (selected.family !== family) dispatch(setSelectedAsset(String(family), address)).catch(() => {});
    dispatch(cleanVoteStates());
    dispatch(syncVote(address, family, true));
  }, []);

  const { voteList, currentVotes, firstLoading, refreshing, isSearching, withdrawDisabled, isLoadingMore } = vote;
  const isBusy = firstLoading || refreshing;
  const hasFailed = withdrawDisabled && !isBusy && !isLoadingMore;

  function refresh() {
    setStartedVoting(false);
    dispatch(syncVote(address, family));
  }

  function accept({ address: representative }: RepresentativeRow, count: number) {
    dispatch(addVote(representative, count));
    setStartedVoting(true);
    setCurrentVoteItem(null);
  }

  const showConfirmation = (payload: VotesPayload | WithdrawPayload) => push(componentId, 'submitVotes', { payload });

  function confirm() {
    // All of them: a vote takes the place of the one before, so whoever is missing would lose what it has.
    const votesToSubmit = currentVotes.map((entry) => {
      const row = vote.completeVoteList.find((one) => one.address === entry.voteAddress);
      return { ...entry, name: row?.name ?? shortenString(entry.voteAddress) };
    });
    const totalVotes = sumOfVotes(votesToSubmit);
    const payload: VotesPayload = {
      ...{ type: OPERATION.VOTES, family, address, votesToSubmit, totalVotes },
      time: timeOfNow(),
    };
    showConfirmation(payload);
  }

  function withdraw() {
    const payload: WithdrawPayload = {
      ...{ type: OPERATION.WITHDRAW, family, address, withdrawAmount: vote.allowance },
      time: timeOfNow(),
    };
    showConfirmation(payload);
  }

  const canConfirm = startedVoting && sumOfVotes(currentVotes) > 0 && !refreshing && !isSearching;
  const hasMore = vote.totalPages > vote.currentPage && voteList.length > 0 && !isSearching;

  return (
    <Container>
      <NavigationHeader
        title={t('votes.title')}
        onBack={goBack}
        isSearching={isSearching}
        searchPreview={vote.searchPreview}
        onSearchPressed={() => dispatch(onSearch())}
        onSearch={(text) => dispatch(onSearching(text))}
      />
      {firstLoading && <ActivityIndicatorStyled style={styles.spinner} />}
      <FlatList
        testID="vote-list"
        data={voteList}
        keyExtractor={(item) => item.address}
        initialNumToRender={40}
        removeClippedSubviews={deviceOS === 'android'}
        keyboardShouldPersistTaps="handled"
        refreshControl={<ThemedRefreshControl refreshing={refreshing} onRefresh={refresh} />}
        contentContainerStyle={styles.list}
        ItemSeparatorComponent={Divisory}
        renderItem={({ item }) => <VoteItem item={item} disabled={isBusy} onPress={setCurrentVoteItem} />}
        ListHeaderComponent={
          <>
            {hasFailed && <RetryErrorBox message={t('error.notUpdated')} onPress={refresh} />}
            {/* Figures that nobody has read yet would be taken for true. */}
            {!isSearching && vote.totalVotes > 0 && (
              <VotesHeader
                {...vote}
                canVote={!isBusy}
                canWithdraw={vote.allowance > 0 && !refreshing && !withdrawDisabled && !vote.lessThan24Hours}
                onVote={setCurrentVoteItem}
                onWithdraw={withdraw}
              />
            )}
          </>
        }
        ListEmptyComponent={isBusy || hasFailed ? null : <Empty text={t('votes.search.notFound')} />}
        ListFooterComponent={
          hasMore ? (
            <LoadMoreButton isLoading={isLoadingMore} onPress={() => dispatch(loadMoreSr(family, address))} />
          ) : null
        }
      />
      {canConfirm && (
        <>
          <Gradient colors={[`${background}00` as LiteralColor, background]} style={styles.fade} />
          <View style={styles.confirm}>
            <GradientButton
              text={t('votes.confirmVotes')}
              badgeValue={currentVotes.length}
              onPress={confirm}
              testID="confirm-vote-button"
            />
          </View>
        </>
      )}
      {currentVoteItem && (
        <VoteModal
          candidateUrl={currentVoteItem.url}
          currentVoteCount={currentVoteItem.votesCount}
          available={Math.floor(frozen) - sumOfVotes(currentVotes) + currentVoteItem.votesCount}
          totalFrozen={frozen}
          acceptCurrentVote={(count) => accept(currentVoteItem, count)}
          closeModal={() => setCurrentVoteItem(null)}
        />
      )}
    </Container>
  );
}

const styles = StyleSheet.create({
  spinner: { marginBottom: Spacing.medium },
  // The last rows can be scrolled above the button.
  list: { flexGrow: 1, paddingHorizontal: Spacing.medium, paddingTop: Spacing.small, paddingBottom: 80 },
  /** The button stands out from the rows below it. */
  fade: { position: 'absolute', bottom: 0, left: 0, right: 0, height: 96, pointerEvents: 'none' },
  confirm: { position: 'absolute', bottom: 10, left: '12%', right: '12%' },
});
