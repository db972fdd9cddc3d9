/** Addresses of pages: testing, comparing and writing them, and the referral parts of partner sites. */

export interface SiteRef {
  url: string;
  /** Query pairs, or a path. */
  ref: string;
}

const LOCALHOST = /^localhost(:\d+)?([/?#]\S*)?$/i;
const NAMED_HOST = /^[^\s.]+\.\S{2,}$/;

/** Whether a text is the address of a page. Other schemes than those of the web have no business here. */
export function isUrl(value: unknown): value is string {
  const rest = typeof value === 'string' && /^(?:https?:)?\/\/(\S+)$/i.exec(value)?.[1];
  return Boolean(rest && (LOCALHOST.test(rest) || NAMED_HOST.test(rest)));
}

export const isHTTPS = (value: unknown) => isUrl(value) && /https/i.test(value);

/** Null for what is no whole address; one that begins with "//" counts as secure. */
export function parseAddress(text: string): URL | null {
  try {
    return new URL(text.startsWith('//') ? `https:${text}` : text);
  } catch {
    return null;
  }
}

/** @public */
export const parseUrl = async (text: string) => `https://${text}`;

/** Two addresses with the same link count as one page. */
export const getLink = (url: string) => url.replace(/\?.*$/s, '').replace(/https?:\/\//g, '');

// --- Lists of risky sites ---

export function normalizeHost(host: string): string {
  if (typeof host !== 'string') throw new Error('Need string');
  return host.replace(/^(?:www|mobile|m)\./i, '').replace(/\.(?=$|:)/, '');
}

const hostOf = (entry: string) => parseAddress(entry.includes('//') ? entry : `https://${entry}`)?.host ?? entry;

/**
 * Whether a list of hosts or whole addresses names this host, or host with port; part of a name is another site.
 * @public
 */
export function inArray(list: readonly string[] | null | undefined, value: string): boolean {
  if (!list || !value) return false;
  const wanted = value.toLowerCase();
  return list.some((entry) => normalizeHost(hostOf(entry.trim())).toLowerCase() === wanted);
}

/** Whether the page's site is on a list. */
export function isListed(list: readonly string[] | null | undefined, url: string): boolean {
  const address = parseAddress(url);
  return address !== null && [address.hostname, address.host].some((host) => inArray(list, normalizeHost(host)));
}

// --- Referral parts ---

type Pairs = Record<string, string>;

interface UrlParts {
  protocol?: string;
  slashes?: boolean;
  username?: string;
  password?: string;
  /** With its port. */
  host?: string;
  pathname?: string;
  /** Text or pairs. */
  query?: string | Pairs;
  hash?: string;
}

/**
 * An app that keeps its route in the fragment reads its parameters there: they follow it. Behind a mere anchor they
 * would be lost.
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

/** The address with the referral part of the first partner site that it belongs to. */
export function checkAndParseSiteRef(url: string, siteRefs: readonly SiteRef[]): string {
  if (!Array.isArray(siteRefs)) throw new Error('site ref should be type Array');
  const page = parseAddress(url);
  const partner =
    page &&
    siteRefs.find(({ url: own }) => {
      const site = parseAddress(own);
      return site && (page.hostname.includes(site.hostname) || page.host.includes(site.host));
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

/** The pairs of a query, less one whose name the excluded text holds, followed by "=". @public */
export function getQueryStringParams(query: string, excluded = ''): Pairs {
  const pairs = query.split('&').map((piece) => piece.replaceAll('?', '').split('='));
  return Object.fromEntries(
    pairs.flatMap(([name = '', value = '']) => (excluded.includes(`${name}=`) ? [] : [[name, value]])),
  );
}
