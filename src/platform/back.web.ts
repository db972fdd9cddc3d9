/**
 * The wallet stands on a history entry of its own, a guard above the one it was opened with. The back button takes the
 * guard away, which tells the wallet; another is laid at once. Pages in the wallet's browser leave entries between them.
 */
interface Guard {
  /** The place in the history of the entry that the wallet was opened with: a reload keeps it. */
  openedAt: number;
}

let guard: Guard | undefined;
/** Of the history, when the last guard was laid on top. */
let length = 0;

/** The button tells the wallet again, and not a page that has laid an entry of its own over the last guard. */
export function layGuard(address?: string) {
  guard ??= { openedAt: history.length - 1 };
  history.pushState(guard, '', address);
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
