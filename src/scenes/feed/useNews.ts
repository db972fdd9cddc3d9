/** State of the news feed: the articles, the tokens to filter them by, and how both are loaded. */
import { useEffect, useRef, useState } from 'react';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { WALLET_TOKENS, type WalletToken } from '@/config/tokens';
import { useVisibility } from '@/platform/navigation/useVisibility';
import { CmsClient } from '@/services/cms/CmsClient';
import type { FeaturedArticle, NewsArticle } from '@/services/cms/records';
import { ALL_COINS, type CoinEntry } from '@/store/slices/selectAccounts';
import { validateId } from '@/utils/texts';

export type Activity = 'loading' | 'refreshing' | 'retrying' | 'loadingMore';

interface News {
  /** Tokens by which the user can filter the news. The first entry stands for all tokens. */
  assetList: readonly CoinEntry[];
  newsList: readonly NewsArticle[];
  featuredList: readonly FeaturedArticle[];
  nextPage: number;
  hasNextPage: boolean;
  fetchError: boolean;
  /**
   * Which kind of loading is in progress, or null if none is. Undefined until the tab is first opened, so that no
   * spinner runs in a hidden tab.
   */
  activity?: Activity | null;
}

const NOTHING: News = {
  assetList: [],
  newsList: [],
  featuredList: [],
  nextPage: 1,
  hasNextPage: false,
  fetchError: false,
};

/**
 * Delay in milliseconds before the news of a selected token are loaded. Quick taps through several tokens load only the
 * last one.
 */
const SELECTION_DELAY = 300;

async function fetchTokenList(): Promise<readonly CoinEntry[]> {
  const pairs = await CmsClient.fetchNewsTokenList();
  if (!pairs) throw new Error('The tokens of the feed could not be fetched');
  const tokens = pairs.flatMap(({ id }) => WALLET_TOKENS.find((token) => validateId(token.id, id)) ?? []);
  return tokens.length > 0 ? [ALL_COINS, ...tokens] : [];
}

interface Wish {
  activity: Activity;
  /** The token whose news are shown, or null for the news of all tokens. */
  token: WalletToken | null;
  isTokenListDue: boolean;
}

/** Fetches the next page if `activity` is "loadingMore", and otherwise the first one. */
async function fetchNews(shown: News, { activity, token, isTokenListDue }: Wish): Promise<News> {
  const isMore = activity === 'loadingMore';
  const page = isMore ? shown.nextPage : 1;
  const [{ news: articles, hasNextPage }, featuredList, assetList] = await Promise.all([
    CmsClient.fetchFeedNews(PAGINATION_LIST_SIZE, page, token?.abbr),
    isMore ? shown.featuredList : CmsClient.fetchFeedFeatured(token?.abbr),
    isTokenListDue || shown.assetList.length === 0 ? fetchTokenList() : shown.assetList,
  ]);
  return {
    assetList,
    newsList: isMore ? [...shown.newsList, ...articles] : articles,
    featuredList,
    hasNextPage,
    nextPage: page + 1,
    fetchError: false,
    activity: null,
  };
}

/**
 * Loads the news when the feed is first shown. Before a load that replaces the articles, calls `jumpToStart`, so that
 * the lists scroll back to their start.
 */
export function useNews(componentId: string, jumpToStart: (activity: Activity) => void) {
  const [news, setNews] = useState(NOTHING);
  const [selectedAsset, setSelectedAsset] = useState<WalletToken | null>(null);
  const choiceTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Number of the latest request. Responses may arrive in any order, and those to earlier requests are ignored.
  const lastLoad = useRef(0);

  async function load(activity: Activity, token = selectedAsset, isTokenListDue = false) {
    const id = ++lastLoad.current;
    const isMore = activity === 'loadingMore';
    const wish = { activity, token, isTokenListDue: isTokenListDue || activity === 'retrying' };
    setNews((current) => ({ ...current, activity }));
    if (!isMore) jumpToStart(activity);
    try {
      const loaded = await fetchNews(news, wish);
      if (id === lastLoad.current) setNews(loaded);
    } catch {
      // Keeps the articles that are shown. The error was logged where it occurred.
      if (id !== lastLoad.current) return;
      setNews((current) => ({
        ...current,
        fetchError: true,
        activity: null,
        hasNextPage: current.hasNextPage && !isMore,
      }));
    }
  }

  // The tab is created when the wallet starts. Its news are loaded only when it is shown, because other data is more
  // urgent.
  useVisibility(componentId, (isVisible) => {
    const { fetchError, activity, newsList } = news;
    const isMissing = fetchError && activity === null && newsList.length === 0;
    if (isVisible && (lastLoad.current === 0 || isMissing)) void load('loading');
  });
  useEffect(() => () => clearTimeout(choiceTimer.current), []);

  /** Selects a token, or all tokens if the given one is already selected. */
  function selectAsset(id: string) {
    const token = (id !== selectedAsset?.id && WALLET_TOKENS.find((one) => one.id === id)) || null;
    setSelectedAsset(token);
    clearTimeout(choiceTimer.current);
    choiceTimer.current = setTimeout(() => load('loading', token, !token), SELECTION_DELAY);
  }

  return { ...news, selectedAsset, selectAsset, load };
}
