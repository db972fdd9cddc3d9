/** Resolves when the page has the focus. Browsers don't let a page without the focus use the clipboard. */
const focus = () =>
  document.hasFocus()
    ? Promise.resolve()
    : new Promise<void>((resolve) => window.addEventListener('focus', () => resolve(), { once: true }));

export const readClipboard = (): Promise<string> => navigator.clipboard.readText();

/**
 * Copies a text, as soon as the page has the focus. The wallet overwrites a copied secret after a while. Without
 * waiting, that would fail if the user is in another window at that moment.
 */
export async function writeClipboard(text: string): Promise<void> {
  await focus();
  await navigator.clipboard.writeText(text);
}

/**
 * Whether the page may read the clipboard without asking the user. Browsers that don't support this permission ask each
 * time, so the result is false for them.
 */
const mayRead = () =>
  navigator.permissions.query({ name: 'clipboard-read' as PermissionName }).then(
    ({ state }) => state === 'granted',
    () => false,
  );

/** Returns the clipboard's text if that is possible without asking the user, otherwise null. */
export async function readClipboardUnasked(): Promise<string | null> {
  if (!(await mayRead())) return null;
  await focus();
  return readClipboard();
}

/**
 * Copies a secret. Resolves to false, because browsers never delete it from the clipboard: the caller has to do that.
 */
export async function writeSecretToClipboard(secret: string, _lifetime: number): Promise<boolean> {
  await writeClipboard(secret);
  return false;
}

/**
 * Calls the listener with the clipboard's text. Browsers don't report changes of the clipboard, so the text is read
 * when the user copies something on this page or returns to the page. Does nothing if reading isn't possible without
 * asking the user.
 */
export function onClipboardChange(listener: (text: string | null) => void): () => void {
  async function read() {
    if (await mayRead()) listener(await readClipboard());
  }
  const report = () => {
    read().catch(() => {});
  };
  report();
  window.addEventListener('focus', report);
  document.addEventListener('copy', report);
  return () => {
    window.removeEventListener('focus', report);
    document.removeEventListener('copy', report);
  };
}
