/** What the parts of the browser hand to one another. */
import type { CoinId } from '@wallet-sdk/coins';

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

export const CANCELLED = { error: { message: 'Cancel action' } } as const;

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
  /** The shown site is on the high-risk list. */
  hasRisk: boolean;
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
