/**
 * The page stands on a history entry of its own above the one it was opened with. The back button takes that entry
 * away, which tells the wallet; it is laid down again at once.
 */
const GUARD = 'pelora-back-guard';

const layGuard = (address?: string) => {
  if (history.state !== GUARD) history.pushState(GUARD, '', address);
};

export function onBack(listener: () => boolean): () => void {
  const report = () => {
    // The entry below keeps the link that started the wallet: it must not come back with the next reload.
    layGuard('/');
    if (!listener()) leavePage();
  };
  layGuard();
  window.addEventListener('popstate', report);
  return () => window.removeEventListener('popstate', report);
}

/** To the page before the wallet; nothing happens when there is none. */
export const leavePage = () => history.go(-2);
