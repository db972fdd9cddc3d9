/** Suggestions that the URL field shows while the user types. */
import { readClipboard } from '@/platform/clipboard';
import { getLink, isUrl } from '../base/urls';
import type { ListedSite } from '../lists/ListItem';
import { browserCms } from '../startPage/browserCms';
import { Store } from '../stores/history';

export interface Suggestions {
  /** Sites from the CMS, followed by visited pages. Searched when the user has typed a text. */
  suggestions: readonly ListedSite[];
  /** Recently visited sites, shown while the field is empty. */
  recents: readonly ListedSite[];
}

export const NO_SUGGESTIONS: Suggestions = { suggestions: [], recents: [] };

export async function fetchSuggestions(): Promise<Suggestions> {
  const config = await browserCms.fetchRemoteConfig();
  const { recents } = Store;
  if (!config?.isAutocompleteActive) return { suggestions: [], recents };
  const sites: ListedSite[] = await browserCms.fetchBrowserSuggestions();
  const links = new Set(sites.map(({ url }) => getLink(url)));
  for (const visit of Store.historyToSuggestions) {
    const link = getLink(visit.url);
    if (!links.has(link)) sites.push(visit);
    links.add(link);
  }
  return { suggestions: sites, recents };
}

/** Minimum length of a typed text for which suggestions are searched. Shorter texts match too many sites. */
const SHORTEST = 3;

/**
 * The URL of a suggestion for a copied link that the wallet hasn't read yet. An iPhone only reports that the clipboard
 * contains a link. The wallet reads the link when the user chooses the suggestion.
 */
const UNREAD = '';

export const urlIn = async ({ url }: ListedSite) => (url === UNREAD ? readClipboard() : url);

export function matchSuggestions(
  text: string,
  { suggestions, recents }: Suggestions,
  clipboard: { title: string; text: string | null },
): ListedSite[] {
  const wanted = text.toLowerCase();
  const matches = ({ title, url }: ListedSite) => [title, url].some((part) => part?.toLowerCase().includes(wanted));
  const typed = text.length < SHORTEST ? [] : suggestions.filter(matches);
  const isLink = clipboard.text === null || isUrl(clipboard.text);
  const copied = isLink ? [{ title: clipboard.title, url: clipboard.text ?? UNREAD }] : [];
  return [...copied, ...(text === '' ? recents : typed)];
}

/**
 * Converts a typed text to a URL. Returns null if nothing was typed. Every text is taken as a URL, because the browser
 * has no search engine.
 */
export function urlOf(typed: string): string | null {
  if (typed === '') return null;
  const text = typed.replace(/\s/g, '');
  return /^https?:/i.test(text) ? text : `https://${text}`;
}
