/**
 * Lets the wallet handle the browser's back button. For this, the wallet adds two entries of its own to the browser's
 * history, called guards, above the entry with which it was opened. The back button removes the upper guard. The
 * browser then notifies the wallet, which immediately adds a new guard. The lower guard is needed if the user presses
 * the button again before that. Web pages that are open in the wallet's browser can add history entries above the
 * guards.
 */
interface Guard {
  /**
   * Position in the browser's history of the entry with which the wallet was opened. Each guard stores this position,
   * so that it is still known after the page is reloaded.
   */
  openedAt: number;
}
const GUARDS = 2;

let guard: Guard | undefined;
/**
 * Length of the browser's history when the last guard was added. If the history is longer now, a web page has added
 * entries above the guards.
 */
let length = 0;

/**
 * Adds the missing guards, so that there are two at the top of the browser's history. Then the next press of the back
 * button reaches the wallet, and not a web page that has added entries above the old guards.
 */
export function layGuard(address?: string) {
  guard ??= { openedAt: history.length - 1 };
  const below = Math.min(history.state?.count ?? 0, GUARDS - 1);
  for (let count = below + 1; count <= GUARDS; count++) history.pushState({ ...guard, count }, '', address);
  length = history.length;
}

export const isGuardCovered = () => history.length !== length;

/**
 * Calls the listener when the user presses the browser's back button. The listener returns whether it has handled the
 * button. If not, the browser leaves the wallet. Returns a function that removes the listener.
 */
export function onBack(listener: () => boolean): () => void {
  const report = () => {
    // Also changes the URL to `/`. The entry below the guards still has the URL of the link that opened the wallet.
    // With this URL, reloading the page would open the link again.
    layGuard('/');
    if (!listener()) leavePage();
  };
  guard ??= history.state ?? undefined;
  if (!guard) layGuard();
  window.addEventListener('popstate', report);
  return () => window.removeEventListener('popstate', report);
}

/** Returns to the page that was open before the wallet. Does nothing if there is none. */
export const leavePage = () => history.go((guard?.openedAt ?? 1) - history.length);
