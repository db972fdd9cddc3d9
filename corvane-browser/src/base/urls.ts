/** Functions for the URLs of pages: checks, comparisons, and the referral codes of partner sites. */
import { isUrl, toURL } from '@/platform/pageView/urls';

export { isUrl, toURL };

export interface SiteRef {
  url: string;
  /** The referral code that is added to the URL: query parameters such as "?r=pelora", or a path. */
  ref: string;
}

export const isHTTPS = (value: unknown) => isUrl(value) && /^https:/i.test(value);

/** @public */
export const parseUrl = async (text: string) => `https://${text}`;

/** Returns a URL without its scheme and query, so that different URLs of one page can be compared. */
export const getLink = (url: string) => url.replace(/\?.*$/s, '').replace(/https?:\/\//g, '');

// --- Lists of risky sites ---

export function normalizeHost(host: string): string {
  if (typeof host !== 'string') throw new Error('Need string');
  return host.replace(/^(?:www|mobile|m)\./i, '').replace(/\.(?=$|:)/, '');
}

const hostOf = (entry: string) => toURL(entry.includes('//') ? entry : `https://${entry}`)?.host ?? entry;

/**
 * Whether a list of hosts or URLs contains a host, which may include a port. Only the whole host name matches: an entry
 * "shop.io" doesn't match "fake-shop.io".
 *
 * @public
 */
export function inArray(list: readonly string[] | null | undefined, value: string): boolean {
  if (!list || !value) return false;
  const wanted = value.toLowerCase();
  return list.some((entry) => normalizeHost(hostOf(entry.trim())).toLowerCase() === wanted);
}

/** Whether the site of a page is on a list of hosts or URLs, such as the list of blocked sites. */
export function isListed(list: readonly string[] | null | undefined, url: string): boolean {
  const page = toURL(url);
  return page !== null && [page.hostname, page.host].some((host) => inArray(list, normalizeHost(host)));
}

// --- Referral codes of partner sites ---

type Pairs = Record<string, string>;

interface UrlParts {
  protocol?: string;
  slashes?: boolean;
  username?: string;
  password?: string;
  /** Host name, with the port if there is one. */
  host?: string;
  pathname?: string;
  /** The query as text or as an object of parameters. */
  query?: string | Pairs;
  hash?: string;
}

/**
 * Whether a fragment is a route inside the page, such as "#/play". Pages with such routes read their parameters from
 * the end of the fragment, so the query has to follow it. With an ordinary anchor such as "#top", the query has to come
 * first.
 */
const isRoute = (hash: string) => /^#!?\//.test(hash);

/** @public */
export function normalizeURL({ query = '', hash = '', ...parts }: UrlParts): string {
  const { protocol = '', slashes, username, password, host = '', pathname = '' } = parts;
  const scheme = protocol && !protocol.endsWith(':') ? `${protocol}:` : protocol;
  const user = username ? `${username}${password ? `:${password}` : ''}@` : '';
  const text = typeof query === 'string' ? query : new URLSearchParams(query).toString();
  const search = text && !text.startsWith('?') ? `?${text}` : text;
  const end = isRoute(hash) ? hash + search : search + hash;
  return `${scheme}${slashes ? '//' : ''}${user}${host}${pathname}${end}`;
}

const readPairs = (query: string): Pairs => Object.fromEntries(new URLSearchParams(query));

/**
 * Adds the referral code to a URL that belongs to a partner site or to one of its subdomains. Uses the first partner
 * that matches.
 */
export function checkAndParseSiteRef(url: string, siteRefs: readonly SiteRef[]): string {
  if (!Array.isArray(siteRefs)) throw new Error('site ref should be type Array');
  const page = toURL(url);
  const partner =
    page &&
    siteRefs.find(({ url: own }) => {
      const site = toURL(own);
      return site && `.${page.hostname}`.endsWith(`.${site.hostname}`);
    });
  if (!partner) return url;

  const { protocol, username, password, host, pathname, search, hash } = page;
  const parts = { protocol, slashes: true, username, password, host, pathname, query: search, hash };
  const { ref } = partner;
  if (!/[a-z\d]=./i.test(ref)) return normalizeURL({ ...parts, pathname: ref.startsWith('/') ? ref : `/${ref}` });
  const [fragment = '', ofFragment = ''] = hash.split('?');
  return normalizeURL({
    ...parts,
    hash: fragment,
    query: { ...readPairs(ref), ...readPairs(ofFragment), ...readPairs(search) },
  });
}

/** Returns the parameters of a query. Leaves out each parameter whose name is followed by "=" in `excluded`. @public */
export function getQueryStringParams(query: string, excluded = ''): Pairs {
  const pairs = query.split('&').map((piece) => piece.replaceAll('?', '').split('='));
  return Object.fromEntries(
    pairs.flatMap(([name = '', value = '']) => (excluded.includes(`${name}=`) ? [] : [[name, value]])),
  );
}
