/** The history of visited pages. Two visits to the same URL within a second share a record. */
import { type Collection, type Database, openDatabase } from '@/platform/database';
import { DAPPS_HISTORY_MIGRATION, DAPPS_HOME_HISTORY } from '../base/constants';
import { toURL } from '../base/urls';
import {
  describeSites,
  importLegacyList,
  localTime,
  newestFirst,
  type Site,
  type SitesSchema,
  type StoredSite,
  toIso,
} from './sites';

const descriptor = describeSites('Store', 'Store.realm');
const SCHEMA = descriptor.SchemaRef;
const open = () => openDatabase(descriptor);

const MOST_RECENTS = 6;
/** The number of newest visits in which `recents` looks for different hosts. */
const RECENT_VISITS = 16;
const MOST_SUGGESTIONS = 100;
/**
 * `MOST_VISITS` is the maximum number of stored visits, `MOST_VISITS_OF_SITE` the maximum for a single site. Without
 * the second limit, a page that opens a thousand URLs of its own site could push all other sites out of the history.
 */
const MOST_VISITS = 2_000;
const MOST_VISITS_OF_SITE = 200;

/**
 * Returns the visits to delete after a visit to `url`: those beyond the limit for its site, and those beyond the
 * total limit.
 */
function surplus(db: Database<SitesSchema>, url: string): StoredSite[] {
  const visits = newestFirst(db, SCHEMA);
  if (visits.length <= MOST_VISITS_OF_SITE) return [];
  const site = toURL(url)?.origin;
  const ofSite = visits.records.filter((visit) => visit.url === site || visit.url.startsWith(`${site}/`));
  return [...new Set([...ofSite.slice(MOST_VISITS_OF_SITE), ...visits.slice(MOST_VISITS)])];
}

/** Returns the newest visit of each host, for at most `maxHosts` hosts. Expects the newest visits first. */
function distinctHosts<Visit extends { url: string }>(visits: Iterable<Visit>, maxHosts: number): Visit[] {
  const hosts = new Map<string, Visit>();
  for (const visit of visits) {
    const host = toURL(visit.url)?.hostname ?? visit.url;
    if (!hosts.has(host)) hosts.set(host, visit);
    if (hosts.size === maxHosts) break;
  }
  return [...hosts.values()];
}

const BATCH_SIZE = 20;

/** Yields the visits, newest first. Reads them in small batches, because callers usually stop after a few. */
function* visitsFromNow() {
  const visits = newestFirst(open(), SCHEMA);
  for (let start = 0; start < visits.length; start += BATCH_SIZE) {
    yield* withURL(visits.slice(start, start + BATCH_SIZE));
  }
}

const withURL = (visits: readonly StoredSite[]) => visits.filter(({ url }) => url !== '');

export const Store = {
  init() {
    open();
    return Store;
  },

  get db(): Collection<StoredSite> {
    return open().objects(SCHEMA);
  },

  save(visit: Partial<Site> & { url: string }) {
    const db = open();
    db.write(() => {
      db.save(SCHEMA, { ...visit, id: visit.url + localTime() });
      db.delete(surplus(db, visit.url));
    });
  },

  delete() {
    const db = open();
    db.write(() => db.delete(Store.db));
  },

  /** All visits, newest first. */
  get history(): StoredSite[] {
    return withURL(newestFirst(open(), SCHEMA).records);
  },

  get recents(): StoredSite[] {
    return distinctHosts(withURL(newestFirst(open(), SCHEMA).slice(0, RECENT_VISITS)), MOST_RECENTS);
  },

  get historyToSuggestions(): StoredSite[] {
    return withURL(newestFirst(open(), SCHEMA).slice(0, MOST_SUGGESTIONS));
  },

  /** Returns the newest visit of each of the last visited hosts. Unlike `recents`, searches the whole history. */
  latestOfHosts: (maxHosts: number): StoredSite[] => distinctHosts(visitsFromNow(), maxHosts),

  /**
   * Calls `callback` once at first and then after each change of the history. Returns a function that removes the
   * callback.
   */
  historyListener: (callback: (visits: Collection<StoredSite>) => void) =>
    open().addListener(newestFirst(open(), SCHEMA), callback),

  /** Imports the history that older versions kept in the key-value storage. */
  runMigration: () =>
    importLegacyList({
      flag: DAPPS_HISTORY_MIGRATION,
      list: DAPPS_HOME_HISTORY,
      db: open(),
      schema: SCHEMA,
      renew: (visit) => ({
        ...visit,
        id: visit.url + localTime(visit.update_at),
        update_at: toIso(visit.update_at),
      }),
      idOf: ({ url, update_at }) => url + localTime(update_at),
    }),
};

export const clearHistory = () => Store.delete();
