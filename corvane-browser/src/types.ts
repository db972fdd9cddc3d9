/** What the parts of the browser hand to one another. */
import type { CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { REFUSAL } from '../page/errors';
import type { TermTree } from './base/terms';

/** What a page wants signed, as the sign card takes it. */
export interface DappRequest {
  /** The address that the view itself shows, never one that the page wrote. */
  url: string;
  /** "contract" is a transaction, "signup" a message. */
  type: 'contract' | 'signup';
  /** TRON: the transaction, or the message in hexadecimal. Ethereum: the message. */
  data?: unknown;
  /** Absent for TRON. */
  family?: CoinId;
  /** The page's own name for its call. */
  id?: string | number;
  method?: string;
  params?: readonly unknown[];
  /** The address that the page named. */
  from?: string;
  jsonrpc?: string;
  signature?: string;
  message?: string;
  /** TRON messages of `signMessageV2`, whose prefix tells their length. That of all older calls says 32. */
  version?: 2;
  /** Gas prices in gwei; the card adds them. */
  fee?: FeeLevels;
}

export interface FeeLevels {
  low: number;
  standard: number;
  high: number;
}

export const CANCELLED = { error: { message: REFUSAL } } as const;

/** What keeps a page from its answer, when it isn't the user. */
export const refusal = (code: number, message: string, data?: unknown) => ({ error: { code, message, data } });

/** What goes back to the page, as JSON: a signed TRON transaction, a signature, or one of these records. */
export type DappReply = string | object;

/** Called once at the most. */
export type ReplyToPage = (reply: DappReply) => void;

/** The only way to the sign card. A request without a reply gets no answer. */
export type TrySign = (request: DappRequest, reply: ReplyToPage | null) => Promise<void>;

/** The sign card, as the shell holds it. */
export interface SignCardHandle {
  trySign: TrySign;
  /** The page that asked is gone: the card leaves, and nothing is signed that isn't on its way yet. */
  cancel(): void;
}

export interface SignCardProps {
  /** Of the current account: every signature is made for it. */
  address: string;
  isPortrait: boolean;
  /** The site that asks is on the high-risk list. */
  hasRisk: boolean;
  /** Whether it stands before the page. */
  onCover: (isCovering: boolean) => void;
  useBiometrics?: boolean;
  /** Answers the PIN after a prompt for the finger or face. */
  requestBiometrics?: () => Promise<string>;
}

/** A page's call of its Ethereum provider, before it becomes a request. */
export interface PageCall {
  id: string | number;
  method: string;
  params?: readonly unknown[];
  /** The view's own address, laid over whatever the page sent. */
  url: string;
  family: CoinId;
  jsonrpc?: string;
}

/** The one page that the browser shows. An empty `url` is the start page. */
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

// --- The page view ---

/** What the view tells comes in this form. */
export interface ViewEvent<Payload> {
  nativeEvent: Payload;
}

/** Of the main page, never of a frame within it. Whatever else the view knows of the page may come along. */
export type PageEvent = { url: string } & Partial<Pick<PageState, 'title' | 'canGoBack' | 'canGoForward'>>;

export type PageMetadata = { url: string } & Partial<Pick<PageState, 'title' | 'description' | 'images' | 'favicons'>>;

export interface PageError {
  /** "ssh" for a certificate that can't be trusted. */
  type?: string;
  message?: string;
}

export interface BrowserProviderProps {
  /** The address to load. An empty one shows nothing. */
  url: string;
  /** Grows with every submit: the address is loaded then, also when it is the same as before. */
  visit?: number;
  /** Of the current account, and its chain: only that chain's provider knows it. */
  address: string;
  family?: CoinId;
  /** Over the page, while the site is on one of the lists. No request of a covered page gets further than this view. */
  renderRisk?: () => ReactNode;
  hasRisk?: boolean;
  hasBlocked?: boolean;
  /** Over the page and its risk, after a failure and for what is no address. */
  renderError: (error: PageError) => ReactNode;
  devMode?: boolean;
  cacheEnabled?: boolean;
  incognito?: boolean;
  userAgent?: string;
  activityIndicatorColor?: string;
  progressBarColor?: string;
  /** Of the browser: one of them stands on what is no address. */
  terms?: TermTree;
  style?: StyleProp<ViewStyle>;
  onSign: (request: DappRequest, reply: ReplyToPage | null, eventId: string | number | null) => void;
  onRequestAction: (call: PageCall, reply: ReplyToPage) => void;
  /**
   * The page asks for an account of a chain, and there is none. Lets the user choose one, and answers once they are back,
   * whatever led them back.
   */
  onChooseAccount: (family: CoinId, url: string) => Promise<void>;
  /** The page makes a request that the user has to answer. */
  onAsk?: () => void;
  /** The page that asked last is gone or covered: its request is over, whatever the user sees of it. */
  onRequestGone?: () => void;
  onRedirectToWallet: () => void;
  onLoadStart?: (event: ViewEvent<PageEvent>) => void;
  onLoadEnd?: (event: ViewEvent<PageEvent>) => void;
  onNavigationStateChange?: (event: ViewEvent<PageEvent>) => void;
  onGetMetaData?: (event: ViewEvent<PageMetadata>) => void;
  onError?: (event: ViewEvent<PageError>) => void;
  onConsole?: (value: unknown) => void;
  onPreview?: (event: ViewEvent<unknown>) => void;
  /** The page asks for a new window. */
  onOpenNewTab?: (event: ViewEvent<{ url?: string }>) => void;
  /** There is no page left to go back to. */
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
