/** The view that shows web pages and gives them a wallet, the same on phones and in a browser. */
import type { Ref } from 'react';

export interface PageEvent<Payload> {
  nativeEvent: Payload;
}

/** Where the view is, by its own knowledge. */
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
  /** The answer, as JSON, to the event or call with that id. It reaches the load that asked, or nobody. */
  postSign(eventId: string, answer: string): void;
  postAction(callId: string, answer: string): void;
  /** While the wallet asks the user for the page, the page shows nothing over it. */
  tellAsking(isAsking: boolean): void;
}

export interface CorvaneBrowserProps {
  ref?: Ref<CorvaneBrowserHandle>;
  url: string;
  /** Another number loads `url` again, wherever the page has led meanwhile. */
  visit?: number;
  /** Of the current account. Only the provider of its own chain is given it. */
  address: string;
  devMode?: boolean;
  cacheEnabled?: boolean;
  incognito?: boolean;
  userAgent?: string;
  activityIndicatorColor?: string;
  progressBarColor?: string;
  /** Asks to sign for TRON: `message` is the JSON of an `eventId`, the `data` and perhaps a `version`. */
  onSign?: (event: PageEvent<{ message: string }>) => void;
  /** A call that the page's providers can't answer by themselves: `payload` is its JSON. */
  onRequestAction?: (event: PageEvent<{ payload: string }>) => void;
  onRedirectToWallet?: (event: PageEvent<object>) => void;
  /** A page begins: whoever asked before is gone. */
  onLoadStart?: (event: PageEvent<PagePlace>) => void;
  onLoadEnd?: (event: PageEvent<PagePlace>) => void;
  onNavigationStateChange?: (event: PageEvent<PagePlace>) => void;
  onError?: (event: PageEvent<PageLoadError>) => void;
  onConsole?: (event: PageEvent<unknown>) => void;
  onGetMetaData?: (event: PageEvent<PageMetaData>) => void;
  /** The page wants a window of its own. */
  onOpenNewTab?: (event: PageEvent<{ url: string }>) => void;
  /** There is nothing to go back to. */
  onHistoryBack?: (event: PageEvent<{ url: string }>) => void;
}
