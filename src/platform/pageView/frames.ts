/**
 * Which address a frame gets for a page. Sites that stand beside `PAGE_FRAME`, under names that end as its own does,
 * bring a wallet script with them. All others are shown within that page, which lets them lead to no other site.
 */
import { setting } from '@/config/settings';
import { originOf } from './messageShapes';

const pageFrame = () => new URL(setting('PAGE_FRAME'));

/** Whether it is the page that shows other sites, which alone knows when one can't be shown. */
export const isPageFrame = (origin: string) => origin === pageFrame().origin;

/** From the second label on: what the wallet itself is served from, where no frame may go. */
const homeOf = ({ host }: URL) => host.slice(host.indexOf('.') + 1);

export function frameAddress(address: string): string {
  const page = new URL(address);
  const frame = pageFrame();
  const home = homeOf(frame);
  // The explorers' pages and others lie beside the wallet. They answer under any name.
  if ([home, location.host].includes(page.host)) page.host = `pages.${home}`;
  if (page.host.endsWith(`.${home}`)) return page.href;
  frame.searchParams.set('url', page.href);
  return frame.href;
}

/** Of the page that a frame shows, given the frame's own address. */
export function shownAddress(address: string): string {
  const { host, searchParams } = new URL(address);
  const shown = host === pageFrame().host && searchParams.get('url');
  return shown && originOf(shown) ? new URL(shown).href : address;
}
