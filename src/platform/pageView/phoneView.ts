/**
 * The logic of the page view on phones. Handles the events of the phone's web view and the messages from the page.
 *
 * Two values determine what the user sees: `shown`, which is what the web view contains, and `asked`, which is the URL
 * that the wallet shows instead while this URL is loading, or when its load is over without a page: it failed or was
 * stopped, or no page can have the URL.
 *
 * | `shown`                  | `asked` | the user sees                                  | Back leads to           |
 * | ------------------------ | ------- | ---------------------------------------------- | ----------------------- |
 * | a page                   | -       | the page                                       | the page before         |
 * | a page                   | loading | a waiting sign, or the page if its site is the | that page, without a    |
 * |                          |         | same                                           | request                 |
 * | a page                   | over    | the wallet's error                             | that page, without a    |
 * |                          |         |                                                | request                 |
 * | Android's own error page | -       | the wallet's error                             | the page before, if any |
 * | an error page or nothing | loading | a waiting sign                                 | the page before, if any |
 * | an error page or nothing | over    | the wallet's error                             | the page before, if any |
 */
import { randomUUID } from 'expo-crypto';
import { createConversation, type Emit } from './conversation';
import { originOf } from './messageShapes';
import type { Introduction, ViewMessage } from './protocol';
import { shownPage } from './shownPage';
import type { CorvaneBrowserHandle, PagePlace } from './types';
import { isSameUrl, isUrl, withScheme } from './urls';

interface SystemView {
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
  injectJavaScript(code: string): void;
  postMessage(data: string): void;
  clearCache?(includeDiskFiles: boolean): void;
}

/** `loading` is true if the web view is loading something. */
type WebViewEvent = PagePlace & { loading?: boolean };

/** What the user sees of the web view: its page, a waiting sign, or nothing, because the wallet's error covers it. */
export type Sight = 'page' | 'waiting' | 'nothing';

interface Host {
  isAndroid: boolean;
  system(): SystemView | null;
  emit: Emit;
  setSight(sight: Sight): void;
  /**
   * Removes the signs that something is loading. Called when a load leads to no page, because an iPhone then reports no
   * further progress.
   */
  endProgress(): void;
  introduce(): Introduction;
  /** Loads a URL in the web view, even if the web view is loading this URL already. */
  load(url: string): void;
  /** Removes the web view, because the system has ended its process. The next load creates another one. */
  unload(): void;
}

/** Number of characters in a UUID. */
const KEY_LENGTH = 36;
const MOST_KEYS = 100;
/** The progress of a load whose site hasn't answered yet. */
const REQUESTED = 0.1;

const NO_HISTORY = { canGoBack: false, canGoForward: false };

const isSameSite = (one: string, other = '') => originOf(one) !== null && originOf(one) === originOf(other);

/**
 * Returns the URL that the wallet shows for the page that the web view reports. A `blob:` document belongs to the site
 * that has created it. Returns undefined if the page is empty or of an unknown site. Such a page is never visible.
 */
const urlOfPage = (url: string) => (originOf(url) ? url : (originOf(url.replace(/^blob:/, '')) ?? undefined));

