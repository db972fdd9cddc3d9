/**
 * Decides which address a frame loads to show a page. Sites on the same domain as `PAGE_FRAME` contain a wallet script
 * themselves. All other sites are shown inside the page at `PAGE_FRAME`, which keeps them from navigating to other
 * sites.
 */
import { setting } from '@/config/settings';
import { originOf } from './messageShapes';

const wrapperPage = () => new URL(setting('PAGE_FRAME'));

/**
 * Whether the origin is that of the page that shows other sites. Only this page can know that a site can't be shown.
 */
export const isWrapperPage = (origin: string) => origin === wrapperPage().origin;

/** Returns the host without its first label. The wallet itself is served from there, so no frame may load it. */
const parentDomain = ({ host }: URL) => host.slice(host.indexOf('.') + 1);

export function iframeUrl(address: string): string {
  const page = new URL(address);
  const frame = wrapperPage();
  const home = parentDomain(frame);
  // The explorers' pages, among others, are served beside the wallet and under any name. Another name gives them
  // another origin than the wallet.
  if ([home, location.host].includes(page.host)) page.host = `pages.${home}`;
  if (page.host.endsWith(`.${home}`)) return page.href;
  frame.searchParams.set('url', page.href);
  return frame.href;
}

/** Returns the address of the page that a frame shows, given the frame's own address. */
export function pageUrl(address: string): string {
  const { host, searchParams } = new URL(address);
  const shown = host === wrapperPage().host && searchParams.get('url');
  return shown && originOf(shown) ? new URL(shown).href : address;
}
