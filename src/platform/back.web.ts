/**
 * The wallet stands on history entries of its own, guards above the one it was opened with. The back button takes the
 * topmost away, which tells the wallet; another is laid at once, but an impatient finger may be faster: the one below is for
 * that. Pages in the wallet's browser leave entries between them.
 */
interface Guard {
  /** The place in the history of the entry that the wallet was opened with: a reload keeps it. */
  openedAt: number;
}
const GUARDS = 2;

let guard: Guard | undefined;
/** Of the history, when the last guard was laid on top. */
let length = 0;

/** The button tells the wallet again, and not a page that has laid an entry of its own over the last guard. */
export function layGuard(address?: string) {
  guard ??= { openedAt: history.length - 1 };
  const below = Math.min(history.state?.count ?? 0, GUARDS - 1);
  for (let count = below + 1; count <= GUARDS; count++) history.pushState({ ...guard, count }, '', address);
  length = history.length;
}

export const isGuardCovered = () => history.length !== length;

/** The listener answers whether it took the key; otherwise the wallet is left. Answers the function that ends it. */
export function onBack(listener: () => boolean): () => void {
  const report = () => {
    // The entry below keeps the link that started the wallet: it must not come back with the next reload.
    layGuard('/');
    if (!listener()) leavePage();
  };
  guard ??= history.state ?? undefined;
  if (!guard) layGuard();
  window.addEventListener('popstate', report);
  return () => window.removeEventListener('popstate', report);
}

/** To the page before the wallet; nothing happens when there is none. */
export const leavePage = () => history.go((guard?.openedAt ?? 1) - history.length);
