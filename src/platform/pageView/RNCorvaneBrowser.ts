/**
 * Functions that the wallet's browser needs besides the page view: keeping the screen on, opening pages outside the
 * wallet, and deleting cookies and stored data.
 */
import CookieManager from '@preeternal/react-native-cookie-manager';
import { openBrowserAsync } from 'expo-web-browser';
import { openInTurn } from '../navigation/windows';
import { activate, deactivate } from './awake';
import { originOf } from './messageShapes';
import { shownPage } from './shownPage';

export const RNCorvaneBrowser = {
  activate,
  deactivate,
  /**
   * Opens a page in the phone's own browser, shown on top of the wallet. The page has no access to the wallet there.
   */
  async openSafari(url: string): Promise<void> {
    if (!originOf(url)) throw new Error('This is no page of the web');
    await openInTurn(() => openBrowserAsync(url));
  },
  async cleanCookies(): Promise<void> {
    await CookieManager.clearAll({ iosCookieStore: 'webKit' });
  },
  /**
   * Deletes the cache and the data that sites have stored. On iPhones, this deletes the data of all sites; on Android,
   * only that of the site that is shown now.
   */
  async cleanCache(): Promise<void> {
    shownPage.current?.forget();
    shownPage.current?.clearCache();
  },
};
