import { WEB_DOMAIN } from '@/config/links';
import { assertOutsideLink } from './linkRules';

export async function openLink(url: string): Promise<void> {
  assertOutsideLink(url);
  window.open(url, '_blank', 'noopener,noreferrer');
}

export const openPhoneSettings: (() => Promise<void>) | undefined = undefined;

let startedBy: string | null | undefined;

/**
 * Returns the link that started the wallet. In a browser this is the page's own path and query. They are removed from
 * the address bar, so that a reload doesn't open the link again.
 */
export async function getInitialLink(): Promise<string | null> {
  if (startedBy === undefined) {
    const { pathname, search } = location;
    startedBy = ['/', '/index.html'].includes(pathname) ? null : `https://${WEB_DOMAIN}${pathname}${search}`;
    if (startedBy) history.replaceState(history.state, '', '/');
  }
  return startedBy;
}

/** Does nothing, because a browser opens every link in a new page. */
export const onLink = (_listener: (url: string) => void) => () => {};
