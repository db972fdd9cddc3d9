/** The page holds what the wallet begins with, and shows it on its own (public/splash.js). */
const REMEMBERED = 'pelora-splash';

export const keepSplash = async () => true;

/** What was typed and tapped meanwhile was meant for what stands there now: keys, and buttons by their names. */
export async function hideSplash() {
  const splash = document.getElementById('splash') as (HTMLElement & { taken?: string[] }) | null;
  splash?.remove();
  for (const input of splash?.taken ?? []) {
    const button = document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(input)}"]`);
    if (button) button.click();
    else window.dispatchEvent(new KeyboardEvent('keydown', { key: input }));
    // Until what it changes is drawn.
    await null;
  }
}

export function rememberSplash(name: string) {
  try {
    localStorage.setItem(REMEMBERED, name);
  } catch {
    // The disk is full: the next start shows what this one did.
  }
}
