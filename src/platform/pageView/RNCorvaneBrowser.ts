/** What the device does for the browser beside showing pages. */
import CookieManager from '@preeternal/react-native-cookie-manager';
import { openBrowserAsync } from 'expo-web-browser';
import { openInTurn } from '../navigation/windows';
import { activate, deactivate } from './awake';
import { originOf } from './messageShapes';
import { shownPage } from './shownPage';

export const RNCorvaneBrowser = {
  activate,
  deactivate,
  /** In the system's own browser view, which knows no wallet. */
  async openSafari(url: string): Promise<void> {
    if (!originOf(url)) throw new Error('This is no page of the web');
    await openInTurn(() => openBrowserAsync(url));
  },
  async cleanCookies(): Promise<void> {
    await CookieManager.clearAll({ iosCookieStore: 'webKit' });
  },
  /** And what sites have stored: on iPhones that of all sites, on Android that of the shown one. */
  async cleanCache(): Promise<void> {
    shownPage.current?.forget();
    shownPage.current?.clearCache();
  },
};
