/** The user's favourite pages. The id of a favourite is the URL under which it was added. */
import { type Collection, type Migration, openDatabase } from '@/platform/database';
import { DAPPS_BOOKMARK, DAPPS_BOOKMARK_MIGRATION } from '../base/constants';
import { describeSites, importLegacyList, newestFirst, type SitesSchema, type StoredSite } from './sites';

const descriptor = describeSites('Bookmarks', 'Bookmarks.realm');
const SCHEMA = descriptor.SchemaRef;

/** Adds the current time to existing favourites, because the first version of the database stored no times. */
const giveTimes: Migration<SitesSchema> = (before, after) => {
  const update_at = new Date().toISOString();
  for (const favorite of before.objects(SCHEMA)) after.save(SCHEMA, { ...favorite, update_at });
};
const open = () => openDatabase(descriptor, giveTimes);

export const Bookmarks = {
  init() {
    open();
    return Bookmarks;
  },

  get db(): Collection<StoredSite> {
    return open().objects(SCHEMA);
  },

  /** All favourites, newest first. The collection is live: it reflects later changes to the database. */
  get all(): Collection<StoredSite> {
    return newestFirst(open(), SCHEMA);
  },

  /** Adds or changes a favourite. Fields that aren't given keep their stored values. */
  save(favorite: Partial<StoredSite> & { id: string }) {
    const db = open();
    db.write(() => db.save(SCHEMA, favorite));
  },

  remove(id: string) {
    const db = open();
    const favorite = db.objectForKey(SCHEMA, id);
    if (favorite) db.write(() => db.delete(favorite));
  },

  isBookmark: (url: string) => url !== '' && open().objectForKey(SCHEMA, url) !== undefined,

  deleteAll() {
    const db = open();
    db.write(() => db.delete(Bookmarks.db));
  },

  /** Imports the favourites that older versions kept in the key-value storage. */
  runMigration: () =>
    importLegacyList({
      flag: DAPPS_BOOKMARK_MIGRATION,
      list: DAPPS_BOOKMARK,
      db: open(),
      schema: SCHEMA,
      renew: (favorite) => ({ ...favorite, id: favorite.url, update_at: new Date().toISOString() }),
      idOf: ({ url }) => url,
    }),
};
