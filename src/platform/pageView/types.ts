/** The view that shows web pages and gives them a wallet, the same on phones and in a browser. */
import type { Ref } from 'react';

export interface PageEvent<Payload> {
  nativeEvent: Payload;
}

/** Address and history of the page, as known by the view itself and not claimed by the page. */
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
  /** "ssh" for a certificate that can't be trusted. */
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
   * Sends the page the answer, as JSON, to the event or call with this id. Only the page load that asked receives it.
   */
  postSign(eventId: string, answer: string): void;
  postAction(callId: string, answer: string): void;
  /**
   * Tells the page whether the wallet is asking the user something for it. Dialogs of the page aren't shown meanwhile.
   */
  tellAsking(isAsking: boolean): void;
}

export interface CorvaneBrowserProps {
  ref?: Ref<CorvaneBrowserHandle>;
  url: string;
  /** Changing this number loads `url` again, wherever the page has led meanwhile. */
  visit?: number;
  /** Address of the current account. Only the provider for its own chain receives it. */
  address: string;
  devMode?: boolean;
  cacheEnabled?: boolean;
  incognito?: boolean;
  userAgent?: string;
  activityIndicatorColor?: string;
  progressBarColor?: string;
  /**
   * Called when the page asks for a TRON signature. `message` is the JSON of an `eventId`, the `data` and perhaps a
   * `version`.
   */
  onSign?: (event: PageEvent<{ message: string }>) => void;
  /** Called for a request that the page's providers can't answer by themselves. `payload` is its JSON. */
  onRequestAction?: (event: PageEvent<{ payload: string }>) => void;
  onRedirectToWallet?: (event: PageEvent<object>) => void;
  /** Called when a page begins. Open requests of earlier pages are void from then on. */
  onLoadStart?: (event: PageEvent<PagePlace>) => void;
  onLoadEnd?: (event: PageEvent<PagePlace>) => void;
  onNavigationStateChange?: (event: PageEvent<PagePlace>) => void;
  onError?: (event: PageEvent<PageLoadError>) => void;
  onConsole?: (event: PageEvent<unknown>) => void;
  onGetMetaData?: (event: PageEvent<PageMetaData>) => void;
  /** Called when the page wants to open a new tab. */
  onOpenNewTab?: (event: PageEvent<{ url: string }>) => void;
  /** Called when the user goes back and there is no earlier page. */
  onHistoryBack?: (event: PageEvent<{ url: string }>) => void;
}
