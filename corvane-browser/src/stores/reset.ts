import { Bookmarks } from './bookmarks';
import { Store } from './history';
import { State } from './tabs';

/** Forgets favourites, history and tabs. Part of the wallet's reset, which waits for it and reports a failure. */
export async function resetBrowser() {
  Bookmarks.deleteAll();
  Store.delete();
  State.deleteAll();
  State.add();
}
