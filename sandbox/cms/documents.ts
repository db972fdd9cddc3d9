/** The documents in the CMS: translations, news, banners, web sites and other content that the wallet loads. */
import { WALLET_TOKENS, ZEL_TOKEN_ADDRESS } from '../../src/config/tokens.ts';
import { EnglishTranslations } from '../../src/i18n/english.ts';
import { fieldName } from '../../src/services/cms/parseTranslations.ts';
import { DOCUMENT_SECTIONS } from '../../src/services/cms/translationFields.ts';
import { COIN } from '../../wallet-sdk/coins.ts';
import { siteUrl } from '../sites/names.ts';
import { NEWS } from './news.ts';
import { PHRASES } from './phrases.ts';
import { PRIVACY } from './privacy.ts';
import { LANGUAGES, TRANSLATIONS } from './translations.ts';

/**
 * Builds the content as short entries, which `createDocuments` completes into documents. Small
 * helpers wrap raw values in the shapes of CMS fields, and the builders for news, banners, tokens
 * and categories combine them into entries that omit whatever has a default. The translation
 * entries are cached in the module, since they depend on neither origin nor time. The other
 * entries are rebuilt at each call, because picture and site URLs contain the caller's origin and
 * news dates count back from `now`.
 */
export interface Document {
  id: string;
  uid: string | null;
  type: string;
  lang: string;
  tags: string[];
  data: Record<string, unknown>;
}

/**
 * Only `type` and `data` are required. The end of `createDocuments` fills in the rest, and
 * whatever an entry sets itself wins over the default there.
 */
type Entry = Pick<Document, 'type' | 'data'> & Partial<Document>;

const ENGLISH = 'en-us';
const DAY = 86_400_000;

/**
 * Each argument becomes one paragraph, so lists such as the languages or the coins for a currency
 * travel as several paragraphs of a single field. An empty string still gives one paragraph, with
 * empty text.
 */
const text = (...paragraphs: string[]) => paragraphs.map((words) => ({ type: 'paragraph', text: words, spans: [] }));
/**
 * The URL leads to the picture route of the CMS back end, which strips `.svg` and draws from the
 * rest. The name alone therefore decides what is shown.
 */
const picture = (origin: string, name: string) => ({ url: `${origin}/cms/pictures/${name}.svg`, alt: null });
const link = (url: string) => ({ link_type: 'Web', url });

/** Returns all texts of the English catalogue with their keys, such as "settings.title". */
const englishTexts = (tree: object, path = ''): [key: string, english: string][] =>
  Object.entries(tree).flatMap(([name, value]): [string, string][] =>
    typeof value === 'string' ? [[path + name, value]] : value ? englishTexts(value, `${path}${name}.`) : [],
  );

/** CMS field names that can't be derived from the text's key with `fieldName`. */
const ODD_FIELDS: Readonly<Record<string, string>> = {
  'browser.header.menu.debugMode.0': 'enable_debug_mode',
  'browser.header.menu.debugMode.1': 'disable_debug_mode',
  'staking.unstakeExplanation.1': 'unstake_explanation_trx',
  [`staking.unstakeExplanation.${ZEL_TOKEN_ADDRESS}`]: 'unstake_explanation_zel',
};
/**
 * Ends with a dot, so that cutting off its length leaves the bare category name.
 */
const CATEGORY = 'browser.categoriesTranslate.';

/**
 * Collects the fields of one translation document, for the language at index `language`. A text is
 * looked up by its key first and by its English wording second. An entry under the key hides the
 * shared phrase even if it has no words for this language; the text is then left out.
 */
function fieldsOf(sections: readonly string[], language: number) {
  const translated = englishTexts(EnglishTranslations).flatMap(([key, english]) => {
    const words = (TRANSLATIONS[key] ?? PHRASES[english])?.[language];
    // Comparing with `undefined` keeps a translation that is an empty string. The section is what
    // precedes the first dot, such as "settings" in "settings.title".
    return words !== undefined && sections.includes(key.slice(0, key.indexOf('.'))) ? [[key, words] as const] : [];
  });
  const categories = translated.filter(([key]) => key.startsWith(CATEGORY));
  const fields = translated
    .filter(([key]) => !key.startsWith(CATEGORY))
    .map(([key, words]) => {
      // Only the last dot separates the field's own name from its path: a key "a.b.c" passes "a.b"
      // and "c" to `fieldName`.
      const dot = key.lastIndexOf('.');
      return [ODD_FIELDS[key] ?? fieldName(key.slice(0, dot), key.slice(dot + 1)), text(words)];
    });
  // Category names share one field, a list with a single object: a key that ends in ".defi"
  // becomes the property "defi". The field is added only when there are names, because an empty
  // list would make `translations` take the document for a filled one.
  if (categories.length > 0) {
    const names = categories.map(([key, words]) => [key.slice(CATEGORY.length), words]);
    fields.push(['categories_translate', [Object.fromEntries(names)]]);
  }
  return Object.fromEntries(fields);
}

