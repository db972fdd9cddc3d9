/**
 * The interface of `CorvaneBrowser`, the component that shows web pages in the wallet's browser. The interface is the
 * same on phones and when the wallet itself runs in a browser.
 *
 * The comments in this folder use these terms:
 * - Page view: the component `CorvaneBrowser`.
 * - Web view: the phone's own component for web pages. The page view uses it on phones. In a browser, the page view
 *   uses an iframe instead.
 * - Page: the document that the page view shows. Iframes inside the page don't belong to it.
 * - Page load: one loading of a page. Reloading a page is another page load.
 * - Site: all pages with the same origin (scheme, host name and port).
 * - Wallet script: our script in the page, which offers the page a TRON and an Ethereum provider.
 * - Wrapper page (only in a browser, see `frames.ts`): a page of ours that shows a site in an iframe if that site
 *   doesn't contain the wallet script itself.
 */
import type { Ref } from 'react';

export interface PageEvent<Payload> {
  nativeEvent: Payload;
}

/** URL and history of the page, as the page view has determined them. A page can't fake another site's URL here. */
export interface PagePlace {
  url: string;
  canGoBack: boolean;
  canGoForward: boolean;
}

interface PageMetaData {
  url: string;
  title: string;
  description: string;
  images: string[];
  favicons: string[];
}

interface PageLoadError {
  /**
   * "ssh" if the site's certificate can't be trusted. The spelling isn't a typing error for "ssl": the browser's error
   * page compares `type` with "ssh".
   */
  type?: string;
  message: string;
}

export interface CorvaneBrowserHandle {
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
  postMessage(data: string): void;
  /**
   * `postSign` and `postAction` send the page the answer to a request, as JSON. The id is the `eventId` from `onSign`,
   * or the `id` from `onRequestAction`. Nothing is sent if another page has been loaded since the request.
   */
  postSign(eventId: string, answer: string): void;
  postAction(callId: string, answer: string): void;
  /**
   * Tells the page whether the wallet is asking the user to decide on a request of the page. Meanwhile the wallet
   * script suppresses the page's `alert`, `confirm` and `prompt`, which could cover the wallet's question.
   */
  tellAsking(isAsking: boolean): void;
}

export interface CorvaneBrowserProps {
  ref?: Ref<CorvaneBrowserHandle>;
  url: string;
  /** Changing this number loads `url` again, even if the user has since navigated to another page. */
  visit?: number;
  /**
   * Blockchain address of the current account. In the page, the TRON provider ignores an Ethereum address, and the
   * other way round.
   */
  address: string;
  devMode?: boolean;
  cacheEnabled?: boolean;
  incognito?: boolean;
  userAgent?: string;
  activityIndicatorColor?: string;
  progressBarColor?: string;
  /**
   * Called when the page requests a TRON signature. `message` is a JSON object with `eventId`, `data` and an optional
   * `version`.
   */
  onSign?: (event: PageEvent<{ message: string }>) => void;
  /**
   * Called when the page calls a provider method that needs the wallet, such as signing an Ethereum transaction.
   * `payload` is a JSON object with `id`, `method` and `params`.
   */
  onRequestAction?: (event: PageEvent<{ payload: string }>) => void;
  onRedirectToWallet?: (event: PageEvent<object>) => void;
  /** Called when a page begins to load. Unanswered requests of earlier pages are invalid from then on. */
  onLoadStart?: (event: PageEvent<PagePlace>) => void;
  onLoadEnd?: (event: PageEvent<PagePlace>) => void;
  onNavigationStateChange?: (event: PageEvent<PagePlace>) => void;
  onError?: (event: PageEvent<PageLoadError>) => void;
  onConsole?: (event: PageEvent<unknown>) => void;
  onGetMetaData?: (event: PageEvent<PageMetaData>) => void;
  /** Called when the page wants to open a URL in a new tab. */
  onOpenNewTab?: (event: PageEvent<{ url: string }>) => void;
  /** Called when the user goes back but the page view has no earlier page. */
  onHistoryBack?: (event: PageEvent<{ url: string }>) => void;
}
