/**
 * Runs in every page that the wallet's browser shows. Usually runs before the page's own scripts, but some phones start
 * this script later.
 */
import { tameDialogs } from './dialogs';
import { offerEthereum } from './ethereum';
import { reportPage } from './page';
import { offerTron } from './tron';
import { isFramed, isShownByWallet } from './wire';

/** Marks a page in which this script has run, because some phones run it twice. */
const MARK = Symbol.for('app.pelora.wallet');

if (isShownByWallet && !(MARK in window)) {
  Object.defineProperty(window, MARK, { value: true });
  reportPage();
  // If the wallet itself runs in a web browser, the page is in an iframe that can't open dialogs, so there are none to
  // restrict.
  if (!isFramed) tameDialogs();
  offerEthereum();
  offerTron();
}
