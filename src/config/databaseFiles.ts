/**
 * Names of all database files. They contain the wallet's accounts, settings and contacts, and the browser's tabs,
 * history and favourites.
 */
export const DATABASE_FILES = [
  'Realm.accounts2',
  'Realm.globalStatus',
  'Realm.contacts',
  'State.realm',
  'Store.realm',
  'Bookmarks.realm',
];
