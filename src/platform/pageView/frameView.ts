/**
 * The logic of the page view when the wallet runs in a browser: chooses what the iframe loads, determines the URL of
 * the shown page, and keeps the history of visited pages.
 */
import { isGuardCovered, layGuard } from '../back.web';
import { createConversation, type Emit } from './conversation';
import { iframeUrl, isWrapperPage, pageUrl } from './frames';
import { originOf } from './messageShapes';
import type { Introduction } from './protocol';
import { shownPage } from './shownPage';
import type { CorvaneBrowserHandle } from './types';
import { isUrl, withScheme } from './urls';

/**
 * Loading state of the iframe.
 * - `waiting`: the page hasn't sent `hello` yet, so its URL is unknown and the iframe is hidden.
 * - `loading`: the page has sent `hello` and is still loading.
 * - `done`: the page is loaded.
 * - `failed`: the page couldn't be loaded or was stopped.
 */
export type Phase = 'waiting' | 'loading' | 'done' | 'failed';

interface Host {
  frame(): HTMLIFrameElement | null;
  /** Replaces the iframe with a new one that loads this URL. Removes the iframe if the URL is empty. */
  show(url: string): void;
  setPhase(phase: Phase): void;
  emit: Emit;
  introduce(): Introduction;
}

/** Milliseconds to wait for the page's `hello` message. Without one, the page counts as failed. */
const HELLO_TIME = 1500;
const MOST_VISITS = 50;
const BLANK = 'about:blank';

/**
 * Whether the user has just tapped or typed, and so has probably caused this navigation. A page that navigates
 * automatically gets no history entry of its own: going back to such a page would only lead forward again.
 */
const isCausedByUser = () => navigator.userActivation?.isActive ?? true;

