/** The user's favourite pages. The id of each is the address that it was added under. */
import { type Collection, type Migration, openDatabase } from '@/platform/database';
import { DAPPS_BOOKMARK, DAPPS_BOOKMARK_MIGRATION } from '../base/constants';
import { describeSites, importLegacyList, newestFirst, type StoredSite } from './sites';

const descriptor = describeSites('Bookmarks', 'Bookmarks.realm');
const SCHEMA = descriptor.SchemaRef;

/** The first version kept no times. */
const giveTimes: Migration = (before, after) => {
  const update_at = new Date().toISOString();
  for (const favorite of before.objects<StoredSite>(SCHEMA)) after.save(SCHEMA, { ...favorite, update_at });
};
const open = () => openDatabase(descriptor, giveTimes);

export const Bookmarks = {
  init() {
    open();
    return Bookmarks;
  },

  get db(): Collection<StoredSite> {
    return open().objects<StoredSite>(SCHEMA);
  },

  /** Live, newest first. */
  get all(): Collection<StoredSite> {
    return newestFirst(open(), SCHEMA);
  },

  /** Fields that aren't given keep what they hold. */
  save(favorite: Partial<StoredSite> & { id: string }) {
    const db = open();
    db.write(() => db.save<StoredSite>(SCHEMA, favorite));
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

  /** Takes over the favourites that older versions kept elsewhere. */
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
