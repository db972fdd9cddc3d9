/**
 * What the device does for the wallet's browser besides showing pages: it keeps the screen on, opens pages outside the
 * wallet, and deletes cookies and stored data.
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
  /** Opens a page in the system's own browser view, which has no access to the wallet. */
  async openSafari(url: string): Promise<void> {
    if (!originOf(url)) throw new Error('This is no page of the web');
    await openInTurn(() => openBrowserAsync(url));
  },
  async cleanCookies(): Promise<void> {
    await CookieManager.clearAll({ iosCookieStore: 'webKit' });
  },
  /**
   * Deletes the cache and what sites have stored: on iPhones the data of all sites, on Android only that of the visible
   * page's site.
   */
  async cleanCache(): Promise<void> {
    shownPage.current?.forget();
    shownPage.current?.clearCache();
  },
};
