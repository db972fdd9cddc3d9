/** The pages visited, one row per address and second. */
import { type Collection, type Database, openDatabase } from '@/platform/database';
import { parseAddress } from '../base/addresses';
import { DAPPS_HISTORY_MIGRATION, DAPPS_HOME_HISTORY } from '../base/constants';
import { describeSites, importLegacyList, localTime, newestFirst, type Site, type StoredSite, toIso } from './sites';

const descriptor = describeSites('Store', 'Store.realm');
const SCHEMA = descriptor.SchemaRef;
const open = () => openDatabase(descriptor);

const MOST_RECENTS = 6;
/** A look at the recent hosts doesn't go further back than this many visits. */
const RECENT_VISITS = 16;
const MOST_SUGGESTIONS = 100;
/** A page could name a thousand addresses of its site. */
const MOST_VISITS = 2_000;
const MOST_VISITS_OF_SITE = 200;

/** What is too much of an address's site, and of all. */
function surplus(db: Database, address: string): StoredSite[] {
  const visits = newestFirst(db, SCHEMA);
  if (visits.length <= MOST_VISITS_OF_SITE) return [];
  const site = parseAddress(address)?.origin;
  const ofSite = visits.records.filter(({ url }) => url === site || url.startsWith(`${site}/`));
  return [...new Set([...ofSite.slice(MOST_VISITS_OF_SITE), ...visits.slice(MOST_VISITS)])];
}

/** The newest visit of each host, in the order of the visits. */
function distinctHosts<Visit extends { url: string }>(visits: Iterable<Visit>, most: number): Visit[] {
  const hosts = new Map<string, Visit>();
  for (const visit of visits) {
    const host = parseAddress(visit.url)?.hostname ?? visit.url;
    if (!hosts.has(host)) hosts.set(host, visit);
    if (hosts.size === most) break;
  }
  return [...hosts.values()];
}

const BATCH_SIZE = 20;

/** Newest first; only those that somebody looks at are read. */
function* visitsFromNow() {
  const visits = newestFirst(open(), SCHEMA);
  for (let start = 0; start < visits.length; start += BATCH_SIZE) {
    yield* withAddress(visits.slice(start, start + BATCH_SIZE));
  }
}

const withAddress = (visits: readonly StoredSite[]) => visits.filter(({ url }) => url !== '');

export const Store = {
  init() {
    open();
    return Store;
  },

  get db(): Collection<StoredSite> {
    return open().objects<StoredSite>(SCHEMA);
  },

  save(visit: Partial<Site> & { url: string }) {
    const db = open();
    db.write(() => {
      db.save<StoredSite>(SCHEMA, { ...visit, id: visit.url + localTime() });
      db.delete(surplus(db, visit.url));
    });
  },

  delete() {
    const db = open();
    db.write(() => db.delete(Store.db));
  },

  /** Newest first, like the two below. */
  get history(): StoredSite[] {
    return withAddress(newestFirst(open(), SCHEMA).records);
  },

  get recents(): StoredSite[] {
    return distinctHosts(withAddress(newestFirst(open(), SCHEMA).slice(0, RECENT_VISITS)), MOST_RECENTS);
  },

  get historyToSuggestions(): StoredSite[] {
    return withAddress(newestFirst(open(), SCHEMA).slice(0, MOST_SUGGESTIONS));
  },

  /** The last visit of each of the hosts visited last, however long ago. */
  latestOfHosts: (most: number): StoredSite[] => distinctHosts(visitsFromNow(), most),

  /** Answers the function that ends it. */
  historyListener: (callback: (visits: Collection<StoredSite>) => void) =>
    open().addListener(newestFirst(open(), SCHEMA), callback),

  /** Takes over the history that older versions kept elsewhere. */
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
