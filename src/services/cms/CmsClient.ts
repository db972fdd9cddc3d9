/**
 * The client for the CMS. It provides all content that can change without a new release of the app: texts, feature
 * switches, banners, news and lists of sites.
 */
import type { Client, Ordering } from '@prismicio/client';
import { requestText } from '@wallet-sdk/http';
import { PAGINATION_LIST_SIZE } from '@/config/constants';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { once } from '@/platform/once';
import { shareRequests } from '@/utils/shareRequests';
import { START_TIME_LIMIT } from '@/utils/time';
import type { CmsAnswer, CmsDocument, TextBlock } from './documents';
import { parseLanguageList, parseTranslations } from './parseTranslations';
import * as read from './records';

const ENGLISH = 'en-us';
const NEWEST_FIRST = (type: string): Ordering[] => [{ field: `my.${type}.publication_date`, direction: 'desc' }];

interface QueryOptions {
  lang?: string;
  orderings?: Ordering[];
  pageSize?: number;
  page?: number;
}

/** Filters by field path. A list of tags matches only documents that have all of them. */
type Fields = Readonly<Record<string, string | string[]>>;

const endpoint = setting('PELORA_PRISMIC_API');
const openClient = once(async () => {
  const { createClient } = await import('@prismicio/client');
  return createClient('pelora', {
    documentAPIEndpoint: endpoint,
    // Requests have a short timeout. The CMS client lets a retry share an identical request that is still running, so a
    // request that hangs would delay its own retries.
    fetch: async (address, init) => {
      const { response, text } = await requestText(address, init, START_TIME_LIMIT);
      return new Response(text || null, response);
    },
  });
});
const prismicClient = {
  get: async (request: Parameters<Client['get']>[0]): Promise<CmsAnswer> => (await openClient()).get(request),
};

async function query(fields: Fields, options: QueryOptions = {}) {
  const { filter } = await import('@prismicio/client');
  const filters = Object.entries(fields).map(([path, value]) => filter.at(path, value));
  return prismicClient.get({ ...options, filters });
}

const ofType = (type: string, options?: QueryOptions) => query({ 'document.type': type }, options);

const blocksOf = ({ results }: CmsAnswer, field: string) => (results[0]?.data?.[field] ?? []) as TextBlock[];

/** Logs an error and resolves with undefined, so that the caller keeps using the content that it already has. */
async function orNothing<Answer>(event: string, ask: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await ask();
  } catch (error) {
    logError(event, error);
    return undefined;
  }
}

/** Logs an error and throws it again, so that the caller can show it to the user. */
async function orThrow<Answer>(event: string, ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    logError(event, error);
    throw error;
  }
}

/**
 * Fetches the URLs from all pages of a list. Leaves out empty entries, because an empty text would match every site.
 */
async function allUrls(type: string): Promise<string[]> {
  const urls: string[] = [];
  for (let page = 1, more = true; more; page++) {
    const answer = await ofType(type, { pageSize: 100, page });
    urls.push(...answer.results.map(read.readUrl).filter(Boolean));
    more = Boolean(answer.next_page) && answer.results.length > 0;
  }
  return urls;
}

const askForConfig = shareRequests(() => ofType('remote_config'));

/** Reads a page of the feed. `hasNextPage` is false on the last page. */
const feedPage = <Entry>(answer: CmsAnswer, readEntry: (document: CmsDocument) => Entry) =>
  Array.isArray(answer.results)
    ? { entries: answer.results.map(readEntry), hasNextPage: Boolean(answer.next_page) }
    : { entries: [], hasNextPage: false };

const newsTags = (abbr?: string) => (abbr ? [`news_${abbr.toLowerCase()}`] : []);

