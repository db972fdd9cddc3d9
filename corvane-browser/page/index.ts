/**
 * Runs in every page that the wallet's browser shows: before the page's own scripts, unless the phone starts it late.
 */
import { tameDialogs } from './dialogs';
import { offerEthereum } from './ethereum';
import { tellAboutPage } from './page';
import { offerTron } from './tron';
import { isFramed, isShownByWallet } from './wire';

/** Marks a page in which this script has run, because some phones run it twice. */
const MARK = Symbol.for('app.pelora.wallet');

if (isShownByWallet && !(MARK in window)) {
  Object.defineProperty(window, MARK, { value: true });
  tellAboutPage();
  // In a browser there are no dialogs to restrict: the page runs in a frame that isn't allowed to open any.
  if (!isFramed) tameDialogs();
  offerEthereum();
  offerTron();
}