export function createFrameView({ frame, show, setPhase, emit, introduce }: Host) {
  /** The iframe that is being replaced. Until it is removed, it may still send messages, which are ignored. */
  let replacedFrame: HTMLIFrameElement | null = null;
  let lastOpened: { url: string; visit: number } | undefined;
  let visits: string[] = [];
  let at = -1;
  /**
   * Whether a page may have added an entry to the browser's history above the wallet's own entry, the guard (see
   * `back.web.ts`).
   */
  let isCovered = false;
  /** Whether no page in the current iframe has sent `hello` yet. */
  let isNewIframe = true;
  let hasSentHello = false;
  /** URL that a page tried to open, but that the wallet's Content Security Policy doesn't allow in an iframe. */
  let blockedUrl: string | undefined;
  /** The text that the wallet has opened last, if no page can have it as its URL. No page is shown then. */
  let invalidUrl: string | undefined;
  let isLoading = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const place = () =>
    invalidUrl === undefined
      ? { url: visits[at] ?? '', canGoBack: at > 0, canGoForward: at < visits.length - 1 }
      : { url: invalidUrl, canGoBack: at >= 0, canGoForward: false };

  const conversation = createConversation({
    send: (message, origin) => frame()?.contentWindow?.postMessage(JSON.stringify(message), origin),
    emit(name, payload) {
      if (name === 'onLoadStart') setPhase('loading');
      emit(name, payload);
    },
    introduce,
    place,
    arrive(url, isStep) {
      const isNext = isStep && !isNewIframe;
      visit(pageUrl(url), isNext && isCausedByUser());
      isCovered = isNext;
      restoreGuard();
      isNewIframe = false;
      hasSentHello = true;
      clearTimeout(timer);
      timer = blockedUrl = undefined;
    },
    leave() {
      isCovered = true;
      conversation.end();
      hasSentHello = false;
      setPhase('waiting');
      awaitHello();
    },
    go(url) {
      visit(url, isCausedByUser());
      load();
    },
    walk: (steps) => walkTo(at + steps),
    fail: (message, origin) => isWrapperPage(origin) && emit('onError', { message }),
    stop,
  });

  /**
   * Adds the wallet's guard to the browser's history again (see `back.web.ts`) if a page that is now gone has added
   * entries above it. Otherwise the back button would step through these useless entries instead of reaching the
   * wallet.
   */
  function restoreGuard() {
    if (isCovered || isGuardCovered()) layGuard();
    isCovered = false;
  }

  function visit(url: string, isStep: boolean) {
    if (isStep) {
      visits = [...visits.slice(0, at + 1), url].slice(-MOST_VISITS);
      at = visits.length - 1;
    } else visits[at] = url;
  }

  function replaceFrame(url: string) {
    replacedFrame = frame();
    show(url);
  }

  function load() {
    conversation.end();
    clearTimeout(timer);
    timer = blockedUrl = invalidUrl = undefined;
    hasSentHello = false;
    isNewIframe = isLoading = true;
    restoreGuard();
    setPhase('waiting');
    replaceFrame(iframeUrl(visits[at] as string));
  }

  /** Opens a URL, unless this has already been done for the same `visit`. */
  function open(text: string, visitNumber: number) {
    if (lastOpened?.url === text && lastOpened.visit === visitNumber) return;
    lastOpened = { url: text, visit: visitNumber };
    conversation.startCount();
    if (!isUrl(text)) {
      // The previous page must not stay on the screen, because the wallet shows the new text as the page's URL.
      stop();
      restoreGuard();
      invalidUrl = text;
      return emit('onLoadEnd', place());
    }
    const url = withScheme(text);
    // Opening the current URL again only reloads the page, without a new history entry. So going back always leads to a
    // different page.
    if (url !== visits[at]) visit(url, true);
    load();
  }

  function walkTo(place: number) {
    if (place === at || !visits[place]) return;
    at = place;
    load();
  }

  function end(message?: string) {
    conversation.end();
    clearTimeout(timer);
    timer = undefined;
    isLoading = false;
    setPhase('failed');
    if (message) emit('onError', { message });
  }

  function stop(reason?: string) {
    replaceFrame('');
    end(reason);
  }

  function awaitHello() {
    timer ??= setTimeout(() => {
      // Without a `hello`, the failed URL is known only in two cases: the browser has blocked it, or the wallet itself
      // has just opened it in a new iframe. Otherwise a page has navigated to an unknown URL.
      const url = blockedUrl ?? (isNewIframe ? place().url : BLANK);
      emit('onLoadStart', { ...place(), url });
      end(blockedUrl ? 'Pages can not lead here. Enter the URL yourself.' : 'The page could not be loaded.');
    }, HELLO_TIME);
  }

  const handle: CorvaneBrowserHandle = {
    goBack() {
      conversation.startCount();
      if (!place().canGoBack) emit('onHistoryBack', { url: place().url });
      else if (invalidUrl === undefined) walkTo(at - 1);
      else load();
    },
    goForward() {
      conversation.startCount();
      walkTo(at + 1);
    },
    reload() {
      conversation.startCount();
      if (invalidUrl === undefined && at >= 0) load();
    },
    stopLoading: () => isLoading && stop(),
    postMessage(data) {
      const origin = originOf(place().url);
      if (origin) frame()?.contentWindow?.postMessage(data, origin);
    },
    postSign: conversation.answer,
    postAction: conversation.answer,
    tellAsking: conversation.tellAsking,
  };

  return {
    handle,
    open,
    stop,
    introduce: conversation.introduce,
    onFrameLoad() {
      if (!hasSentHello) return awaitHello();
      hasSentHello = isLoading = false;
      setPhase('done');
      emit('onLoadEnd', place());
    },
    /** Starts listening to the iframe's messages. Returns a function that removes the listeners. */
    listen() {
      const receive = ({ source, data, origin }: MessageEvent) => {
        const current = frame();
        if (source && current !== replacedFrame && source === current?.contentWindow)
          conversation.receive(data, origin);
      };
      const note = ({ effectiveDirective, blockedURI }: SecurityPolicyViolationEvent) => {
        if (effectiveDirective === 'frame-src') blockedUrl = blockedURI;
      };
      window.addEventListener('message', receive);
      document.addEventListener('securitypolicyviolation', note);
      const own = { clearCache() {}, forget: conversation.forget };
      shownPage.current = own;
      return () => {
        window.removeEventListener('message', receive);
        document.removeEventListener('securitypolicyviolation', note);
        clearTimeout(timer);
        if (shownPage.current === own) shownPage.current = null;
        restoreGuard();
      };
    },
  };
}
