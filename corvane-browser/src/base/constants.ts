/**
 * Constants of the browser. Installed wallets have stored data under the keys below, so the spelling of the keys must
 * not change.
 */

/** @public */
export { AUTOSIGN_LIST, DAPPS_BOOKMARK, DAPPS_HOME_HISTORY } from '@/config/storageKeys';
/** @public */
export { browserDark, browserLight, DEFAULT_THEME, THEMES } from './palettes';

/**
 * Storage keys of the flags that are set once the history and the bookmarks from older app versions have been imported.
 */
export const DAPPS_HISTORY_MIGRATION = '@Corvane:dappsHistoryMigration';
export const DAPPS_BOOKMARK_MIGRATION = '@Corvane:dappsBookmarkMigration';

export const CARD_TYPES = { history: 'history', bookmark: 'bookmark', suggestions: 'suggestions' } as const;

/** The id of the list in which the vote service counts votes for the sites of the start page. */
export const EXCHANGE_VOTE_TYPE = 1;

/** `GWEI_PRECISION`: 1 gwei is 10^9 wei. `PRECISION`: amounts in gwei are shown with this number of decimals. */
export const GWEI_PRECISION = 9;
export const PRECISION = 9;
