import { leavePage } from './back.web';
import { rememberSplash } from './splash.web';

export async function restartApp(): Promise<void> {
  // Shows the logo at the next start instead of the remembered screen, which may be wrong after the change that caused
  // this restart.
  rememberSplash('');
  location.reload();
}

export const exitApp = () => leavePage();
