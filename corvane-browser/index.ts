/** The browser for decentralised apps: everything that the wallet imports from this package. */
import { RNCorvaneBrowser } from '@/platform/pageView/RNCorvaneBrowser';

export { BrowserProvider } from './src/bridge/BrowserProvider';
export { Browser, type BrowserProps } from './src/shell/Browser';
export { resetBrowser } from './src/stores/reset';
export { Version } from './version';

/** Opens a URL in the system's own browser view. Pages there have no access to the wallet. */
export const openSafari = (url: string): Promise<void> => RNCorvaneBrowser.openSafari(url);
