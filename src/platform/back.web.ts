/**
 * Lets the wallet handle the browser's back button. The wallet adds history entries of its own, called guards, above
 * the entry that it was opened with. The back button removes the topmost guard; the wallet is notified and adds a new
 * one at once. The second guard is for users who press the button again before that. Pages in the wallet's browser add
 * entries between the guards.
 */
interface Guard {
  /**
   * Position in the history of the entry that the wallet was opened with. The guards hold it, so that it survives a
   * reload.
   */
  openedAt: number;
}
const GUARDS = 2;

let guard: Guard | undefined;
/** Length of the history when the last guard was added. */
let length = 0;

/**
 * Adds the wallet's own history entries (guards) that are missing on top of the history. So the next press of the back
 * button reaches the wallet, and not a page that has added an entry above them.
 */
export function layGuard(address?: string) {
  guard ??= { openedAt: history.length - 1 };
  const below = Math.min(history.state?.count ?? 0, GUARDS - 1);
  for (let count = below + 1; count <= GUARDS; count++) history.pushState({ ...guard, count }, '', address);
  length = history.length;
}

export const isGuardCovered = () => history.length !== length;

/**
 * The listener returns whether it handled the button. If not, the browser leaves the wallet. Returns a function that
 * removes the listener.
 */
export function onBack(listener: () => boolean): () => void {
  const report = () => {
    // Changes the address, because the entry below still has the link that opened the wallet: the next reload would
    // open that link again.
    layGuard('/');
    if (!listener()) leavePage();
  };
  guard ??= history.state ?? undefined;
  if (!guard) layGuard();
  window.addEventListener('popstate', report);
  return () => window.removeEventListener('popstate', report);
}

/** Goes to the page before the wallet. Does nothing if there is none. */
export const leavePage = () => history.go((guard?.openedAt ?? 1) - history.length);
