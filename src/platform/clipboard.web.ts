/** Resolves when the page has the focus, without which a browser refuses its clipboard. */
const focus = () =>
  document.hasFocus()
    ? Promise.resolve()
    : new Promise<void>((resolve) => window.addEventListener('focus', () => resolve(), { once: true }));

export const readClipboard = (): Promise<string> => navigator.clipboard.readText();

/** Waits for the page's focus, so that a copied secret is wiped even when the user has gone to another window. */
export async function writeClipboard(text: string): Promise<void> {
  await focus();
  await navigator.clipboard.writeText(text);
}
