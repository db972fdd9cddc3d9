/**
 * Shows the browser's real components in a test, with a fake of a phone's web view. Import this file before the
 * browser, because it mocks modules that the browser loads.
 */
import { renderer } from '@ui/testing';
import { act, type Ref, useEffect, useImperativeHandle } from 'react';
import { expect, vi } from 'vitest';
import type { System } from '../../../e2e/phone/device';
import { type Answer, createWebView } from '../../../e2e/phone/native/webView';

type Events = Record<string, (event: object) => unknown>;

interface NativeView {
  setProps(props: Events): void;
  setSource(source: { uri?: string }): void;
}

const fake = vi.hoisted(() => ({
  os: 'ios',
  createView: (): NativeView => {
    throw new Error('No phone');
  },
  /** Opens a URL as if the user had chosen it from the history. */
  open: (_url: string) => {},
}));
vi.mock('expo-crypto', () => ({ randomUUID: () => crypto.randomUUID() }));
vi.mock('@/platform/device', () => ({
  isTablet: false,
  get deviceOS() {
    return fake.os;
  },
}));
vi.mock('@/platform/pageView/pageScript', () => ({ pageScript: '', frameScript: '' }));
vi.mock('@/platform/pageView/CorvaneBrowser', () => import('@/platform/pageView/CorvaneBrowser.tsx'));
vi.mock('../startPage/CategoryCards', () => ({ CategoryCards: () => null }));
vi.mock('../startPage/RecentsSection', () => ({ RecentsSection: () => null }));
vi.mock('../header/suggestions', () => ({ NO_SUGGESTIONS: {}, fetchSuggestions: () => new Promise(() => {}) }));
vi.mock('../sign/SignCard', () => ({ SignCard: () => null }));
vi.mock('../lists/BrowserListModal', () => ({
  BrowserListModal({ onRequestOpen }: { onRequestOpen: (url: string) => void }) {
    fake.open = onRequestOpen;
    return null;
  },
}));
vi.mock('react-native-webview', async () => {
  const { useConstant } = await import('@/platform/useConstant');
  function WebView({ ref, source, ...events }: { ref?: Ref<object>; source?: object }) {
    const view = useConstant(() => fake.createView());
    useImperativeHandle(ref, () => view, []);
    useEffect(() => view.setProps(events as Events));
    // The phone only notices a source with other contents.
    const contents = JSON.stringify(source ?? {});
    useEffect(() => void view.setSource(JSON.parse(contents)), [contents]);
    return <div id="page" />;
  }
  return { default: WebView };
});
const { Browser } = await import('./Browser');

/** The library's names of the web view's events. */
const EVENTS: Record<string, string> = {
  topLoadingStart: 'onLoadStart',
  topLoadingProgress: 'onLoadProgress',
  topLoadingFinish: 'onLoad',
  topLoadingError: 'onError',
  topFileDownload: 'onFileDownload',
};

const BACK = 'browser-footer-go-back-btn';
export const FORWARD = 'browser-footer-go-forward-btn';
export const FAVOURITE = 'browser-header-bookmark-btn';
const RELOAD = 'browser-header-reload-btn';
const TRY_AGAIN = 'browser-error-reload-btn';
const LEAVE_RISK = 'browser-risk-remove-btn';
/** The browser warns of this site. */
export const RISKY = 'https://wheel.io/spin';
/** The browser adds a referral code to the URLs of this site. */
export const PARTNER = 'https://partner.io';

const hostOf = (url: string) => new URL(url.replace(/^blob:/, '')).host;
/** Returns a URL as the header shows it. */
const shortUrl = (url: string) => hostOf(url) + (/^blob:/.test(url) ? '' : new URL(url).pathname.replace(/^\/$/, ''));

/** A page with the wallet script, as far as the web view notices it. */
interface Page {
  url: string;
  load: string;
  key?: string;
  /** Messages that wait for the key. */
  waiting: string[];
  /** Whether the page prevents the wallet script from sending messages. */
  isSilent: boolean;
  /** Whether the wallet can know that the page is there. */
  isKnown: boolean;
}

