/**
 * What a page's wallet script and the view that shows the page say to one another, as JSON. The page is a stranger and
 * can write all of it by itself: nothing here is worth more than the page's word.
 */

/** What a wallet script begins with. */
export interface Introduction {
  /** Of the current account, whatever its chain. */
  address: string;
  /** The address of the TRON node that the wallet asks. */
  tronNode: string;
  /** The page's console is told to the view. */
  devMode: boolean;
}

export type PageMessage =
  /** The page begins. `isStep` when the user can go back from here. */
  | { type: 'hello'; url: string; isStep: boolean }
  /** The page stays and changes its address. */
  | { type: 'moved'; url: string; isStep: boolean }
  /** The page ends; the next one says hello, or is unknown. */
  | { type: 'bye' }
  | { type: 'about'; title: string; description: string; images: string[]; favicons: string[] }
  /** A TRON transaction, or a message in hexadecimal. */
  | { type: 'sign'; id: number; data: unknown; version?: 2 }
  /** A call that the page's provider can't answer by itself. */
  | { type: 'call'; id: number; method: string; params: unknown }
  /** In a window of its own. */
  | { type: 'open'; url: string }
  /** In the page's place: a link to another site, or steps through the history. */
  | { type: 'go'; url: string }
  | { type: 'walk'; steps: number }
  /** From the frame of other sites: the site can't be shown. */
  | { type: 'failed'; message: string }
  /** Back to the wallet. */
  | { type: 'close' }
  | { type: 'console'; value: unknown };

/** Each script names its load by a random number: the view answers that load alone. */
export type NamedMessage = PageMessage & { load: string };

export type ViewMessage =
  | ({ type: 'welcome' } & Introduction)
  | { type: 'answer'; id: number; reply: unknown }
  /** Whether something of the page waits for the user, who is to look at nothing else. */
  | { type: 'asking'; isAsking: boolean }
  /** Say hello again. */
  | { type: 'greet' }
  /** Cookies and storage of the page's site. */
  | { type: 'forget' };
