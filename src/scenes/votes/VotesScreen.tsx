/**
 * Lists TRON's representatives. The user distributes the account's votes among them, and withdraws the rewards that
 * voters earn.
 */
import { GradientButton } from '@ui/buttons';
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Container, Divisory, Empty, Gradient } from '@ui/kit';
import { LoadMoreButton } from '@ui/lists';
import { RetryErrorBox } from '@ui/sendSummary';
import { type LiteralColor, useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { useConstant } from '@/platform/useConstant';
import { onSearch, onSearching, sumOfVotes, totalFrozen } from '@/store/slices/vote';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { useClock } from '../shared/useClock';
import { VoteItem } from './VoteItem';
import { VoteModal } from './VoteModal';
import { VotesHeader } from './VotesHeader';
import { canConfirm, canWithdraw, createVoting, isOutdated } from './votesFlow';

/**
 * Combines two sources of state: the store's vote slice has the lists, figures and loading flags,
 * and `voting` has the chosen representative and whether anything was changed. Taps go to
 * `voting`, which dispatches to the slice or opens the confirmation; the screen then renders again
 * from both.
 */
export default function VotesScreen({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { background } = useTheme().common;
  const vote = useAppSelector((state) => state.vote);
  const frozen = useAppSelector(totalFrozen);
  // Must be created once per screen. `createVoting` fixes the voting account at that moment and
  // holds the user's unsaved state, so a second object could use another account and would forget
  // the changes.
  const voting = useConstant(() => createVoting((payload) => push(componentId, 'submitVotes', { payload })));
  // `subscribe` and `get` stay the same functions because `voting` is constant, so React doesn't
  // subscribe again at each render.
  const state = useSyncExternalStore(voting.subscribe, voting.get);
  // A layout effect runs before the first paint, so the state of an earlier visit is cleared
  // before the user can see it. `open` returns nothing, so there is no cleanup.
  useLayoutEffect(() => voting.open(), []);
  // Depends on the time as well as on the store: the wait of 24 hours after a withdrawal ends
  // without any action being dispatched.
  const isWithdrawable = useClock(() => canWithdraw(vote));

  // The dialog exists only while this is set. Its limit is the unused votes plus those the chosen
  // one already has. With 100.7 TRX frozen and 50 votes given, 20 of them to the chosen one, that
  // is 100 - 50 + 20 = 70.
  const { chosen } = state;
  const { voteList, currentVotes, firstLoading, refreshing, isSearching, isLoadingMore } = vote;
  const isBusy = firstLoading || refreshing;
  // Also keeps the "not found" text away, because an empty list after a failed load doesn't mean
  // that there are no representatives.
  const hasFailed = isOutdated(vote);
  // With two pages, the button appears after page 1 and disappears after page 2. It is also hidden
  // during a search and while the list is empty.
  const hasMore = vote.totalPages > vote.currentPage && voteList.length > 0 && !isSearching;

  // The fade and the button come after the list so that they are drawn over it, and the fade
  // ignores touches so that rows below it can still be tapped. Appending `00` makes the colour
  // transparent only if the theme gives it as six hexadecimal digits. `keyboardShouldPersistTaps`
  // lets a tap reach a row while the search keyboard is open.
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
        refreshControl={<ThemedRefreshControl refreshing={refreshing} onRefresh={voting.refresh} />}
        contentContainerStyle={styles.list}
        ItemSeparatorComponent={Divisory}
        renderItem={({ item }) => <VoteItem item={item} disabled={isBusy} onPress={voting.choose} />}
        ListHeaderComponent={
          <>
            {hasFailed && <RetryErrorBox message={t('error.notUpdated')} onPress={voting.refresh} />}
            {/* Hidden until these figures are loaded, because the zeros before that would look real. */}
            {!isSearching && vote.totalVotes > 0 && (
              <VotesHeader
                {...vote}
                canVote={!isBusy}
                canWithdraw={isWithdrawable}
                onVote={voting.choose}
                onWithdraw={voting.withdraw}
              />
            )}
          </>
        }
        ListEmptyComponent={isBusy || hasFailed ? null : <Empty text={t('votes.search.notFound')} />}
        ListFooterComponent={hasMore ? <LoadMoreButton isLoading={isLoadingMore} onPress={voting.loadMore} /> : null}
      />
      {canConfirm(vote, state) && (
        <>
          <Gradient colors={[`${background}00` as LiteralColor, background]} end={DOWN} style={styles.fade} />
          <View style={styles.confirm}>
            <GradientButton
              text={t('votes.confirmVotes')}
              badgeValue={currentVotes.length}
              onPress={voting.confirm}
              testID="confirm-vote-button"
            />
          </View>
        </>
      )}
      {chosen && (
        <VoteModal
          candidateUrl={chosen.url}
          currentVoteCount={chosen.votesCount}
          available={Math.floor(frozen) - sumOfVotes(currentVotes) + chosen.votesCount}
          totalFrozen={frozen}
          acceptCurrentVote={voting.accept}
          closeModal={voting.cancel}
        />
      )}
    </Container>
  );
}

/**
 * End point of the gradient as fractions of its box, here the bottom edge. As a constant outside
 * the component, it is the same object at every render.
 */
const DOWN = { x: 0, y: 1 };

/**
 * The list's bottom padding equals the height of the fade, 96, so change both together. `flexGrow`
 * lets a short or empty list fill the screen.
 */
const styles = StyleSheet.create({
  spinner: { marginBottom: Spacing.medium },
  // Space below the last rows, so that they can be scrolled above the button.
  list: { flexGrow: 1, paddingHorizontal: Spacing.medium, paddingTop: Spacing.small, paddingBottom: 96 },
  /** Lets the rows fade out behind the button, so that the button is easy to see. */
  fade: { position: 'absolute', bottom: 0, left: 0, right: 0, height: 96, pointerEvents: 'none' },
  confirm: { position: 'absolute', bottom: Spacing.medium, left: '12%', right: '12%' },
});
