/** Runs in every page that the wallet's browser shows, before the page's own scripts where the system lets it. */
import { tameDialogs } from './dialogs';
import { offerEthereum } from './ethereum';
import { tellAboutPage } from './page';
import { offerTron } from './tron';
import { isFramed, isShownByWallet } from './wire';

/** A phone may run the scripts twice in one page. */
const MARK = Symbol.for('app.pelora.wallet');

if (isShownByWallet && !(MARK in window)) {
  Object.defineProperty(window, MARK, { value: true });
  tellAboutPage();
  // Frames open none.
  if (!isFramed) tameDialogs();
  offerEthereum();
  offerTron();
}
