/** Resolves when the page has the focus, without which a browser refuses its clipboard. */
const focus = () =>
  document.hasFocus()
    ? Promise.resolve()
    : new Promise<void>((resolve) => window.addEventListener('focus', () => resolve(), { once: true }));

export const readClipboard = (): Promise<string> => navigator.clipboard.readText();

/**
 * Copies a text as soon as the page has the focus. So a copied secret is wiped even if the user has gone to another
 * window meanwhile.
 */
export async function writeClipboard(text: string): Promise<void> {
  await focus();
  await navigator.clipboard.writeText(text);
}

/**
 * Whether the page may read the clipboard without asking the user. Browsers that don't know this permission ask every
 * time.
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

/** Copies a secret. Resolves to false because browsers never wipe it by themselves. */
export async function writeSecretToClipboard(secret: string, _lifetime: number): Promise<boolean> {
  await writeClipboard(secret);
  return false;
}

/**
 * Browsers don't report changes of the clipboard. So its text is read when the user copies something here or comes back
 * to the page.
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
