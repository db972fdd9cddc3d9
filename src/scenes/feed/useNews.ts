/** What the feed shows, and how it is fetched. */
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
  /** The tokens to choose from; the first entry leads to all of them. */
  assetList: readonly CoinEntry[];
  newsList: readonly NewsArticle[];
  featuredList: readonly FeaturedArticle[];
  nextPage: number;
  hasNextPage: boolean;
  fetchError: boolean;
  /** What is being fetched. Null while nothing is; missing until the tab is seen, for whose sake nothing turns. */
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

/** Who taps through the tokens loads the last one only. */
const CHOICE_PAUSE = 300;

async function fetchTokenList(): Promise<readonly CoinEntry[]> {
  const pairs = await CmsClient.fetchNewsTokenList();
  if (!pairs) throw new Error('The tokens of the feed could not be fetched');
  const tokens = pairs.flatMap(({ id }) => WALLET_TOKENS.find((token) => validateId(token.id, id)) ?? []);
  return tokens.length > 0 ? [ALL_COINS, ...tokens] : [];
}

/** `jumpToStart` is told which activity begins: the lists then show their first entries. */
export function useNews(componentId: string, jumpToStart: (activity: Activity) => void) {
  const [news, setNews] = useState(NOTHING);
  const [selectedAsset, setSelectedAsset] = useState<WalletToken | null>(null);
  const choiceTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Answers come in any order, and only the one that was asked for last is shown.
  const lastLoad = useRef(0);

  async function load(activity: Activity, token = selectedAsset, hasNewTokens = activity === 'retrying') {
    const id = ++lastLoad.current;
    const isMore = activity === 'loadingMore';
    const page = isMore ? news.nextPage : 1;
    setNews((current) => ({ ...current, activity }));
    if (!isMore) jumpToStart(activity);
    try {
      const [{ news: articles, hasNextPage }, featuredList, assetList] = await Promise.all([
        CmsClient.fetchFeedNews(PAGINATION_LIST_SIZE, page, token?.abbr),
        isMore ? news.featuredList : CmsClient.fetchFeedFeatured(token?.abbr),
        hasNewTokens || news.assetList.length === 0 ? fetchTokenList() : news.assetList,
      ]);
      if (id !== lastLoad.current) return;
      const newsList = isMore ? [...news.newsList, ...articles] : articles;
      setNews({
        ...{ assetList, newsList, featuredList, hasNextPage },
        ...{ nextPage: page + 1, fetchError: false, activity: null },
      });
    } catch {
      // Logged where it failed. What is shown stays.
      if (id !== lastLoad.current) return;
      setNews((current) => ({
        ...current,
        ...{ fetchError: true, activity: null },
        hasNextPage: current.hasNextPage && !isMore,
      }));
    }
  }

  // The tab is made at the start of the wallet, which has more urgent things to fetch.
  useVisibility(componentId, (isVisible) => {
    const { fetchError, activity, newsList } = news;
    const isMissing = fetchError && activity === null && newsList.length === 0;
    if (isVisible && (lastLoad.current === 0 || isMissing)) load('loading');
  });
  useEffect(() => () => clearTimeout(choiceTimer.current), []);

  /** The chosen token again means all of them. */
  function selectAsset(id: string) {
    const token = (id !== selectedAsset?.id && WALLET_TOKENS.find((one) => one.id === id)) || null;
    setSelectedAsset(token);
    clearTimeout(choiceTimer.current);
    choiceTimer.current = setTimeout(() => load('loading', token, !token), CHOICE_PAUSE);
  }

  return { ...news, selectedAsset, selectAsset, load };
}
