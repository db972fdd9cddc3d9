/** What the address bar offers while one types. */
import { readClipboard } from '@/platform/clipboard';
import { getLink, isUrl } from '../base/addresses';
import type { ListedSite } from '../lists/ListItem';
import { browserCms } from '../startPage/browserCms';
import { Store } from '../stores/history';

export interface Suggestions {
  /** For a typed text: curated sites, then the history. */
  suggestions: readonly ListedSite[];
  /** For an empty field. */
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

/** One or two characters name nothing yet. */
const SHORTEST = 3;

/** In the place of an address that is still in the clipboard. */
const UNREAD = '';

export const addressIn = async ({ url }: ListedSite) => (url === UNREAD ? readClipboard() : url);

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

/** The address that a typed text stands for, or null when nothing was typed. There is no search. */
export function addressOf(typed: string): string | null {
  if (typed === '') return null;
  const text = typed.replace(/\s/g, '');
  return text.startsWith('http') ? text : `https://${text}`;
}