function createPhone(os: System) {
  /** The web view's events that are on their way to the wallet. */
  const queue: (() => unknown)[] = [];
  /** The messages of pages. On Android, they take another way than the events, and may overtake them. */
  const messages: (() => unknown)[] = os === 'android' ? [] : queue;
  const requests: { url: string; answer: (answer: Answer) => void }[] = [];
  let loadCount = 0;
  let isSilent = false;
  let webView: ReturnType<typeof createWebView<Page>> | undefined;
  let events: Events = {};

  const urlOf = (page: Page) => (webView?.page() === page && webView.entries[webView.at()]?.url) || page.url;
  function post(page: Page, data: string) {
    const url = os === 'android' ? `https://${hostOf(urlOf(page))}` : urlOf(page);
    const nativeEvent = { ...webView?.state(url), data };
    if (page.isSilent) return;
    messages.push(() => events.onMessage?.({ nativeEvent }));
  }
  function say(page: Page, message: object) {
    const text = JSON.stringify({ load: page.load, ...message });
    if (page.key) post(page, page.key + text);
    else page.waiting.push(text);
  }
  const greet = (page: Page) => say(page, { type: 'hello', url: urlOf(page), isStep: false });
  function begin(page: Page) {
    page.key = undefined;
    post(page, page.load);
    greet(page);
  }
  function hear(page: Page, { type, key }: { type: string; key: string }) {
    if (type === 'greet') greet(page);
    if (type !== 'key') return;
    page.key = key;
    for (const text of page.waiting.splice(0)) post(page, key + text);
  }

  fake.os = os;
  fake.createView = () => {
    const own = createWebView<Page>({
      os,
      report: (name, nativeEvent) => queue.push(() => events[EVENTS[name] as string]?.({ nativeEvent })),
      request: (url, answer) => void requests.push({ url, answer }),
      open(url) {
        loadCount += 1;
        const page: Page = {
          url,
          load: String(loadCount),
          waiting: [],
          isSilent,
          isKnown: !isSilent || os === 'android',
        };
        isSilent = false;
        queueMicrotask(() => own.page() === page && begin(page));
        return page;
      },
      leave: (page) => say(page, { type: 'bye' }),
      resume: (page) => queueMicrotask(() => own.page() === page && begin(page)),
    });
    webView = own;
    const commands = Object.entries(own.commands).map(([name, run]) => [name, () => webView === own && run()]);
    return {
      ...Object.fromEntries(commands),
      setSource: ({ uri }: { uri?: string }) => webView === own && own.setSource(uri),
      setProps(props: Events) {
        events = props;
      },
      injectJavaScript(code: string) {
        const page = webView?.page();
        if (!page) return;
        const window = { [`pelora${page.load}`]: (text: string) => hear(page, JSON.parse(text)) };
        new Function('window', 'location', code)(window, { origin: `https://${hostOf(urlOf(page))}` });
      },
    };
  };
  return {
    queue,
    messages,
    requests,
    say,
    /** Lets a page ask for another key, as if it had just begun. */
    renewKey(page: Page) {
      page.key = undefined;
      post(page, page.load);
      say(page, { type: 'console', value: '' });
    },
    webView: () => webView,
    /** The next page won't send messages. */
    silence() {
      isSilent = true;
    },
    /** Lets the page open another app, which the wallet refuses. */
    openApp: () =>
      queue.push(() => events.onShouldStartLoadWithRequest?.({ url: 'pay:1', isTopFrame: os === 'ios' || undefined })),
    /** Ends the web view's process, as phones do if they have too little memory. */
    kill() {
      if (!webView) return;
      webView = undefined;
      requests.length = 0;
      queue.push(() => events[os === 'ios' ? 'onContentProcessDidTerminate' : 'onRenderProcessGone']?.({}));
    },
  };
}

