/**
 * On phones a page's own dialogs stand above everything, also above the card that asks for the PIN, and an iPhone doesn't
 * say whose they are. So they name the site, wait for no answer while the wallet is asking, and come to an end.
 */
import { isAsking } from './wire';

const MOST_DIALOGS = 3;
/** Milliseconds without any, after which others may come. */
const QUIET_TIME = 10_000;

export function tameDialogs() {
  let count = 0;
  let lastAt = 0;
  for (const name of ['alert', 'confirm', 'prompt'] as const) {
    const show = window[name].bind(window);
    const dismissed = name === 'confirm' ? false : name === 'prompt' ? null : undefined;
    const ask = (text: unknown = '', proposal?: string) => {
      if (Date.now() - lastAt > QUIET_TIME) count = 0;
      if (isAsking() || count === MOST_DIALOGS) return dismissed;
      count += 1;
      const answer = show(`${location.host}:\n\n${text}`, proposal);
      lastAt = Date.now();
      return answer;
    };
    Object.assign(window, { [name]: ask });
  }
}
