/** In a browser, the page itself contains the first screen and shows it before the app is loaded (public/splash.js). */
const REMEMBERED = 'pelora-splash';

export const keepSplash = async () => true;

/**
 * Removes the splash screen, then repeats the keys and taps that it received meanwhile, for the real screen below.
 * Buttons are found by their test ids.
 */
export async function hideSplash() {
  const splash = document.getElementById('splash') as (HTMLElement & { taken?: string[] }) | null;
  splash?.remove();
  for (const input of splash?.taken ?? []) {
    const button = document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(input)}"]`);
    if (button) button.click();
    else window.dispatchEvent(new KeyboardEvent('keydown', { key: input }));
    // Waits until the effect of this input is drawn.
    await null;
  }
}

export function rememberSplash(name: string) {
  try {
    localStorage.setItem(REMEMBERED, name);
  } catch {
    // The disk is full: the next start shows the same splash screen as this one.
  }
}
