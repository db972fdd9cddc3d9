/** The logic of the page view on phones. Handles the events of the phone's web view and the messages from the page. */
import { randomUUID } from 'expo-crypto';
import { createConversation, type Emit } from './conversation';
import { originOf } from './messageShapes';
import type { Introduction, ViewMessage } from './protocol';
import { shownPage } from './shownPage';
import type { CorvaneBrowserHandle, PagePlace } from './types';
import { isUrl, withScheme } from './urls';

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
  isAndroid: boolean;
  system(): SystemView | null;
  emit: Emit;
  /** Hides the web view, or shows it again. */
  setHidden(isHidden: boolean): void;
  introduce(): Introduction;
  /** Creates a new web view, because the system has ended the process of the current one. */
  renew(): void;
}

/** Number of characters in a UUID. */
const KEY_LENGTH = 36;
const MOST_KEYS = 100;

/** Whether a URL that the web view reports is that of the empty page, which it shows if it has nothing to load. */
const isEmptyPage = (url: string) => originOf(url) === null;

/** The events after which the wallet shows the URL of `place`, or an error in place of the page. */
const PLACE_EVENTS: readonly string[] = ['onLoadStart', 'onLoadEnd', 'onNavigationStateChange', 'onError'];

export function createPhoneView({ isAndroid, system, setHidden, introduce, renew, ...host }: Host) {
  let place: PagePlace = { url: '', canGoBack: false, canGoForward: false };
  /** The URL that the wallet has opened. Undefined once a page has begun to load. */
  let openedUrl: string | undefined;
  /**
   * The URL of what the web view shows. After a failed load, Android shows an error page under the failed URL, but an
   * iPhone still shows the previous page.
   */
  let systemUrl = '';
  let isDead = false;
  /**
   * Keys that distinguish the page from the iframes inside it. Both can send messages, and each page load that asks for
   * a key is sent one. But the answer is a script that runs only in the page itself, so iframes never receive their
   * keys. The first sender that uses its key is therefore the page.
   *
   * The value of each entry is the origin that the key was made for. The key is invalid with any other origin, because
   * older phones may report the next page as the sender of a message from the previous one.
   */
  const keys = new Map<string, string>();
  /**
   * Key and origin of the page itself. Stored separately from `keys`, so that iframes can't displace this key by
   * requesting many others.
   */
  let inUse = { key: '', origin: '' };

  /** Hides the web view while it shows a page of another site than that of `url`, which the wallet shows as its URL. */
  function hideOtherSite(url: string) {
    const shown = originOf(systemUrl);
    setHidden(shown !== null && shown !== originOf(url));
  }

  const emit: Emit = (name, payload) => {
    if (name === 'onLoadStart') openedUrl = undefined;
    if (PLACE_EVENTS.includes(name)) hideOtherSite(place.url);
    host.emit(name, payload);
  };

  /**
   * Sends a message to the page by running a script in the web view. The script first checks `location.origin`, which
   * no page can fake, because another page may have been loaded in the meantime.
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
      // An iPhone reports a page only when it has loaded completely, and doesn't report URLs that the page itself sets.
      if (!isAndroid) systemUrl = url;
    },
    leave: () => conversation.end(),
    // The phone's web view handles navigation and load errors itself, so the next three functions do nothing.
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
      if (!isDead) return system()?.reload();
      isDead = false;
      systemUrl = '';
      renew();
    },
    stopLoading: () => system()?.stopLoading(),
    postMessage: (data) => system()?.postMessage(data),
    postSign: conversation.answer,
    postAction: conversation.answer,
    tellAsking: conversation.tellAsking,
  };

  /** Handles the URL that the web view reports. */
  function reportPlace({ url, canGoBack, canGoForward }: PagePlace) {
    systemUrl = url;
    if (isEmptyPage(url)) return;
    openedUrl = undefined;
    const isSameSite = originOf(url) !== null && originOf(url) === originOf(place.url);
    place = { url, canGoBack, canGoForward };
    // A page of another site has been loaded. `onLoadStart` is called here, because the page may be a document without
    // scripts, such as a PDF, which sends no `hello`. On the same site, the next page's `hello` triggers `onLoadStart`.
    if (!isSameSite) {
      // The report may be late and concern the previous page, because events of the web view and messages from pages
      // arrive independently. If the current page is still there, it sends `hello` again.
      conversation.doubt();
      emit('onLoadStart', place);
    }
    emit('onNavigationStateChange', place);
  }

  /** Reports that nothing is loading any more. The web view is still empty if the first URL led to a download. */
  function reportEnd() {
    const url = place.url || openedUrl;
    if (url) emit('onLoadEnd', { ...place, url });
  }

  return {
    handle,
    see: reportPlace,
    introduce: conversation.introduce,
    /**
     * Called when the wallet opens a URL. The wallet then shows this URL at once. So the page of another site is hidden
     * until the web view reports what it shows. That may still be the same page, for example after a download.
     */
    open(url: string, visit: number) {
      openedUrl = withScheme(url);
      hideOtherSite(openedUrl);
      if (!isUrl(url)) {
        // The web view gets an empty page, because no page can have this URL.
        conversation.end();
        place = { ...place, url };
      } else if (isDead || (visit > 0 && openedUrl === systemUrl)) {
        // A dead web view loads nothing, and a live one ignores a source whose URL is already shown.
        handle.reload();
      }
    },
    /**
     * Handles a message from the web view. The message may come from any iframe and contain anything, because phones
     * don't check it.
     */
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
    /**
     * Handles the end of a load. On Android, loads that failed or led to a download end with this event, too. Their URL
     * must not be shown, because the previous page is still there. So on Android, `see` must have reported it before.
     */
    end(native: PagePlace) {
      if (!isAndroid) systemUrl = native.url;
      if (native.url === systemUrl && native.url !== place.url && !isEmptyPage(native.url)) reportPlace(native);
      else place = { ...place, canGoBack: native.canGoBack, canGoForward: native.canGoForward };
      reportEnd();
    },
    /** Handles a failed load. */
    fail({ url }: PagePlace, message: string, type?: string) {
      conversation.end();
      // iPhones may report the URL of the previous page, which `openedUrl` corrects. Android reports the failed URL,
      // which is another one if the opened URL was redirected.
      place = { ...place, url: (!isAndroid && openedUrl) || url };
      if (isAndroid) systemUrl = place.url;
      emit('onError', { type, message });
      reportEnd();
    },
    /** Called when the web view has ignored a download or refused a URL. The previous page is still there. */
    ignoreLoad() {
      reportEnd();
      openedUrl = undefined;
    },
    die() {
      isDead = true;
      conversation.end();
      // Going back would do nothing: a dead web view doesn't react, and the new one that replaces it has no history.
      place = { ...place, canGoBack: false, canGoForward: false };
      emit('onError', { message: 'The page has stopped.' });
      reportEnd();
    },
    openWindow(url: string) {
      if (originOf(url)) emit('onOpenNewTab', { url });
    },
    /**
     * Registers this page view in `shownPage`, so that `RNCorvaneBrowser` can delete its cache and data. Returns a
     * function that removes it again.
     */
    listen() {
      const own = { clearCache: () => system()?.clearCache?.(true), forget: conversation.forget };
      shownPage.current = own;
      return () => {
        if (shownPage.current === own) shownPage.current = null;
      };
    },
  };
}
