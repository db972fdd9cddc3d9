import { leavePage } from './back.web';
import { rememberSplash } from './splash.web';

export async function restartApp(): Promise<void> {
  // What it shows may be what has just changed.
  rememberSplash('');
  location.reload();
}

export const exitApp = () => leavePage();
