/**
 * Constants of the browser. Installed wallets have stored data under the keys below, so the spelling of the keys must
 * not change.
 */

/** @public */
export { AUTOSIGN_LIST, DAPPS_BOOKMARK, DAPPS_HOME_HISTORY } from '@/config/storageKeys';
/** @public */
export { browserDark, browserLight, DEFAULT_THEME, THEMES } from './palettes';

/** Keys of the flags that are set once the lists of older versions were imported. */
export const DAPPS_HISTORY_MIGRATION = '@Corvane:dappsHistoryMigration';
export const DAPPS_BOOKMARK_MIGRATION = '@Corvane:dappsBookmarkMigration';

export const CARD_TYPES = { history: 'history', bookmark: 'bookmark', suggestions: 'suggestions' } as const;

/** The id of the list in which the vote service counts votes for the sites of the start page. */
export const EXCHANGE_VOTE_TYPE = 1;

/**
 * `GWEI_PRECISION` converts wei to gwei. `PRECISION` is the number of decimals that an amount in gwei is shown with.
 */
export const GWEI_PRECISION = 9;
export const PRECISION = 9;
