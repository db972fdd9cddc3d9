/**
 * The logic of the page view in a browser: which frame is shown, which address it has, and the history of visited
 * pages.
 */
import { isGuardCovered, layGuard } from '../back.web';
import { createConversation, type Emit } from './conversation';
import { iframeUrl, isWrapperPage, pageUrl } from './frames';
import { originOf } from './messageShapes';
import type { Introduction } from './protocol';
import { shownPage } from './shownPage';
import type { CorvaneBrowserHandle } from './types';

/**
 * State of the frame. While it is `waiting`, the frame is hidden: its address is unknown until the page has sent
 * `hello`.
 */
export type Phase = 'waiting' | 'loading' | 'done' | 'failed';

interface Host {
  frame(): HTMLIFrameElement | null;
  /** Replaces the frame by a new one, or removes it if the address is empty. */
  show(address: string): void;
  setPhase(phase: Phase): void;
  emit: Emit;
  introduce(): Introduction;
}

/** Milliseconds that the next page has to send `hello`. */
const HELLO_TIME = 1500;
const MOST_VISITS = 50;
const BLANK = 'about:blank';

/**
 * Whether the user has caused this navigation. A page that moves on by itself gets no entry in the history, because it
 * could block the way back.
 */
const isCausedByUser = () => navigator.userActivation?.isActive ?? true;

export function createFrameView({ frame, show, setPhase, emit, introduce }: Host) {
  let visits: string[] = [];
  let at = -1;
  /** Whether a page may have added an entry to the window's history above the wallet's guard (see `back.web.ts`). */
  let isCovered = false;
  /** Whether the frame hasn't shown a page yet. */
  let isNewIframe = true;
  let hasSentHello = false;
  /** Address that a page tried to open, but that frames may not load. */
  let blockedUrl: string | undefined;
  let isLoading = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const place = () => ({ url: visits[at] ?? '', canGoBack: at > 0, canGoForward: at < visits.length - 1 });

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
   * Adds the wallet's guard again above the history entries of a page that is gone. These entries lead nowhere, so the
   * back button must not reach them.
   */
  function restoreGuard() {
    if (isCovered || isGuardCovered()) layGuard();
    isCovered = false;
  }

  function visit(address: string, isStep: boolean) {
    if (isStep) {
      visits = [...visits.slice(0, at + 1), address].slice(-MOST_VISITS);
      at = visits.length - 1;
    } else visits[at] = address;
  }

  function load() {
    conversation.end();
    clearTimeout(timer);
    timer = blockedUrl = undefined;
    hasSentHello = false;
    isNewIframe = isLoading = true;
    restoreGuard();
    setPhase('waiting');
    show(iframeUrl(visits[at] as string));
  }

  function open(url: string) {
    const address = url.startsWith('//') ? `https:${url}` : url;
    // An address that is already shown is loaded again without a new entry in the history. So the way back always leads
    // to another page.
    if (address !== visits[at]) visit(address, true);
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
    show('');
    end(reason);
  }

  function awaitHello() {
    timer ??= setTimeout(() => {
      // A new frame that shows nothing has failed at the address that it was given. Any other frame may be anywhere.
      const url = blockedUrl ?? (isNewIframe ? place().url : BLANK);
      emit('onLoadStart', { ...place(), url });
      end(blockedUrl ? 'Pages can not lead here. Enter the address yourself.' : 'The page could not be loaded.');
    }, HELLO_TIME);
  }

  const handle: CorvaneBrowserHandle = {
    goBack: () => (at > 0 ? walkTo(at - 1) : emit('onHistoryBack', { url: place().url })),
    goForward: () => walkTo(at + 1),
    reload: () => at >= 0 && load(),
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
    /** Returns a function that removes the listeners. */
    listen() {
      const receive = ({ source, data, origin }: MessageEvent) => {
        if (source && source === frame()?.contentWindow) conversation.receive(data, origin);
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
