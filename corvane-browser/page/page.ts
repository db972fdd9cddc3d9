/**
 * Reports the page's URL, title and pictures to the web view that shows the page. If the wallet itself runs in a web
 * browser, the page is in an iframe. Then this script also asks the web view to open windows and to go back and
 * forward.
 */
import { isFramed, listen, say } from './wire';

interface NavigationEntryChange extends Event {
  navigationType: string | null;
}
interface NavigateEvent extends Event {
  destination: { url: string };
  formData: FormData | null;
  downloadRequest: string | null;
}
interface Navigation extends EventTarget {
  activation?: { navigationType: string };
}

const { navigation } = window as { navigation?: Navigation };
const greet = (isStep: boolean) => say({ type: 'hello', url: location.href, isStep });

const contentOf = (...names: string[]) =>
  names
    .flatMap((name) => [
      ...document.querySelectorAll<HTMLMetaElement>(`meta[name="${name}"], meta[property="${name}"]`),
    ])
    .map(({ content }) => content);

const absoluteUrls = (url: string) => {
  try {
    return [new URL(url, document.baseURI).href];
  } catch {
    return [];
  }
};

function describe() {
  const icons = [...document.querySelectorAll<HTMLLinkElement>('link[rel~="icon"], link[rel="apple-touch-icon"]')];
  say({
    type: 'about',
    title: document.title,
    description: contentOf('description', 'og:description')[0] ?? '',
    images: contentOf('og:image', 'twitter:image').flatMap(absoluteUrls),
    favicons: icons.map(({ href }) => href).filter((href) => typeof href === 'string'),
  });
}

/**
 * Functions that delete a site's data. Each runs separately, because browsers deny some iframes access to cookies or
 * other storage, and one error must not stop the remaining deletions.
 */
const DELETIONS = [
  () => localStorage.clear(),
  () => sessionStorage.clear(),
  () => {
    for (const cookie of document.cookie.split('; ')) {
      // biome-ignore lint/suspicious/noDocumentCookie: every browser has this one.
      document.cookie = `${cookie.split('=')[0]}=; path=/; max-age=0`;
    }
  },
  async () => Promise.all((await caches.keys()).map((name) => caches.delete(name))),
  async () => {
    for (const { name } of await indexedDB.databases()) if (name) indexedDB.deleteDatabase(name);
  },
];

async function forget() {
  for (const clear of DELETIONS)
    await Promise.resolve()
      .then(clear)
      .catch(() => {});
}

let isConsoleForwarded = false;

function forwardConsole() {
  if (isConsoleForwarded) return;
  isConsoleForwarded = true;
  for (const level of ['log', 'info', 'warn', 'error'] as const) {
    const write = console[level];
    console[level] = (...values: unknown[]) => {
      write(...values);
      say({ type: 'console', value: values.map(String).join(' ') });
    };
  }
}

/**
 * Replaces the functions that open a window or move through the history, for a page in an iframe. The web view does
 * both instead, because the iframe isn't allowed to open windows and doesn't have the whole history.
 */
function replaceWindow() {
  window.open = (opened) => {
    for (const url of absoluteUrls(String(opened ?? ''))) say({ type: 'open', url });
    return null;
  };
  window.addEventListener('click', (event) => {
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href][target]');
    if (!link || event.defaultPrevented || ['', '_self', '_top', '_parent'].includes(link.target)) return;
    event.preventDefault();
    say({ type: 'open', url: link.href });
  });
  navigation?.addEventListener('navigate', (event) => {
    const { destination, formData, downloadRequest, cancelable } = event as NavigateEvent;
    const { origin, protocol } = new URL(destination.url);
    if (origin === location.origin || formData || downloadRequest !== null || !cancelable) return;
    if (protocol !== 'https:' && protocol !== 'http:') return;
    event.preventDefault();
    say({ type: 'go', url: destination.url });
  });
  history.back = () => say({ type: 'walk', steps: -1 });
  history.forward = () => say({ type: 'walk', steps: 1 });
  history.go = (steps = 0) => (steps ? say({ type: 'walk', steps }) : location.reload());
}

export function reportPage() {
  greet(navigation?.activation?.navigationType === 'push');
  // Greets the wallet and describes the page again when the browser restores the page from its back/forward cache,
  // because the page's scripts don't run again then.
  window.addEventListener('pageshow', ({ persisted }) => {
    if (!persisted) return;
    greet(false);
    describe();
  });
  window.addEventListener('pagehide', () => say({ type: 'bye' }));
  navigation?.addEventListener('currententrychange', (event) => {
    const isStep = (event as NavigationEntryChange).navigationType === 'push';
    say({ type: 'moved', url: location.href, isStep });
  });
  window.addEventListener('load', describe);
  window.close = () => say({ type: 'close' });
  if (isFramed) replaceWindow();
  listen((message) => {
    if (message.type === 'greet') greet(false);
    if (message.type === 'forget') void forget();
    if (message.type === 'welcome' && message.devMode) forwardConsole();
  });
}
