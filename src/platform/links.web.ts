import { WEB_DOMAIN } from '@/config/links';
import { assertOutsideLink } from './linkRules';

export async function openLink(url: string): Promise<void> {
  assertOutsideLink(url);
  window.open(url, '_blank', 'noopener,noreferrer');
}

export const openPhoneSettings: (() => Promise<void>) | undefined = undefined;

let startedBy: string | null | undefined;

/**
 * Returns the link with which the wallet was started: the path and query of the page's URL. Also removes them from the
 * address bar, so that reloading the page doesn't open the link again.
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
