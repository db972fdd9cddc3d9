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
  /**
   * Makes the shown page delete the cookies and stored data of its site, as far as a script can. Browsers don't let the
   * wallet delete the data of other sites.
   */
  async cleanCookies(): Promise<void> {
    shownPage.current?.forget();
  },
  async cleanCache(): Promise<void> {},
};
