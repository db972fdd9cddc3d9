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

/** Some browsers don't even know the question: they ask their user each time. */
const mayRead = () =>
  navigator.permissions.query({ name: 'clipboard-read' as PermissionName }).then(
    ({ state }) => state === 'granted',
    () => false,
  );

/** The same where nobody is asked for it, else null. */
export async function readClipboardUnasked(): Promise<string | null> {
  if (!(await mayRead())) return null;
  await focus();
  return readClipboard();
}

/** Answers whether the system itself wipes it after these milliseconds. */
export async function writeSecretToClipboard(secret: string, _lifetime: number): Promise<boolean> {
  await writeClipboard(secret);
  return false;
}

/** A browser tells of no change: the text is read when the user copies something here or comes back to the page. */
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
