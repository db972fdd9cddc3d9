/**
 * The messages between a page and the page view that shows it, sent as JSON. In the page, our wallet script sends and
 * receives them. A malicious page can send any `PageMessage` without this script, so the page view must not trust the
 * contents.
 */

/** The data about the wallet that our script in the page receives before any other message. */
export interface Introduction {
  /** Blockchain address of the current account, on any chain. */
  address: string;
  /** URL of the TRON node that the wallet uses. */
  tronNode: string;
  /** Whether the wallet script sends the page's console messages to the page view. */
  devMode: boolean;
}

export type PageMessage =
  /** Sent when a page begins to load. `isStep` is true if this navigation added an entry to the browser's history. */
  | { type: 'hello'; url: string; isStep: boolean }
  /**
   * Sent when the page changes its URL without loading another page. `isStep` is true if this added an entry to the
   * browser's history.
   */
  | { type: 'moved'; url: string; isStep: boolean }
  /** Sent when the page is left. The URL of the next page is unknown until that page sends `hello`. */
  | { type: 'bye' }
  | { type: 'about'; title: string; description: string; images: string[]; favicons: string[] }
  /** Requests the signature of a TRON transaction, or of a message in hexadecimal. */
  | { type: 'sign'; id: number; data: unknown; version?: 2 }
  /** A call of a provider method that needs the wallet, such as signing an Ethereum transaction. */
  | { type: 'call'; id: number; method: string; params: unknown }
  /** Asks the page view to open a URL in a new tab. */
  | { type: 'open'; url: string }
  /**
   * Sent only by pages in an iframe, which can't do the following themselves: `go` opens a URL of another site, and
   * `walk` moves by `steps` through the history (negative: back).
   */
  | { type: 'go'; url: string }
  | { type: 'walk'; steps: number }
  /**
   * Sent only by the wrapper page, which shows other sites in an iframe when the wallet runs in a browser (see
   * `frames.ts`). Reports that it can't show the site.
   */
  | { type: 'failed'; message: string }
  /** Sent when the page calls `window.close()`: the user returns to the wallet. */
  | { type: 'close' }
  | { type: 'console'; value: unknown };

/**
 * A message with `load`, the random number that identifies the page load that sent it. The page view sends its answers
 * only to that page load.
 */
export type NamedMessage = PageMessage & { load: string };

export type ViewMessage =
  | ({ type: 'welcome' } & Introduction)
  | { type: 'answer'; id: number; reply: unknown }
  /**
   * Whether the wallet is asking the user to decide on a request of the page. Meanwhile the wallet script suppresses
   * the page's `alert`, `confirm` and `prompt`, because on phones they would cover the card that asks for the PIN.
   */
  | { type: 'asking'; isAsking: boolean }
  /** Asks the wallet script to send `hello` again. */
  | { type: 'greet' }
  /** Asks the wallet script to delete the cookies and stored data of the page's site. */
  | { type: 'forget' };
