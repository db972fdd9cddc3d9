/**
 * Restricts a page's `alert`, `confirm` and `prompt`. Phones draw these dialogs above everything, even above the card
 * that asks for the PIN, and an iPhone doesn't show which site they come from. A page could use them to pose as the
 * wallet and ask for the PIN. So each dialog names its site, none opens while the wallet is asking the user something,
 * and a page can open only a few in a row.
 */
import { isAsking } from './wire';

const MOST_DIALOGS = 3;
/** After this many milliseconds without a dialog, the page may open `MOST_DIALOGS` dialogs again. */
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
