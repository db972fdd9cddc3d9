/*
 * Runs the vote thunks against a simulated vote service whose list for the user is `stored`, and
 * checks both that list and the state on the screen. Each test gets a fresh store, but the queue
 * in `votes.ts` is shared by the whole module, so the tests await their votes. The last test calls
 * `arrangeSites` directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { walletSdk } from '@/wallet/sdk';
import type { CategorySite } from './browserCms';
import { arrangeSites, loadVotes, toggleVote } from './votes';
import { createVotesStore } from './votesStore';

/** The votes that the service has stored for this wallet. */
let stored: string[] = [];
let store = createVotesStore();

beforeEach(() => {
  stored = ['early'];
  store = createVotesStore();
  // Site 'c' has no entry here, so a vote for it changes the user's list but no count.
  vi.spyOn(walletSdk, 'loadAllVotes').mockImplementation(async () => ({
    votes: [
      { id: 'a', count: '5' },
      { id: 'b', count: '9' },
    ],
  }));
  vi.spyOn(walletSdk, 'loadUserVotes').mockImplementation(async () => ({ votes: stored }));
  vi.spyOn(walletSdk, 'saveUserVote').mockImplementation(
    async ({ votes } = { type: 1, mainAddress: '', votes: [] }) => {
      stored = votes;
    },
  );
});
afterEach(() => vi.restoreAllMocks());

const vote = (id: string) => store.dispatch(toggleVote(id, 'T1'));
const countOf = (id: string) => store.getState().allVotes.find((entry) => entry.id === id)?.count;

test('a vote after a failed load keeps the earlier votes', async () => {
  // Only the first load fails. The load inside `toggleVote` succeeds and brings back 'early',
  // which the screen doesn't know yet.
  vi.mocked(walletSdk.loadUserVotes).mockRejectedValueOnce(new Error('offline'));
  await store.dispatch(loadVotes('T1'));
  expect(store.getState()).toMatchObject({ votesLoading: false, userVotes: [] });
  await vote('a');
  expect(stored).toEqual(['early', 'a']);
  expect(store.getState().userVotes).toEqual(['early', 'a']);
});

test('several votes in quick succession are all saved, and a vote that fails is undone', async () => {
  await store.dispatch(loadVotes('T1'));
  // Each call changes the screen before the next one starts, so the second vote for 'a' takes the
  // first back. The saved lists are early+a, early+a+b, early+b and early+b+c, in this order.
  await Promise.all([vote('a'), vote('b'), vote('a'), vote('c')]);
  expect(stored).toEqual(['early', 'b', 'c']);
  expect(countOf('a')).toBe('5');
  expect(countOf('b')).toBe('10');

  // Saving fails after the screen has already counted the vote, so the count of 'a' goes from 5 to
  // 6 and back to 5.
  vi.mocked(walletSdk.saveUserVote).mockRejectedValueOnce(new Error('offline'));
  await vote('a');
  expect(store.getState().userVotes).toEqual(['early', 'b', 'c']);
  expect(countOf('a')).toBe('5');
});

test('sites are sorted by votes only once, so that no row moves after a vote', () => {
  const websites = ['one', 'two', 'three'].map((websiteId) => ({ websiteId }) as CategorySite);
  const names = (sites: readonly CategorySite[]) => sites.map(({ websiteId }) => websiteId);
  const counts = (one: number) => [
    { id: 'one', count: one },
    { id: 'two', count: '9' },
    { id: 'three', count: 5 },
  ];
  // Nothing is shown yet, so the sites are sorted: 9, 5, 5. The tie keeps the order of `websites`,
  // because sorting is stable.
  const shown = arrangeSites([], websites, { allVotes: counts(5), userVotes: ['two'] });
  expect(names(shown)).toEqual(['two', 'one', 'three']);
  // 'one' now has 12 votes against 9 but stays second, because a list is shown and both kinds of
  // votes are present.
  const voted = arrangeSites(shown, websites, { allVotes: counts(12), userVotes: ['two', 'one'] });
  expect(names(voted)).toEqual(['two', 'one', 'three']);
  expect(voted[1]).toMatchObject({ count: 12, userVote: true });
  // Without votes of the user, the list is sorted again: 12, 9, 5.
  expect(names(arrangeSites(voted, websites, { allVotes: counts(12), userVotes: [] }))).toEqual([
    'one',
    'two',
    'three',
  ]);
});
