// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { EMPTY_LAYOUT } from '@/platform/navigation/layout';
import { reportVisibility } from '@/platform/navigation/navigation';
import { CmsClient } from '@/services/cms/CmsClient';
import type { NewsArticle } from '@/services/cms/records';
import { useNews } from './useNews';

/**
 * Requests for news in the order in which the hook made them. None completes until a test calls
 * its `answer`, so a test can deliver responses in any order.
 */
const asked: { page: number; abbr?: string; answer: (title: string, hasNextPage?: boolean) => Promise<void> }[] = [];
// The id "unknown" belongs to no token of the wallet, so the hook drops it. The first test expects
// just the other two after the entry for all tokens.
vi.spyOn(CmsClient, 'fetchNewsTokenList').mockResolvedValue([{ id: '2' }, { id: '3' }, { id: 'unknown' }]);
vi.spyOn(CmsClient, 'fetchFeedFeatured').mockResolvedValue([]);
vi.spyOn(CmsClient, 'fetchFeedNews').mockImplementation(
  (_, page = 1, abbr) =>
    new Promise((resolve) => {
      // Resolves inside `act`, so the hook's state updates are applied before the test goes on.
      const answer = (title: string, hasNextPage = false) =>
        act(async () => resolve({ news: [{ title } as NewsArticle], hasNextPage }));
      asked.push({ page, abbr, answer });
    }),
);

/**
 * Replaced at each render. Tests must read it anew after an `act`, because an older object keeps
 * the state and functions of its own render.
 */
let news: ReturnType<typeof useNews>;
function Feed() {
  news = useNews('feed', () => {});
  return null;
}
const titles = () => news.newsList.map(({ title }) => title);
/**
 * The taps run in one synchronous loop, so they all see the selection from before the first tap.
 * In `choose('3', '2', '3')` the last tap therefore selects token 3 instead of clearing it.
 * Advancing by 300 ms then fires the one timer that is left.
 */
const choose = (...ids: string[]) =>
  act(async () => {
    for (const id of ids) news.selectAsset(id);
    await vi.advanceTimersByTimeAsync(300);
  });

const FEED = { ...EMPTY_LAYOUT, root: [{ id: 'feed', name: 'feed', props: {} }] };

// Fake timers must be in place before the hook can start one. Mounting in an empty layout proves
// that a hidden feed requests nothing. Showing it then makes the first request, so `asked[0]` is
// the initial load in each test.
beforeEach(async () => {
  vi.useFakeTimers();
  asked.length = 0;
  reportVisibility(EMPTY_LAYOUT);
  await renderer().render(<Feed />);
  expect(asked).toEqual([]);
  await act(async () => reportVisibility(FEED));
});
afterEach(() => vi.useRealTimers());

test('after quick taps on several tokens only the last one is loaded, and late responses to older requests are ignored', async () => {
  await asked[0]?.answer('first', true);
  expect(news.assetList.map(({ id }) => id)).toEqual(['0', '2', '3']);
  // Not awaited, because the load stays pending until the test answers it.
  act(() => void news.load('loadingMore'));
  await choose('3', '2', '3');
  expect(asked.slice(1)).toMatchObject([
    { page: 2, abbr: undefined },
    { page: 1, abbr: 'ETH' },
  ]);
  // The newer request is answered first. The older one then arrives with an outdated number and
  // must change neither the titles nor `nextPage`, which is 1 + 1 = 2 after the token's first
  // page.
  await asked[2]?.answer('ether');
  await asked[1]?.answer('second page of all');
  expect(titles()).toEqual(['ether']);
  expect(news).toMatchObject({ nextPage: 2, hasNextPage: false, activity: null });

  // Token 3 is already selected, so this tap clears the filter and requests the news of all
  // tokens.
  await choose('3');
  expect(asked.at(-1)).toMatchObject({ page: 1, abbr: undefined });
});

test('a failed request keeps the articles, and the error stays until the tokens are loaded, too', async () => {
  await asked[0]?.answer('first', true);
  // The rejection replaces the mock's implementation for one call, so this request adds no entry
  // to `asked`.
  vi.mocked(CmsClient.fetchFeedNews).mockRejectedValueOnce(new Error('down'));
  await act(async () => news.load('loadingMore'));
  expect(news).toMatchObject({ fetchError: true, hasNextPage: false, activity: null });
  expect(titles()).toEqual(['first']);
  // A missing token list makes the whole load fail, even though its articles arrive. Retrying asks
  // for the list although tokens are already shown.
  vi.mocked(CmsClient.fetchNewsTokenList).mockResolvedValueOnce(undefined);
  act(() => void news.load('retrying'));
  await asked.at(-1)?.answer('again');
  expect(news.fetchError).toBe(true);
  act(() => void news.load('retrying'));
  await asked.at(-1)?.answer('again', true);
  expect(news).toMatchObject({ fetchError: false, hasNextPage: true, nextPage: 2 });
});

test('news that failed to load are loaded again when the user returns to the tab', async () => {
  vi.mocked(CmsClient.fetchFeedNews).mockRejectedValueOnce(new Error('down'));
  // Supersedes the initial request, which is never answered here. The list therefore stays empty,
  // which is one of the conditions for loading again on return.
  await act(async () => news.load('loading'));
  expect(news.fetchError).toBe(true);
  act(() => reportVisibility(EMPTY_LAYOUT));
  act(() => reportVisibility(FEED));
  await asked.at(-1)?.answer('again');
  expect(titles()).toEqual(['again']);
  // Articles are present now, so returning once more must not start a load, and `activity` stays
  // null.
  act(() => reportVisibility(EMPTY_LAYOUT));
  act(() => reportVisibility(FEED));
  expect(news.activity).toBeNull();
});
