/** What the phones' page view does with what the system and the page tell it. */
import { randomUUID } from 'expo-crypto';
import { createConversation, type Tell } from './conversation';
import { originOf } from './messageShapes';
import type { Introduction, ViewMessage } from './protocol';
import { shownPage } from './shownPage';
import type { CorvaneBrowserHandle, PagePlace } from './types';

interface SystemView {
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
  injectJavaScript(code: string): void;
  postMessage(data: string): void;
  clearCache?(includeDiskFiles: boolean): void;
}

interface Host {
  system(): SystemView | null;
  tell: Tell;
  introduce(): Introduction;
  /** Makes a new system view: the process behind this one has ended. */
  renew(): void;
}

/** Of `randomUUID`. */
const KEY_LENGTH = 36;
const MOST_KEYS = 100;

export function createPhoneView({ system, tell, introduce, renew }: Host) {
  let place: PagePlace = { url: '', canGoBack: false, canGoForward: false };
  let isDead = false;
  /**
   * Each load that speaks up gets a key, which only the page itself can hear; the load that uses its key first is it. Older
   * phones take the page that is coming for the sender, so a key is good for the site that it was given to.
   */
  const keys = new Map<string, string>();
  /** The page's own, and its site: frames within it that ask for others can't push this one out. */
  let inUse = { key: '', origin: '' };

  /** Only in a page of that origin: another may have come meanwhile. No page can change where it says it is. */
  const say = (message: ViewMessage | { type: 'key'; key: string }, origin: string, load: string) =>
    system()?.injectJavaScript(
      `if(location.origin===${JSON.stringify(origin)}&&window.pelora${load})window.pelora${load}(${JSON.stringify(JSON.stringify(message))});true`,
    );

  const conversation = createConversation({
    say,
    tell,
    introduce,
    place: () => place,
    arrive(url) {
      place = { ...place, url };
    },
    leave: () => conversation.end(),
    // The system does these by itself.
    go() {},
    walk() {},
    fail() {},
    stop(reason) {
      conversation.end();
      system()?.stopLoading();
      system()?.injectJavaScript('location.replace("about:blank");true');
      tell('onError', { message: reason });
    },
  });

  const handle: CorvaneBrowserHandle = {
    goBack: () => (place.canGoBack ? system()?.goBack() : tell('onHistoryBack', { url: place.url })),
    goForward: () => system()?.goForward(),
    reload() {
      if (isDead) renew();
      else system()?.reload();
      isDead = false;
    },
    stopLoading: () => system()?.stopLoading(),
    postMessage: (data) => system()?.postMessage(data),
    postSign: conversation.answer,
    postAction: conversation.answer,
    tellAsking: conversation.tellAsking,
  };

  /** Where the system says it is. */
  function see({ url, canGoBack, canGoForward }: PagePlace) {
    if (url === 'about:blank') return;
    const isSameSite = originOf(url) !== null && originOf(url) === originOf(place.url);
    place = { url, canGoBack, canGoForward };
    // A page of another site begins, of a kind that runs no scripts perhaps. One of the same site says so by itself.
    if (!isSameSite) {
      // Unless this is late news of the page before: the system and the pages tell theirs on two roads.
      conversation.doubt();
      tell('onLoadStart', place);
    }
    tell('onNavigationStateChange', place);
  }

  return {
    handle,
    see,
    introduce: conversation.introduce,
    isAt: (url: string) => place.url === url,
    /** A page may have written anything, and phones hand it on as it is. */
    hear(text: unknown, sender: unknown) {
      const origin = originOf(sender);
      if (!origin || typeof text !== 'string') return;
      if (/^\d{1,40}$/.test(text)) {
        if (!conversation.count()) return;
        const [oldest] = keys.keys();
        if (oldest && keys.size === MOST_KEYS) keys.delete(oldest);
        const key = randomUUID();
        keys.set(key, origin);
        say({ type: 'key', key }, origin, text);
        return;
      }
      const key = text.slice(0, KEY_LENGTH);
      if (keys.get(key) === origin) {
        inUse = { key, origin };
        keys.clear();
      }
      if (inUse.key === key && inUse.origin === origin) conversation.hear(text.slice(KEY_LENGTH), origin);
    },
    end(native: PagePlace) {
      if (native.url !== place.url) see(native);
      else place = { ...place, canGoBack: native.canGoBack, canGoForward: native.canGoForward };
      tell('onLoadEnd', place);
    },
    fail(message: string, type?: string) {
      conversation.end();
      tell('onError', { type, message });
    },
    die() {
      isDead = true;
      conversation.end();
      tell('onError', { message: 'The page has stopped.' });
    },
    openWindow(url: string) {
      if (originOf(url)) tell('onOpenNewTab', { url });
    },
    /** Answers the function that ends it. */
    listen() {
      const own = { clearCache: () => system()?.clearCache?.(true), forget: conversation.forget };
      shownPage.current = own;
      return () => {
        if (shownPage.current === own) shownPage.current = null;
      };
    },
  };
}
