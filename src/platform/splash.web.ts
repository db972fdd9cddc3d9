/** The page holds what the wallet begins with, and shows it on its own (public/splash.js). */
const REMEMBERED = 'pelora-splash';

export const keepSplash = async () => true;

/** The keys that were typed meanwhile were meant for what stands there now. */
export function hideSplash() {
  const splash = document.getElementById('splash') as (HTMLElement & { typed?: string[] }) | null;
  splash?.remove();
  for (const key of splash?.typed ?? []) window.dispatchEvent(new KeyboardEvent('keydown', { key }));
}

export function rememberSplash(name: string) {
  try {
    localStorage.setItem(REMEMBERED, name);
  } catch {
    // The disk is full: the next start shows what this one did.
  }
}