export const CmsClient = {
  endpoint,
  prismicClient,

  /** Runs a query, and repeats it in English if there is no document in the requested language. */
  fetchEnglishAsDefault: (path: string, value: string, options: QueryOptions = {}) =>
    orThrow('pe_fetch_default_language_error', async () => {
      const answer = await query({ [path]: value }, options);
      return answer.results.length > 0 ? answer : query({ [path]: value }, { ...options, lang: ENGLISH });
    }),

  fetchAllTranslations: (lang: string) =>
    orNothing('pe_fetch_all_translations', async () => {
      const orderings = [{ field: 'document.type' }];
      return parseTranslations((await query({ 'document.tags': ['Language'] }, { lang, orderings })).results);
    }),

  fetchActiveLanguages: () =>
    orNothing('pe_sync_languages', async () =>
      parseLanguageList(
        blocksOf(await query({ 'document.tags': ['Language-List'] }, { lang: ENGLISH }), 'language_list'),
      ),
    ),

  fetchHighRiskUrls: () => orNothing('pe_fetch_high_risk_urls', () => allUrls('high_risk_url')),
  fetchBlockedUrls: () => orNothing('pe_fetch_blocked_urls', () => allUrls('blocked_urls')),

  fetchRemoteConfig: () =>
    orNothing('pe_fetch_remote_config', async () => read.readRemoteConfig((await askForConfig()).results[0])),

  fetchStakingTokens: () =>
    orNothing('zel_fetch_staking_tokens_error', async () =>
      (await ofType('staking_tokens', { lang: ENGLISH })).results.map(read.readStakingToken),
    ),

  async fetchBanners(lang = ENGLISH, documentType: string): Promise<read.Banner[]> {
    const banners = await orNothing('pe_fetch_banners', async () => {
      const { results } = await ofType(documentType, { lang });
      if (results.length > 0 || lang === ENGLISH) return results.map(read.readBanner);
      return (await ofType(documentType, { lang: ENGLISH })).results.map(read.readBanner);
    });
    return banners ?? [];
  },

  fetchPrivacyPolicy: (lang = ENGLISH) =>
    orNothing('pe_fetch_privacy_policy', async () => {
      const answer = await CmsClient.fetchEnglishAsDefault('document.type', 'privacy_policy', { lang });
      return read.readPrivacyPolicy(answer.results[0]);
    }),

  fetchFeedNotifications: (pageSize = PAGINATION_LIST_SIZE, page = 1, lang = ENGLISH) =>
    orThrow('pe_fetch_feed_notifications', async () => {
      const orderings = NEWEST_FIRST('feed_notifications');
      const answer = await ofType('feed_notifications', { lang, orderings, pageSize, page });
      const { entries: notifications, hasNextPage } = feedPage(answer, read.readNotification);
      return { notifications, hasNextPage };
    }),

  fetchNewsTokenList: () =>
    orNothing('pe_fetch_news_token_list', async () =>
      read.readNewsTokens(blocksOf(await ofType('feed_news_token_list', { lang: ENGLISH }), 'feed_news_token_list')),
    ),

  fetchFeedNews: (pageSize = PAGINATION_LIST_SIZE, page = 1, abbr?: string, lang = ENGLISH) =>
    orThrow('pe_fetch_feed_news', async () => {
      const tags = newsTags(abbr);
      const answer = await query(
        { 'document.type': 'feed_news', ...(tags.length > 0 && { 'document.tags': tags }) },
        { lang, orderings: NEWEST_FIRST('feed_news'), pageSize, page },
      );
      const { entries: news, hasNextPage } = feedPage(answer, read.readNewsArticle);
      return { news, hasNextPage };
    }),

  fetchFeedFeatured: (abbr?: string, lang = ENGLISH) =>
    orThrow('pe_fetch_feed_featured', async () => {
      const answer = await query(
        { 'document.type': 'feed_news', 'document.tags': ['news_featured', ...newsTags(abbr)] },
        { lang, orderings: NEWEST_FIRST('feed_news') },
      );
      return feedPage(answer, read.readFeaturedArticle).entries;
    }),

  /** Fetches the assets that can be bought by card with a currency. */
  fetchSimplexCryptoCurrencies: (fiatCode = 'usd') =>
    orNothing('pe_fetch_simplex_crypto_currencies', async () => {
      const answer = await query({ 'document.tags': ['simplex-cryptos'] }, { lang: ENGLISH });
      const { parseSimplexCryptoList } = await import('@/services/simplex/cryptos');
      return parseSimplexCryptoList(blocksOf(answer, `fiat_${fiatCode.toLowerCase()}`));
    }),

  fetchTokenInfo: (uid: string, lang = ENGLISH) =>
    orThrow('pe_fetch_token_info', async () => {
      const [document] = (await query({ 'my.token_info.uid': uid.toLowerCase() }, { lang })).results;
      return document ? read.readTokenInfo(document) : null;
    }),

  async loadReviewVersion(): Promise<string> {
    return (await CmsClient.fetchRemoteConfig())?.reviewVersion ?? '0.0.0';
  },
};
