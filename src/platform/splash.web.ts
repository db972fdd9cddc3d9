/**
 * The splash screen in a browser. The HTML page contains a static copy of the wallet's first screen, and shows it until
 * the app is loaded (see public/splash.js).
 */
const REMEMBERED = 'pelora-splash';

export const keepSplash = async () => true;

/**
 * Removes the splash screen. Then repeats the keys and taps that the user has already entered on it, so that the real
 * screen receives them. `taken` contains keys and the test ids of buttons.
 */
export async function hideSplash() {
  const splash = document.getElementById('splash') as (HTMLElement & { taken?: string[] }) | null;
  splash?.remove();
  for (const input of splash?.taken ?? []) {
    const button = document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(input)}"]`);
    if (button) button.click();
    else window.dispatchEvent(new KeyboardEvent('keydown', { key: input }));
    // Waits until the wallet has handled this input and updated the screen.
    await null;
  }
}

export function rememberSplash(name: string) {
  try {
    localStorage.setItem(REMEMBERED, name);
  } catch {
    // The disk is full. The next start shows the same splash screen as this one.
  }
}
