import { openLink } from '../links.web';
import { activate, deactivate } from './awake';
import { originOf } from './messageShapes';
import { shownPage } from './shownPage';

export const RNCorvaneBrowser = {
  activate,
  deactivate,
  async openSafari(url: string): Promise<void> {
    if (!originOf(url)) throw new Error('This is no page of the web');
    await openLink(url);
  },
  /** A browser lets the wallet clear nothing of other sites: the shown one clears its own, as far as scripts can. */
  async cleanCookies(): Promise<void> {
    shownPage.current?.forget();
  },
  async cleanCache(): Promise<void> {},
};