export function createPhoneView({ isAndroid, system, emit, setSight, endProgress, introduce, load, unload }: Host) {
  /** What the web view contains. `isError` is true if this is Android's own error page. */
  let shown: { url: string; isError: boolean } | undefined;
  let asked: { url: string; state: 'loading' | 'failed' | 'over' } | undefined;
  /** Whether the web view itself can go back and forward, and whether it is loading something. */
  let state: Omit<WebViewEvent, 'url'> = NO_HISTORY;
  /**
   * The URL that an iPhone has begun to load last. While it loads, the iPhone reports this URL as that of the page. If it
   * fails, the iPhone reports the URL of the page instead. An iframe that shows the page itself counts as the page here,
   * so nothing may become visible because of this URL.
   */
  let begunUrl = '';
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

  const isPage = () => shown !== undefined && !shown.isError;
  const isShown = (url: string) => shown !== undefined && isSameUrl(url, shown.url);
  const isLoading = () => asked?.state === 'loading';

  const place = (): PagePlace => ({
    url: (asked ?? shown)?.url ?? '',
    canGoForward: state.canGoForward,
    canGoBack: state.canGoBack || (asked !== undefined && isPage()),
  });

  function sight(): Sight {
    if (isPage() && (!asked || (isLoading() && isSameSite(asked.url, shown?.url)))) return 'page';
    return isLoading() ? 'waiting' : 'nothing';
  }

  function become(nextShown: typeof shown, nextAsked: typeof asked) {
    shown = nextShown;
    asked = nextAsked;
    setSight(sight());
  }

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
    place,
    isLoaded: () => state.loading === false,
    isHeard: () => (!asked || isLoading()) && isSameSite(inUse.origin, place().url),
    arrive(url) {
      // Android reports every URL itself. An iPhone reports a page only when it has loaded completely.
      if (!isAndroid) contain(url);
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
      become(undefined, { url: place().url, state: 'over' });
      emit('onError', { message: reason });
    },
  });

  /**
   * Opens a URL. The URL that is shown already is reloaded. Its page stays visible meanwhile, and Back leads to the page
   * before it.
   */
  function open(url: string) {
    become(shown, isShown(url) && isPage() ? undefined : { url, state: isUrl(url) ? 'loading' : 'over' });
    if (!isUrl(url)) {
      system()?.stopLoading();
      return emit('onLoadEnd', place());
    }
    if (isShown(url)) system()?.reload();
    // Waits for the end of the current update, in which the wallet stops the load if the site is dangerous.
    else queueMicrotask(() => isLoading() && asked?.url === url && load(url));
    // The requests of the previous page are no longer valid, and the user can go back to it.
    if (shown) emit('onLoadStart', place());
  }

  /** Shows what the web view contains, because the URL that was asked for has led to no page. */
  function showAgain() {
    if (shown) {
      become(shown, undefined);
      emit('onNavigationStateChange', place());
      if (shown.isError) emit('onError', { message: '' });
    } else if (asked) {
      // On an iPhone, there may be a page: it may have opened another app before it has reported itself.
      become(undefined, { url: asked.url, state: isAndroid ? 'over' : 'failed' });
    }
    emit('onLoadEnd', place());
  }

  function walk(command: 'goBack' | 'goForward') {
    if (asked) become(shown, { url: asked.url, state: 'loading' });
    system()?.[command]();
  }

  const handle: CorvaneBrowserHandle = {
    goBack() {
      if (asked && isPage()) {
        system()?.stopLoading();
        endProgress();
        become(shown, undefined);
        emit('onLoadStart', place());
        showAgain();
      } else if (state.canGoBack) walk('goBack');
      else emit('onHistoryBack', { url: place().url });
    },
    goForward: () => walk('goForward'),
    reload: () => open(place().url),
    stopLoading() {
      system()?.stopLoading();
      if (!asked || !isLoading()) return;
      become(shown, { url: asked.url, state: 'over' });
      emit('onLoadEnd', place());
    },
    postMessage: (data) => system()?.postMessage(data),
    postSign: conversation.answer,
    postAction: conversation.answer,
    tellAsking: conversation.tellAsking,
  };

  /**
   * Called when the web view contains a page with this URL. It may be the previous page, which has changed its own URL
   * while another one is loading. After a load that was stopped, only the user's next action shows another page. Android
   * reports its own error page like any other page, under the URL that has failed.
   */
  function contain(reported: string) {
    const url = urlOfPage(reported);
    if (!url) return become(undefined, asked ?? { url: place().url, state: 'over' });
    if (!asked || isSameUrl(url, asked.url)) {
      return become({ url, isError: isAndroid && asked?.state === 'failed' }, undefined);
    }
    const isPrevious = isPage() && isSameSite(url, shown?.url);
    become({ url, isError: false }, isPrevious || asked.state === 'over' ? asked : undefined);
  }

  /**
   * Handles the URL that the web view itself reports. If its site is another one, `onLoadStart` is called here, because
   * the page may be a document without scripts, such as a PDF, which sends no `hello`. On the same site, the next page's
   * `hello` triggers `onLoadStart`.
   */
  function report(url: string) {
    const isSamePage = isPage() && isSameSite(url, shown?.url);
    contain(url);
    if (!isSamePage) {
      // The report may be late and concern the previous page, because events of the web view and messages from pages
      // arrive independently. If the current page is still there, it sends `hello` again.
      conversation.doubt();
      if (!asked && isPage()) emit('onLoadStart', place());
    }
    emit('onNavigationStateChange', place());
  }

  return {
    handle,
    introduce: conversation.introduce,
    /**
     * Called when the wallet opens a URL, or the same URL again with another `visit`. The wallet shows the URL at once.
     */
    open: (url: string, _visit: number) => open(withScheme(url)),
    /** Handles each URL of a page that Android reports, as soon as the page begins or changes its URL. */
    see({ url, ...now }: WebViewEvent) {
      state = now;
      report(url);
    },
    /**
     * Handles a message from the web view. The message may come from any iframe and contain anything, because phones
     * don't check it. `now` is the state of the web view when the message was sent. On Android, it may be older than the
     * last event.
     */
    receive(text: unknown, sender: unknown, now = state) {
      if (!isAndroid) state = now;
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
    /** Called when an iPhone begins to load a URL. */
    begin({ url }: PagePlace) {
      begunUrl = url;
    },
    /**
     * Handles the end of a load. Android reports stopped and failed loads like this, too. An iPhone does so whenever a page
     * changes its own URL. If something is loading then, the reported URL may be that of the next page.
     */
    end({ url, ...now }: WebViewEvent) {
      state = now;
      if (!now.loading) endProgress();
      const isCertain = !now.loading || (url !== begunUrl && isSameSite(url, shown?.url));
      if (!isAndroid && isCertain && !isShown(url)) report(url);
      if (!isLoading()) emit('onLoadEnd', place());
      else if (!now.loading && isShown(url)) showAgain();
    },
    /** Handles the progress of a load, with the URL that the web view has meanwhile. */
    advance({ progress, url: reported, ...now }: PagePlace & { progress: number }) {
      const url = urlOfPage(reported) ?? '';
      const isMoved = now.canGoBack !== state.canGoBack || now.canGoForward !== state.canGoForward;
      state = { ...now, loading: progress < 1 };
      if (progress <= REQUESTED) return;
      if (!shown) {
        if (isAndroid && progress === 1 && isLoading()) return showAgain();
      } else if (isSameSite(url, shown.url)) {
        // The URL that was asked for has led back to the previous site, or to no page, but for example to a download.
        if (asked && isLoading() && !isSameUrl(url, asked.url)) {
          shown.url = url;
          return showAgain();
        }
      } else if (!isAndroid) {
        // An iPhone doesn't report that the next page has replaced the previous one, and a malicious page may neither
        // send `hello` nor ever load completely. But then the page's data has arrived.
        become(undefined, asked ?? { url, state: 'loading' });
        emit('onNavigationStateChange', place());
      }
      // A document without scripts sends no `hello`, and the user may want to go back before it has loaded completely.
      if (!isAndroid && isMoved) emit('onNavigationStateChange', place());
      if (progress === 1 && !isLoading()) emit('onLoadEnd', place());
    },
    /** Called when an iPhone has ignored a download or refused a URL. The previous page is still there. */
    ignoreLoad() {
      endProgress();
      if (isLoading()) return showAgain();
      // The page may have been loading, too. An iPhone then doesn't report the end of that.
      emit('onLoadEnd', place());
    },
    /**
     * Handles a failed load. The previous page is still there. Only Android then reports its own error page, unless the
     * site's certificate can't be trusted.
     */
    fail({ url, loading }: WebViewEvent, message: string, type?: string) {
      // The failure is late: another URL is loading already.
      if (loading) return;
      become(shown, { url: isAndroid ? url : (asked?.url ?? begunUrl), state: 'failed' });
      emit('onError', { type, message });
      emit('onLoadEnd', place());
    },
    die() {
      unload();
      conversation.end();
      state = NO_HISTORY;
      become(undefined, { url: place().url, state: 'over' });
      emit('onError', { message: 'The page has stopped.' });
      emit('onLoadEnd', place());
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
