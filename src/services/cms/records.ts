/** Converts CMS documents to the wallet's records. Missing fields get default values. */
import type { CmsDocument, TextBlock } from './documents';
import { fieldText } from './parseTranslations';

/**
 * Every setting has a value, even if there is no document: switches are then off and texts are
 * empty.
 */
export interface RemoteConfig {
  isBuyCriptoActive: boolean;
  /**
   * The field in the CMS is spelt `is_referral_active`, unlike this property.
   */
  isReferalActive: boolean;
  isSystemStatusActive: boolean;
  statusMessage: string;
  statusColor: string;
  messageColor: string;
  /**
   * Is '0.0.0' if the field is missing or empty, so it is never an empty string.
   */
  reviewVersion: string;
  enableSimplex: boolean;
}

/**
 * Settings of a token that can be staked: which values and buttons the staking screens show. The staking screens use
 * the same misspelt names, such as `hasYealyEarning`.
 */
export interface StakingTokenConfig {
  id: string;
  name: string;
  /**
   * The CMS holds it as a formatted text. "7.5" becomes 7.5, while a missing text or one that
   * isn't a number, such as "7.5%", becomes 0.
   */
  apr: number;
  /**
   * This and the following flags have no default. They are undefined if the document lacks the
   * field, unlike the switches of `RemoteConfig`.
   */
  active?: boolean;
  canUnfreeze?: boolean;
  canClaim?: boolean;
  canWithdraw?: boolean;
  hasEarning?: boolean;
  hasDailyEarning?: boolean;
  hasMonthlyEarning?: boolean;
  hasYealyEarning?: boolean;
  hasInterest?: boolean;
  hasRealizedInterest?: boolean;
  hasCurrentInterest?: boolean;
  hasUnfronzenBalance?: boolean;
}

export interface Banner {
  name: string;
  href: string;
  image: string;
}

export interface NewsArticle {
  title: string;
  description: string;
  thumbnailUrl: string;
  message: string;
  author: string;
  authorSiteUrl: string;
  authorImgUrl: string;
  tokenName: string;
  /**
   * Is empty if the document has no date, and "Invalid Date" if the date can't be parsed.
   */
  publicationDate: string;
}

export interface FeaturedArticle extends NewsArticle {
  thumbnailFeaturedUrl: string;
}

export interface FeedNotification {
  title: string;
  message: string;
  tokenName: string;
  tokenLogo: string;
  publicationDate: string;
}

export interface NewsToken {
  id: string;
  /**
   * Is undefined if the entry has no comma.
   */
  abbr?: string;
}

/**
 * Values that the document lacks are undefined here, not empty strings as in the news records.
 */
export interface TokenInfoContent {
  description?: string;
  launchDate?: string;
  anotherInfo?: string;
  projectUrl?: string;
  whitepaperUrl?: string;
  initialPrice?: number;
  marketCap?: number;
  totalSupply?: number;
}

export interface PrivacyPolicy {
  description: string;
  updatedAt: string;
  /**
   * Is true if there is no document or its text is missing or empty.
   */
  error: boolean;
}

/**
 * Reads the first paragraph of a formatted text. A missing document, a missing field and a field
 * that is a plain string all give an empty string.
 */
const text = (document: CmsDocument | undefined, field: string) => (document && fieldText(document, field)) || '';

/**
 * Returns the raw value of a field, for switches, numbers and dates. Null becomes undefined, while
 * false and 0 are kept. `Value` is usually inferred from the property that receives the result and
 * isn't checked at run time.
 */
const field = <Value>(document: CmsDocument | undefined, name: string) =>
  (document?.data?.[name] ?? undefined) as Value | undefined;

/**
 * Reads the address inside a link or image field, which is an object. Use `text` for an address
 * that is stored as a formatted text, as `readUrl` does.
 */
const url = (document: CmsDocument, name: string) => field<{ url?: string }>(document, name)?.url ?? '';

/** Returns the publication date in the format of `Date.toString`, which the feed parses again. */
function dateText(document: CmsDocument) {
  // "2021-03-04T10:00:00+0000" becomes "2021-03-04T10:00:00+00:00". The pattern matches only a
  // sign and four digits at the end, so dates that end with Z or already have the colon stay as
  // they are.
  const time = field<string>(document, 'publication_date');
  // Some JavaScript engines can't parse a time zone without a colon, such as +0000.
  return time ? new Date(time.replace(/([+-]\d\d)(\d\d)$/, '$1:$2')).toString() : '';
}

