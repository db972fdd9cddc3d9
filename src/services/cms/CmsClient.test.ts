/*
 * Runs the CMS client against a sandbox that stands in for the back end, and checks what callers
 * get for normal, missing and failing content. The sandbox has to start before the client is
 * loaded, because the client reads its endpoint setting while its module is evaluated. That is why
 * the client comes from a dynamic import, as a static one would run first. Tests replace the
 * answers of the search path where they need special documents, and read the recorded requests to
 * see what was asked.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { expect, onTestFinished, test } from 'vitest';

const SEARCH = '/cms/api/v2/documents/search';
const sandbox = await startWalletSandbox({ now: Date.UTC(2026, 11, 1) });
const { CmsClient } = await import('./CmsClient');

/** Makes the CMS return these documents for every search. */
const answerWith = (...documents: { type: string; data: object }[]) =>
  sandbox.steer(SEARCH, new Reply(200, { results: documents, next_page: null }));

const searches = () => sandbox.requests(SEARCH).map(({ query }) => `${query.get('lang')} ${query.getAll('q').join()}`);

test('a missing privacy policy is fetched in English, and an empty one is marked as an error', async () => {
  // The search in German finds nothing, so `fetchEnglishAsDefault` sends the same filter again
  // with `en-us`. The last two recorded searches show this order.
  expect(await CmsClient.fetchPrivacyPolicy('de-de')).toMatchObject({ error: false, updatedAt: '' });
  expect(searches().slice(-2)).toEqual([
    expect.stringMatching(/^de-de .*privacy_policy/),
    expect.stringMatching(/^en-us .*privacy_policy/),
  ]);
  answerWith();
  expect(await CmsClient.fetchPrivacyPolicy()).toEqual({ description: '', updatedAt: '', error: true });
});

test('the translations of a language are returned as one catalogue, or null for English, which is built in', async () => {
  expect(await CmsClient.fetchAllTranslations('pt-br')).toMatchObject({ send: { title: 'Enviar', amount: 'Valor' } });
  expect(await CmsClient.fetchAllTranslations('en-us')).toBeNull();
  expect((await CmsClient.fetchActiveLanguages())?.map(({ key }) => key)).toEqual(['en-us', 'pt-br', 'es-es']);
});

test('the feed is sorted by date, divided into pages and filtered by token', async () => {
  const first = await CmsClient.fetchFeedNews(12);
  const second = await CmsClient.fetchFeedNews(12, 2);
  expect(first).toMatchObject({ news: { length: 12 }, hasNextPage: true });
  expect(second).toMatchObject({ news: { length: 10 }, hasNextPage: false });
  const dates = [...first.news, ...second.news].map(({ publicationDate }) => Date.parse(publicationDate));
  // A comparison with NaN counts as equal when sorting, so unreadable dates could slip through the
  // order check below.
  expect(dates).not.toContain(Number.NaN);
  // `sort` works in place, so it gets a copy. Otherwise the list would be compared with itself.
  expect(dates).toEqual([...dates].sort((a, b) => b - a));
  const { news: ofZel } = await CmsClient.fetchFeedNews(20, 1, 'ZEL');
  // Comparing sets also fails for an empty list, which a check of each article would let through.
  expect(new Set(ofZel.map(({ tokenName }) => tokenName))).toEqual(new Set(['ZEL']));
  expect((await CmsClient.fetchFeedFeatured('BTC')).map(({ tokenName }) => tokenName)).toEqual(['BTC']);
  expect(await CmsClient.fetchNewsTokenList()).toContainEqual({ id: '1', abbr: 'TRX' });
});

test('lists of sites are fetched from all pages, without empty entries', async () => {
  const pages = [
    [
      { type: 'blocked_urls', data: {} },
      { type: 'blocked_urls', data: { url: [{ text: 'a' }] } },
    ],
    [{ type: 'blocked_urls', data: { url: [{ text: 'b' }] } }],
  ];
  const { get } = CmsClient.prismicClient;
  // `prismicClient` is one object shared by all tests, so the replaced `get` must be put back even
  // if an expectation fails.
  onTestFinished(() => {
    CmsClient.prismicClient.get = get;
  });
  // Page 1 of 2 answers with a `next_page`, so the client asks for page 2, where null ends its
  // loop. The entry without a URL is dropped, which leaves "a" and "b".
  CmsClient.prismicClient.get = (async ({ page = 1 } = {}) => ({
    results: pages[page - 1],
    next_page: page < pages.length ? 'more' : null,
  })) as typeof get;
  expect(await CmsClient.fetchBlockedUrls()).toEqual(['a', 'b']);
});

test('missing fields get default values', async () => {
  answerWith({ type: 'staking_tokens', data: { name: [{ text: 'ZEL' }] } });
  expect(await CmsClient.fetchStakingTokens()).toMatchObject([{ id: '', name: 'ZEL', apr: 0 }]);
  answerWith();
  expect(await CmsClient.fetchRemoteConfig()).toMatchObject({ reviewVersion: '0.0.0', enableSimplex: false });
  expect(await CmsClient.fetchTokenInfo('ZEL')).toBeNull();
});

test('if the CMS fails, lists are undefined or empty, and the feed throws', async () => {
  sandbox.steer('/cms', new Reply(500, 'down'));
  expect(await CmsClient.fetchHighRiskUrls()).toBeUndefined();
  // `fetchBanners` turns the undefined of a failed request into an empty list.
  expect(await CmsClient.fetchBanners('en-us', 'portfolio_banners')).toEqual([]);
  expect(await CmsClient.loadReviewVersion()).toBe('0.0.0');
  await expect(CmsClient.fetchFeedNews()).rejects.toThrow();
});

test('the assets that can be bought depend on the currency, and an unreadable entry makes the list undefined', async () => {
  const buyable = await CmsClient.fetchSimplexCryptoCurrencies('USD');
  expect(buyable?.map(({ id }) => id)).toContain('2');
  // The code selects the field `fiat_xyz`. A missing field counts as an empty list, not as a
  // failure.
  expect(await CmsClient.fetchSimplexCryptoCurrencies('xyz')).toEqual([]);
  answerWith({ type: 'simplex_cryptos', data: { fiat_usd: [{ text: 'Bitcoin' }] } });
  expect(await CmsClient.fetchSimplexCryptoCurrencies()).toBeUndefined();
});
