/** The browser for decentralised apps: all that the wallet takes of this package. */
import { RNCorvaneBrowser } from '@/platform/pageView/RNCorvaneBrowser';

export { BrowserProvider } from './src/bridge/BrowserProvider';
export { Browser, type BrowserProps } from './src/shell/Browser';
export { resetBrowser } from './src/stores/reset';
export { Version } from './version';

/** In the system's own browser view, which knows no wallet. */
export const openSafari = (url: string): Promise<void> => RNCorvaneBrowser.openSafari(url);