export const readUrl = (document: CmsDocument) => text(document, 'url');

/**
 * The `??` keeps an explicit false and replaces just null and undefined. The version uses `||`
 * because `text` returns an empty string, not undefined, for a missing field.
 */
export const readRemoteConfig = (document?: CmsDocument): RemoteConfig => ({
  isBuyCriptoActive: field(document, 'is_buy_cripto_active') ?? false,
  isReferalActive: field(document, 'is_referral_active') ?? false,
  isSystemStatusActive: field(document, 'is_system_status_active') ?? false,
  statusMessage: text(document, 'status_message'),
  statusColor: text(document, 'status_color'),
  messageColor: text(document, 'message_color'),
  reviewVersion: text(document, 'review_version') || '0.0.0',
  enableSimplex: field(document, 'simplex_integration') ?? false,
});

export const readStakingToken = (document: CmsDocument): StakingTokenConfig => ({
  id: text(document, 'id'),
  name: text(document, 'name'),
  apr: Number(text(document, 'apr')) || 0,
  active: field(document, 'active'),
  canUnfreeze: field(document, 'unfreeze_button'),
  canClaim: field(document, 'claim_button'),
  canWithdraw: field(document, 'withdraw_button'),
  hasEarning: field(document, 'earning'),
  hasDailyEarning: field(document, 'daily_earning'),
  hasMonthlyEarning: field(document, 'monthly_earning'),
  hasYealyEarning: field(document, 'yearly_earning'),
  hasInterest: field(document, 'interest'),
  hasRealizedInterest: field(document, 'realized_interest'),
  hasCurrentInterest: field(document, 'current_interest'),
  hasUnfronzenBalance: field(document, 'unfrozen_balance'),
});

export const readBanner = (document: CmsDocument): Banner => ({
  name: text(document, 'name'),
  href: text(document, 'href'),
  image: url(document, 'image'),
});

export const readNewsArticle = (document: CmsDocument): NewsArticle => ({
  title: text(document, 'title'),
  description: text(document, 'description'),
  thumbnailUrl: url(document, 'thumbnail'),
  message: text(document, 'message'),
  author: text(document, 'author'),
  authorSiteUrl: text(document, 'author_site'),
  authorImgUrl: url(document, 'author_image'),
  tokenName: text(document, 'token_name'),
  publicationDate: dateText(document),
});

/**
 * A featured article is read from the same fields as any other article, plus a second image.
 */
export const readFeaturedArticle = (document: CmsDocument): FeaturedArticle => ({
  ...readNewsArticle(document),
  thumbnailFeaturedUrl: url(document, 'thumbnail_featured'),
});

export const readNotification = (document: CmsDocument): FeedNotification => ({
  title: text(document, 'title'),
  message: text(document, 'message'),
  tokenName: text(document, 'token_name'),
  tokenLogo: url(document, 'token_logo'),
  publicationDate: dateText(document),
});

/** Reads a list of tokens. Each block contains an asset id and a ticker, such as "1,TRX". */
export const readNewsTokens = (blocks: readonly TextBlock[]): NewsToken[] =>
  blocks.map(({ text: entry }) => {
    // `split` returns at least one part, so an empty block gives an empty id. Parts after the
    // second one are dropped.
    const [id = '', abbr] = entry.split(',');
    return { id, abbr };
  });

/**
 * Turns missing values into undefined in two ways: `??` keeps a description that is present but
 * empty, while `||` also drops the empty string that `url` returns for a missing link.
 */
export const readTokenInfo = (document: CmsDocument): TokenInfoContent => ({
  description: fieldText(document, 'description') ?? undefined,
  launchDate: field(document, 'launch_date'),
  anotherInfo: fieldText(document, 'another_info') ?? undefined,
  projectUrl: url(document, 'project_url') || undefined,
  whitepaperUrl: url(document, 'whitepaper_url') || undefined,
  initialPrice: field(document, 'initial_price'),
  marketCap: field(document, 'market_cap'),
  totalSupply: field(document, 'total_supply'),
});

export function readPrivacyPolicy(document?: CmsDocument): PrivacyPolicy {
  // `text` accepts an undefined document, so a missing document and an empty policy both end as an
  // empty description with `error` set.
  const description = text(document, 'privacy_policy');
  return { description, updatedAt: '', error: !description };
}
