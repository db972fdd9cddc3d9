import { Bookmarks } from './bookmarks';
import { Store } from './history';
import { State } from './tabs';

/**
 * Deletes the favourites, the history and the tabs. Called when the user resets the wallet, which waits for the result
 * and reports an error.
 */
export async function resetBrowser() {
  Bookmarks.deleteAll();
  Store.delete();
  State.deleteAll();
  State.add();
}
