/**
 * Chooses the URL that the page view's iframe loads when the wallet runs in a browser. Sites on a subdomain beside
 * `PAGE_FRAME` already contain the wallet script, so the iframe loads them directly. Other sites don't contain it. For
 * them, the iframe loads the wrapper page at `PAGE_FRAME`, which shows the site in an iframe of its own and prevents it
 * from navigating to other sites.
 */
import { setting } from '@/config/settings';
import { originOf } from './messageShapes';

const wrapperPage = () => new URL(setting('PAGE_FRAME'));

/**
 * Whether the origin is that of the wrapper page, our page that shows other sites in an iframe. Only this page may
 * report that a site can't be shown.
 */
export const isWrapperPage = (origin: string) => origin === wrapperPage().origin;

/**
 * Returns the host without its first label: `frame.example.com` becomes `example.com`. The wallet itself is usually
 * served from that parent domain.
 */
const parentDomain = ({ host }: URL) => host.slice(host.indexOf('.') + 1);

export function iframeUrl(url: string): string {
  const page = new URL(url);
  const wrapper = wrapperPage();
  const domain = parentDomain(wrapper);
  // Some pages, such as the block explorers, may be served from the same host as the wallet. The iframe loads them from
  // the subdomain `pages.` instead. With the wallet's origin, they could read the wallet's stored data.
  if ([domain, location.host].includes(page.host)) page.host = `pages.${domain}`;
  if (page.host.endsWith(`.${domain}`)) return page.href;
  wrapper.searchParams.set('url', page.href);
  return wrapper.href;
}

/**
 * Returns the URL of the page that the user sees, given the URL that the iframe has loaded. If this is the wrapper
 * page, returns the URL of the site that the wrapper page shows.
 */
export function pageUrl(url: string): string {
  const { host, searchParams } = new URL(url);
  const siteUrl = host === wrapperPage().host && searchParams.get('url');
  return siteUrl && originOf(siteUrl) ? new URL(siteUrl).href : url;
}