export async function startBrowser(os: System, chance = (_part: number) => false) {
  vi.useFakeTimers();
  const { queue, messages, requests, say, renewKey, webView, silence, openApp, kill } = createPhone(os);
  const { page: screen, render } = renderer();
  /** The requests for signatures that the wallet has accepted, with the URLs of their pages. */
  const accepted: { from: string; url: string }[] = [];
  await render(
    <Browser
      address="T1"
      highRiskUrls={[RISKY]}
      siteRefs={[{ url: PARTNER, ref: 'ref=pelora' }]}
      appVersion="1"
      onEventDispatch={() => {}}
      onChooseAccount={async () => {}}
      onSign={({ url, data }) => void accepted.push({ from: String(data), url })}
    />,
  );

  const find = (id: string) => screen.querySelector<HTMLElement>(`[data-testid="${id}"]`);
  const isEnabled = (id: string) => find(id) !== null && find(id)?.getAttribute('aria-disabled') !== 'true';
  const tap = (id: string) => act(async () => find(id)?.click());
  /** The URL in the header. */
  const url = () => find('browser-header-url-input')?.getAttribute('aria-label') ?? '';
  const isVisible = () => {
    const view = screen.querySelector('#page');
    return view !== null && !view.closest('[aria-hidden="true"]') && !find(TRY_AGAIN) && !find(LEAVE_RISK);
  };
  /** The entry of the web view's history that it contains. */
  const entry = () => webView()?.entries[webView()?.at() ?? -1];

  /**
   * Lets the wallet handle the events and messages that are on their way, as long as `isNext` returns true. `chance`
   * decides which of them comes first.
   */
  async function deliver(isNext = () => true) {
    while ((queue.length || messages.length) && isNext()) {
      const next = messages.length && (!queue.length || chance(0.3)) ? messages : queue;
      await act(async () => next.shift()?.());
    }
  }
  /** Lets the page load completely. */
  function finish() {
    const page = entry()?.page;
    if (webView()?.finish() && page) page.isKnown = true;
  }
  async function answer(type: Answer['type'], redirectedTo?: string) {
    await act(async () => requests.pop()?.answer({ type, url: redirectedTo }));
  }
  /** Lets all sites answer with pages, until nothing is loading any more. */
  async function settle() {
    await deliver();
    while (requests.length) {
      await answer('page');
      await deliver();
    }
    finish();
    await deliver();
  }

  /** Checks that the web view contains the page with the URL in the header, and that this page is visible. */
  function expectPage() {
    expect(url(), 'the URL in the header').toBe(shortUrl(entry()?.url ?? 'https://nothing.io'));
    expect(isVisible() || find(LEAVE_RISK) !== null, `${url()} is visible`).toBe(true);
  }

  /** Checks the buttons and the loading signs of a visible page, after everything has loaded. */
  function expectRest() {
    const view = webView();
    if (!view || !isVisible()) return;
    // An iPhone ignores a URL that it contains already, and the wallet can't know the URL of a silent page.
    if (os === 'ios' && entry()?.page?.isSilent) return;
    expect(isEnabled(BACK), `Back is enabled on ${url()}`).toBe(view.at() > 0);
    expect(isEnabled(FORWARD), `Forward is enabled on ${url()}`).toBe(view.at() < view.entries.length - 1);
    expect(isEnabled(FAVOURITE), `${url()} can become a favourite`).toBe(true);
    const signs = screen.querySelector('#page')?.parentElement?.nextElementSibling;
    expect(signs ?? null, `nothing is loading over ${url()}`).toBeNull();
  }

  return {
    say,
    renewKey,
    silence,
    openApp,
    kill,
    webView,
    entry,
    find,
    isEnabled,
    tap,
    url,
    isVisible,
    deliver,
    answer,
    finish,
    settle,
    expectPage,
    expectRest,
    async open(next: string) {
      await act(async () => fake.open(next));
      // The browser waits before it opens the URL. Events don't take as long.
      await deliver();
      await act(async () => vi.advanceTimersByTimeAsync(200));
    },
    /** Lets the page that the web view contains do something. */
    async inPage(use: (page: Page) => unknown) {
      const page = entry()?.page;
      if (page) await act(async () => use(page));
    },
    /** Checks that no page is visible or gets an answer under the URL of another site. */
    checkSite() {
      const { url: contained = '' } = entry() ?? {};
      if (contained && isVisible()) expect(url().split('/')[0], `the site of ${contained}`).toBe(hostOf(contained));
      for (const request of accepted.splice(0)) expect(hostOf(request.url)).toBe(hostOf(request.from));
    },
    /** Goes back, and checks that this leads to the page that was seen last. */
    async goBack() {
      await deliver();
      const view = webView();
      const current = entry();
      if (!view || !current || !find(RELOAD)) return;
      const isStillThere = current.page?.isKnown && (find(TRY_AGAIN) || url() !== shortUrl(current.url));
      const target = isStillThere ? current : view.entries[view.at() - 1];
      if (!target || target.page?.isKnown === false) return;
      // The wallet can't distinguish a page that never reports itself from the previous one of the same site.
      if (current.page?.isKnown === false && hostOf(target.url) === hostOf(current.url)) return;
      // An iPhone only reports that such a page has a previous one when more of the page arrives.
      if (current.page?.isSilent) view.advance();
      await deliver();
      expect(isEnabled(BACK), `Back is enabled, and leads to ${target.url}`).toBe(true);
      const { page } = target;
      const requestCount = requests.length;
      await tap(BACK);
      if (isStillThere) expect(requests.length, 'no request').toBe(requestCount);
      await settle();
      expect(entry()?.url, 'the page after Back').toBe(target.url);
      if (isStillThere) expect(entry()?.page === page, 'the same page').toBe(true);
      expectPage();
    },
    /** Taps a button that reloads, and checks that this loads the URL in the header. */
    async reload(button = RELOAD) {
      await deliver();
      if (!find(button)) return;
      const before = url();
      const requestCount = requests.length;
      const isSilent = entry()?.page?.isSilent;
      const isBlob = entry()?.url.startsWith('blob:') && shortUrl(entry()?.url ?? '') === before;
      await tap(button);
      // No page can have this URL, or the browser warns of it.
      if (before.includes('8o80') || find(LEAVE_RISK)) return expect(isVisible()).toBe(false);
      if (!isBlob) expect(requests.length, 'the requests').toBe(requestCount + 1);
      await settle();
      // The wallet may not know the URL that a silent page has set.
      if (!isSilent) expect(url(), 'the URL after Reload').toBe(before);
      expectPage();
    },
    async close() {
      await act(async () => vi.runOnlyPendingTimersAsync());
      await render(null);
    },
  };
}
