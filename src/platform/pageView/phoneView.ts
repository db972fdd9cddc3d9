/** The logic of the page view on phones. Handles the events of the system's web view and the messages of the page. */
import { randomUUID } from 'expo-crypto';
import { createConversation, type Emit } from './conversation';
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
  emit: Emit;
  introduce(): Introduction;
  /** Creates a new web view, because the process behind the current one has ended. */
  renew(): void;
}

/** Length of a `randomUUID`. */
const KEY_LENGTH = 36;
const MOST_KEYS = 100;

export function createPhoneView({ system, emit, introduce, renew }: Host) {
  let place: PagePlace = { url: '', canGoBack: false, canGoForward: false };
  let isDead = false;
  /**
   * Keys that distinguish the page from the frames in it. Every load that sends a message is given a key, but only the
   * page itself can receive one. The first load that uses its key is therefore the page. Older phones may report the
   * next page as the sender of a message, so each key is valid only for the site that it was given to.
   */
  const keys = new Map<string, string>();
  /**
   * The key and site of the page itself. It is kept apart, so that frames that request many keys can't push it out of
   * the list.
   */
  let inUse = { key: '', origin: '' };

  /**
   * Sends a message to the page. The script checks the origin, because another page may have been loaded meanwhile. No
   * page can change its `location.origin`.
   */
  const send = (message: ViewMessage | { type: 'key'; key: string }, origin: string, load: string) =>
    system()?.injectJavaScript(
      `if(location.origin===${JSON.stringify(origin)}&&window.pelora${load})window.pelora${load}(${JSON.stringify(JSON.stringify(message))});true`,
    );

  const conversation = createConversation({
    send,
    emit,
    introduce,
    place: () => place,
    arrive(url) {
      place = { ...place, url };
    },
    leave: () => conversation.end(),
    // The system's web view does the following by itself.
    go() {},
    walk() {},
    fail() {},
    stop(reason) {
      conversation.end();
      system()?.stopLoading();
      system()?.injectJavaScript('location.replace("about:blank");true');
      emit('onError', { message: reason });
    },
  });

  const handle: CorvaneBrowserHandle = {
    goBack: () => (place.canGoBack ? system()?.goBack() : emit('onHistoryBack', { url: place.url })),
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

  /** Handles the address that the system reports. */
  function reportPlace({ url, canGoBack, canGoForward }: PagePlace) {
    if (url === 'about:blank') return;
    const isSameSite = originOf(url) !== null && originOf(url) === originOf(place.url);
    place = { url, canGoBack, canGoForward };
    // A page of another site has begun. It may be of a kind that runs no scripts, so nothing else would report it.
    // Pages of the same site report themselves.
    if (!isSameSite) {
      // This may also be late news about the previous page, because events of the system and messages of pages arrive
      // independently. If the page is still there, it sends `hello` again.
      conversation.doubt();
      emit('onLoadStart', place);
    }
    emit('onNavigationStateChange', place);
  }

  return {
    handle,
    see: reportPlace,
    introduce: conversation.introduce,
    isAt: (url: string) => place.url === url,
    /** Handles a message of the page. A page can send anything, and phones pass it on unchecked. */
    receive(text: unknown, sender: unknown) {
      const origin = originOf(sender);
      if (!origin || typeof text !== 'string') return;
      if (/^\d{1,40}$/.test(text)) {
        if (!conversation.count()) return;
        const [oldest] = keys.keys();
        if (oldest && keys.size === MOST_KEYS) keys.delete(oldest);
        const key = randomUUID();
        keys.set(key, origin);
        send({ type: 'key', key }, origin, text);
        return;
      }
      const key = text.slice(0, KEY_LENGTH);
      if (keys.get(key) === origin) {
        inUse = { key, origin };
        keys.clear();
      }
      if (inUse.key === key && inUse.origin === origin) conversation.receive(text.slice(KEY_LENGTH), origin);
    },
    end(native: PagePlace) {
      if (native.url !== place.url) reportPlace(native);
      else place = { ...place, canGoBack: native.canGoBack, canGoForward: native.canGoForward };
      emit('onLoadEnd', place);
    },
    fail(message: string, type?: string) {
      conversation.end();
      emit('onError', { type, message });
    },
    die() {
      isDead = true;
      conversation.end();
      emit('onError', { message: 'The page has stopped.' });
    },
    openWindow(url: string) {
      if (originOf(url)) emit('onOpenNewTab', { url });
    },
    /** Makes this the page view whose cache and data `RNCorvaneBrowser` deletes. Returns a function that ends this. */
    listen() {
      const own = { clearCache: () => system()?.clearCache?.(true), forget: conversation.forget };
      shownPage.current = own;
      return () => {
        if (shownPage.current === own) shownPage.current = null;
      };
    },
  };
}
