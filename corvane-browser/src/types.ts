/** Types that several parts of the browser share. */
import type { CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { REFUSAL } from '../page/errors';
import type { TermTree } from './base/terms';

/** A request of a page to sign something, as the sign card receives it. */
export interface DappRequest {
  /** The URL that the web view itself reports. A URL from the page could be forged. */
  url: string;
  /** "contract" signs a transaction, "signup" a message. */
  type: 'contract' | 'signup';
  /**
   * For TRON: the transaction, or a message in hexadecimal. For Ethereum: the message; transactions are in `params`.
   */
  data?: unknown;
  /** The chain's numeric id. Missing for TRON. */
  family?: CoinId;
  /** The id that the page gave its call. */
  id?: string | number;
  method?: string;
  params?: readonly unknown[];
  /** The address of the account that the page wants to sign with. */
  from?: string;
  jsonrpc?: string;
  signature?: string;
  message?: string;
  /**
   * Set to 2 for TRON messages from `signMessageV2`, whose signed prefix contains the length of the message. Older
   * calls always write 32 there.
   */
  version?: 2;
  /** Gas prices in gwei. The sign card fills them in. */
  fee?: FeeLevels;
}

export interface FeeLevels {
  low: number;
  standard: number;
  high: number;
}

export const CANCELLED = { error: { message: REFUSAL } } as const;

/** Builds the error reply for a request that failed, or that the wallet refused without the user's decision. */
export const refusal = (code: number, message: string, data?: unknown) => ({ error: { code, message, data } });

/**
 * The reply to the page, which is sent as JSON: a signed TRON transaction, a signature, or an object with a result or
 * an error.
 */
export type DappReply = string | object;

/**
 * Sends the reply to the page. Must be called at most once. `isAutomatic` is true if the wallet signed without asking,
 * because the user has allowed that for such requests.
 */
export type ReplyToPage = (reply: DappReply, isAutomatic?: boolean) => void;

/**
 * Shows a request on the sign card. Every signature for a page goes through this function. If `reply` is null, the page
 * gets no answer.
 */
export type TrySign = (request: DappRequest, reply: ReplyToPage | null) => Promise<void>;

/** The methods of the sign card that `Browser` calls. */
export interface SignCardHandle {
  trySign: TrySign;
  /**
   * Cancels the current request and closes the card, because the page that asked is gone. A signature that is already
   * being made continues.
   */
  cancel(): void;
}

export interface SignCardProps {
  /** Address of the current account, which signs every request. */
  address: string;
  isPortrait: boolean;
  /** True if the site that asks is on the high-risk list. */
  hasRisk: boolean;
  /** Called with true when the card appears in front of the page, and with false when it is gone. */
  onCover: (isCovering: boolean) => void;
  useBiometrics?: boolean;
  /** Asks for the user's fingerprint or face recognition, and resolves with the PIN. */
  requestBiometrics?: () => Promise<string>;
}

/** A call that a page made to its Ethereum provider. Calls that need a signature are converted to a `DappRequest`. */
export interface PageCall {
  id: string | number;
  method: string;
  params?: readonly unknown[];
  /** The URL that the web view reports. Replaces a URL that the page sent. */
  url: string;
  family: CoinId;
  jsonrpc?: string;
}

/** The state of the page that the browser shows. An empty `url` means the start page. */
export interface PageState {
  title: string | null;
  url: string;
  favicons: readonly string[];
  images: readonly string[];
  description: string | null;
  position: number | null;
  canGoBack: boolean;
  canGoForward: boolean;
  isBookmark: boolean;
  isLoading: boolean;
  hasRisk: boolean;
}

// --- The web view that shows pages ---

/** The form in which the web view reports events. */
interface ViewEvent<Payload> {
  nativeEvent: Payload;
}

/**
 * An event of the main page, never of a frame within it. Can also contain the page's title and whether the user can go
 * back or forward.
 */
export type PageEvent = { url: string } & Partial<Pick<PageState, 'title' | 'canGoBack' | 'canGoForward'>>;

export type PageMetadata = { url: string } & Partial<Pick<PageState, 'title' | 'description' | 'images' | 'favicons'>>;

export interface PageError {
  /** "ssh" if the site's certificate can't be trusted. */
  type?: string;
  message?: string;
}

export interface BrowserProviderProps {
  /** The URL to load. If empty, nothing is shown. */
  url: string;
  /** Increases each time the user opens a URL, so that the page is loaded again even if the URL is the same. */
  visit?: number;
  /** Address and chain of the current account. Only the provider for that chain gives the address to the page. */
  address: string;
  family?: CoinId;
  /**
   * Draws the warning that covers a page whose site is on the high-risk or the blocked list. Requests of a covered page
   * are refused and never reach the user.
   */
  renderRisk?: () => ReactNode;
  hasRisk?: boolean;
  hasBlocked?: boolean;
  /** Draws the error that covers the page and any warning: after a failed load, or if `url` isn't a URL. */
  renderError: (error: PageError) => ReactNode;
  devMode?: boolean;
  cacheEnabled?: boolean;
  incognito?: boolean;
  userAgent?: string;
  activityIndicatorColor?: string;
  progressBarColor?: string;
  /** The browser's texts. Needed for the error message of an invalid URL. */
  terms?: TermTree;
  style?: StyleProp<ViewStyle>;
  onSign: (request: DappRequest, reply: ReplyToPage | null, eventId: string | number | null) => void;
  onRequestAction: (call: PageCall, reply: ReplyToPage) => void;
  /**
   * Called when the page asks for an account of a chain and the current account belongs to another chain. Lets the user
   * choose an account. Resolves when the user is back, whether or not an account was chosen.
   */
  onChooseAccount: (family: CoinId, url: string) => Promise<void>;
  /** Called when a request of the page needs the user's decision. */
  onAsk?: () => void;
  /**
   * Called when the page that made the current request is gone or covered, so that the question to the user can be
   * closed.
   */
  onRequestGone?: () => void;
  onRedirectToWallet: () => void;
  onLoadStart?: (event: ViewEvent<PageEvent>) => void;
  onLoadEnd?: (event: ViewEvent<PageEvent>) => void;
  onNavigationStateChange?: (event: ViewEvent<PageEvent>) => void;
  onGetMetaData?: (event: ViewEvent<PageMetadata>) => void;
  onError?: (event: ViewEvent<PageError>) => void;
  onConsole?: (value: unknown) => void;
  onPreview?: (event: ViewEvent<unknown>) => void;
  /** Called when the page wants to open a new window. */
  onOpenNewTab?: (event: ViewEvent<{ url?: string }>) => void;
  /** Called when the user goes back and there is no earlier page. */
  onHistoryBack?: (event: ViewEvent<{ url?: string }>) => void;
}

export interface BrowserProviderHandle {
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
  postMessage(data: unknown, type?: string): void;
  postSign(eventId: string, reply: DappReply): void;
  postAction(callId: string, reply: DappReply): void;
}
