/**
 * The messages between a page's wallet script and the view that shows the page, sent as JSON. A malicious page can send
 * any of them by itself, so nothing in them can be trusted.
 */

/** The data about the wallet that every wallet script receives first. */
export interface Introduction {
  /** Address of the current account, whatever its chain. */
  address: string;
  /** Address of the TRON node that the wallet uses. */
  tronNode: string;
  /** Whether the page sends its console messages to the view. */
  devMode: boolean;
}

export type PageMessage =
  /** A page begins. `isStep` is true if the user can go back from here. */
  | { type: 'hello'; url: string; isStep: boolean }
  /** The page changes its address without loading another page. */
  | { type: 'moved'; url: string; isStep: boolean }
  /** The page ends. Until the next page sends `hello`, the view's address is unknown. */
  | { type: 'bye' }
  | { type: 'about'; title: string; description: string; images: string[]; favicons: string[] }
  /** The page asks for the signature of a TRON transaction, or of a message in hexadecimal. */
  | { type: 'sign'; id: number; data: unknown; version?: 2 }
  /** A call that the page's provider can't answer by itself. */
  | { type: 'call'; id: number; method: string; params: unknown }
  /** The page opens an address in a new tab. */
  | { type: 'open'; url: string }
  /** The page leads elsewhere: `go` to another site, `walk` some steps through the history. */
  | { type: 'go'; url: string }
  | { type: 'walk'; steps: number }
  /** Sent by the page that shows other sites in a browser: the site can't be shown. */
  | { type: 'failed'; message: string }
  /** The page returns to the wallet. */
  | { type: 'close' }
  | { type: 'console'; value: unknown };

/** Each script identifies its page load by a random number, so that answers only reach the load that asked. */
export type NamedMessage = PageMessage & { load: string };

export type ViewMessage =
  | ({ type: 'welcome' } & Introduction)
  | { type: 'answer'; id: number; reply: unknown }
  /**
   * Whether the wallet is asking the user something for the page. Dialogs of the page aren't shown meanwhile, because
   * on phones they would cover the request for the PIN.
   */
  | { type: 'asking'; isAsking: boolean }
  /** Asks the page to send `hello` again. */
  | { type: 'greet' }
  /** Asks the page to delete the cookies and storage of its site. */
  | { type: 'forget' };
