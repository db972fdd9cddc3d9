/** Constants of the browser. Keys of stored entries are what installed wallets hold, odd spellings included. */

/** @public */
export { AUTOSIGN_LIST, DAPPS_BOOKMARK, DAPPS_HOME_HISTORY } from '@/config/storageKeys';
/** @public */
export { browserDark, browserLight, DEFAULT_THEME, THEMES } from './palettes';

/** Set once the older lists were taken over. */
export const DAPPS_HISTORY_MIGRATION = '@Corvane:dappsHistoryMigration';
export const DAPPS_BOOKMARK_MIGRATION = '@Corvane:dappsBookmarkMigration';

export const CARD_TYPES = { history: 'history', bookmark: 'bookmark', suggestions: 'suggestions' } as const;

/** The list of votes that sites of the start page's categories are counted in. */
export const EXCHANGE_VOTE_TYPE = 1;

/** Decimals between wei and gwei, and of the gwei written. */
export const GWEI_PRECISION = 9;
export const PRECISION = 9;