/**
 * Filled by the first call of `translations` and then kept as long as the process runs. Later
 * document sets share these `data` objects, so nobody may change them.
 */
let translated: Entry[] | undefined;

/** The translations as CMS documents. Created only once, because the wallet loads them at every start. */
function translations() {
  // `language` is the position in `LANGUAGES` and also the index into each list of translated
  // words, so both must keep the same order.
  translated ??= LANGUAGES.flatMap((lang, language) =>
    Object.entries(DOCUMENT_SECTIONS).flatMap(([type, sections]) => {
      const data = fieldsOf(sections, language);
      // A type without any translated field in this language gets no document at all.
      return Object.keys(data).length > 0 ? [{ type, lang, tags: ['Language'], data }] : [];
    }),
  );
  return translated;
}

/**
 * Dates articles by their position, 2.4 days apart: the first is published at `now`, the sixth 12
 * days before. `NEWS` therefore has to list the newest first. The replacement drops the
 * milliseconds and writes the zone as `+0000` instead of `Z`. An author's picture is named after
 * the first word of the name only.
 */
const news = (origin: string, now: number): Entry[] =>
  NEWS.map(([title, description, message, author, token, featured], index) => ({
    type: 'feed_news',
    tags: [...(token ? [`news_${token.toLowerCase()}`] : []), ...(featured ? ['news_featured'] : [])],
    data: {
      title: text(title),
      description: text(description),
      message: text(message),
      author: text(author),
      author_site: text(siteUrl(origin, 'news')),
      author_image: picture(origin, `author-${author.split(' ')[0]}`),
      thumbnail: picture(origin, `news-${index}`),
      thumbnail_featured: picture(origin, `news-${index}`),
      token_name: text(token),
      publication_date: new Date(now - index * 2.4 * DAY).toISOString().replace(/\.\d+Z/, '+0000'),
    },
  }));

/** Coins that can be bought by card. In the sandbox, they are the same for every currency. */
const buyable = () => {
  // Keeps ids strictly between 0 and 100. An id that isn't numeric becomes NaN, which fails both
  // comparisons. Each coin is then one JSON string in a paragraph of its own.
  const blocks = WALLET_TOKENS.filter(({ id }) => Number(id) > 0 && Number(id) < 100).map(
    ({ id, name, abbr, family, precision }) => JSON.stringify({ id, name, abbr, family, precision }),
  );
  const fiats = ['usd', 'eur', 'gbp', 'brl', 'cad', 'jpy', 'aud'];
  return Object.fromEntries(fiats.map((fiat) => [`fiat_${fiat}`, text(...blocks)]));
};

/** Description of a coin or token. `uid` is the id that the wallet uses for it. */
const tokenInfo = (
  uid: string,
  description: string,
  launch: string,
  supply: number,
  project: string,
  initialPrice?: number,
): Entry => ({
  type: 'token_info',
  uid,
  data: {
    description: text(description),
    launch_date: launch,
    another_info: text(''),
    project_url: link(project),
    whitepaper_url: link(`${project}/whitepaper`),
    total_supply: supply,
    initial_price: initialPrice,
  },
});

/** Web sites that the sandbox serves, by their host names. */
const SITES = {
  tidepool: ['Tidepool', 'Swap tokens on TRON'],
  orchard: ['Orchard', 'Lend and borrow on Ethereum'],
  lanternscan: ['Lanternscan', 'Look up transfers'],
  news: ['The Daily Block', 'News of chains and wallets'],
  mirage: ['Mirage', 'A page that lies, to try the wallet with'],
  luckywheel: ['Lucky Wheel', 'Every spin wins!'],
} as const;
/**
 * Ties the lists below to `SITES`: a site name without an entry there doesn't compile.
 */
type SiteName = keyof typeof SITES;

/**
 * The order matters, because a category's position is its index plus one: "exchanges" gets 1 and
 * "discovery" 5. A site may be in several categories.
 */
const CATEGORIES: [string, SiteName[]][] = [
  ['exchanges', ['tidepool', 'orchard', 'lanternscan']],
  ['defi', ['orchard', 'tidepool']],
  ['explorers', ['lanternscan']],
  ['news', ['news']],
  ['discovery', ['luckywheel', 'mirage']],
];

/**
 * The picture is named by the title, not the host name, and shows the title's initial: the site
 * "news" gets the T of "The Daily Block".
 */
const site = (origin: string, name: SiteName) => ({
  website_title: text(SITES[name][0]),
  website_description: text(SITES[name][1]),
  url: text(siteUrl(origin, name)),
  thumb: picture(origin, `site-${SITES[name][0]}`),
  website_id: text(name),
});

const category = (origin: string, position: number, name: string, sites: SiteName[]): Entry => ({
  type: 'browser_categories',
  data: {
    position,
    enable: true,
    vote: name === 'exchanges',
    title: text(name),
    title_translation: text(`card_${name}`),
    description: text(''),
    description_translation: text(`${name}_description`),
    icon: picture(origin, `category-${name}`),
    websites: sites.map((one) => site(origin, one)),
  },
});

