import { leavePage } from './back.web';
import { rememberSplash } from './splash.web';

export async function restartApp(): Promise<void> {
  // Makes the next start show the logo while the wallet is loading. The remembered first screen could be wrong after
  // the change that made this restart necessary.
  rememberSplash('');
  location.reload();
}

export const exitApp = () => leavePage();