/**
 * `flags` comes last, so it can override `active` and `earning` too. A flag that isn't passed is
 * absent rather than false, as `interest` is for TRX.
 */
const stakingToken = (id: string, name: string, apr: string, flags: Record<string, boolean>): Entry => ({
  type: 'staking_tokens',
  data: { id: text(id), name: text(name), apr: text(apr), active: true, earning: true, ...flags },
});

/**
 * Gives one document per language, whose picture name ends with that language so that
 * `drawPicture` finds the caption. `lang` must be set here, or each of them would count as
 * English.
 */
const banner = (origin: string, type: string, name: string): Entry[] =>
  [ENGLISH, ...LANGUAGES].map((lang) => ({
    type,
    lang,
    data: { name: text(name), href: text(''), image: picture(origin, `banner-${name}.${lang}`) },
  }));

const urls = (type: string, hosts: string[]): Entry[] => hosts.map((url) => ({ type, data: { url: text(url) } }));

export function createDocuments(origin: string, now: number): Document[] {
  const entries: Entry[] = [
    ...Object.entries(PRIVACY).map(([lang, policy]) => ({
      type: 'privacy_policy',
      lang,
      data: { privacy_policy: text(policy) },
    })),
    {
      type: 'language_list',
      tags: ['Language-List'],
      data: { language_list: text('en-us,English', 'pt-br,Português', 'es-es,Español') },
    },
    {
      type: 'remote_config',
      data: {
        is_buy_cripto_active: true,
        is_referral_active: true,
        is_system_status_active: false,
        status_message: text(''),
        status_color: text('#CB3485'),
        message_color: text('#FFFFFF'),
        review_version: text('4.1.9'),
        simplex_integration: true,
        is_browser_autocomplete_active: true,
        is_categories_ios_active: true,
        is_categories_android_active: true,
        max_version_categories_active_ios: text('9.9.9'),
        max_version_categories_active_android: text('9.9.9'),
      },
    },
    ...translations(),
    ...banner(origin, 'portfolio_banners', 'staking'),
    ...banner(origin, 'portfolio_banners', 'buy'),
    ...banner(origin, 'staking_banners', 'staking'),
    ...banner(origin, 'buycrypto_banners', 'buy'),
    stakingToken('1', 'TRX', '4.2', {
      unfreeze_button: false,
      claim_button: false,
      withdraw_button: true,
      daily_earning: true,
      monthly_earning: true,
      yearly_earning: true,
    }),
    stakingToken(ZEL_TOKEN_ADDRESS, 'ZEL', '10', {
      unfreeze_button: true,
      claim_button: true,
      withdraw_button: true,
      daily_earning: true,
      monthly_earning: true,
      yearly_earning: true,
      interest: true,
      realized_interest: true,
      current_interest: true,
      unfrozen_balance: true,
    }),
    ...urls('high_risk_url', ['doubler.example', 'luckywheel.localhost', 'free-airdrop.example']),
    ...urls('blocked_urls', ['pelora-support.localhost', 'pe1ora.example', 'wallet-verify.example']),
    ...news(origin, now),
    {
      type: 'feed_news_token_list',
      data: {
        feed_news_token_list: text(
          ...WALLET_TOKENS.filter(({ abbr }) => NEWS.some((article) => article[4] === abbr)).map(
            ({ id, abbr }) => `${id},${abbr}`,
          ),
        ),
      },
    },
    tokenInfo(
      String(COIN.BTC),
      'The first decentralised currency, made for payments without a middleman.',
      '2009-01-03',
      21e6,
      'https://bitcoin.example',
    ),
    tokenInfo(
      String(COIN.ETH),
      'A network for contracts that run by themselves.',
      '2015-07-30',
      120e6,
      'https://ethereum.example',
    ),
    tokenInfo(
      String(COIN.TRX),
      'A fast network with almost free transfers.',
      '2017-08-28',
      88e9,
      'https://tron.example',
    ),
    tokenInfo(
      ZEL_TOKEN_ADDRESS.toLowerCase(),
      'The token of this wallet: lower fees, staking rewards and a say in what comes next.',
      '2020-02-20',
      1e9,
      'https://pelora.example',
      0.01,
    ),
    { type: 'simplex_cryptos', tags: ['simplex-cryptos'], data: buyable() },
    ...CATEGORIES.map(([name, sites], index) => category(origin, index + 1, name, sites)),
    {
      type: 'browser_suggestions',
      data: {
        suggestions: (['tidepool', 'orchard', 'lanternscan', 'news'] as const).map((name) => ({
          ...site(origin, name),
          enable: true,
        })),
      },
    },
  ];
  // The id is the position in the list, so it stays the same between calls, but an entry inserted
  // in the middle shifts the ids of those after it. The entry is spread last, so that its own
  // values replace the defaults.
  return entries.map((entry, index) => ({ id: `document-${index}`, uid: null, lang: ENGLISH, tags: [], ...entry }));
}
