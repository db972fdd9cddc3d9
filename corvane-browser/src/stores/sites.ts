/** The stored data of a page, and functions that the databases of history, favourites and tabs share. */
import dayjs from 'dayjs';
import { type Database, type DatabaseDescriptor, optional, type Records, type RecordType } from '@/platform/database';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { fetchLinkPreview } from './linkPreview';

export const siteFields = {
  title: optional('text', ''),
  favicons: { list: 'text' },
  images: { list: 'text' },
  description: optional('text', ''),
} as const satisfies RecordType['fields'];

const storedFields = {
  id: 'text',
  url: 'text',
  ...siteFields,
  /**
   * ISO 8601 in UTC with milliseconds, so that sorting the texts also sorts the times. A record that is saved without a
   * time gets the time at which the app started.
   */
  update_at: optional('text', new Date().toISOString()),
} as const;

/** A record of the history or of the favourites. */
export type StoredSite = Records<readonly [{ name: 'Site'; fields: typeof storedFields }]>['Site'];
export type Site = Omit<StoredSite, 'id'>;

/** Describes a database of pages. `name` is the name of its only record type. */
export function describeSites(name: string, path: string) {
  const Schemas = [{ name, primaryKey: 'id', fields: storedFields }] as const;
  return { Schemas, SchemaRef: name, path, schemaVersion: 2 } satisfies DatabaseDescriptor<typeof Schemas>;
}

export type SitesSchema = Record<string, StoredSite>;

/** Returns all records, newest first. The collection is live: it reflects later changes to the database. */
export const newestFirst = (db: Database<SitesSchema>, schema: string) => db.objects(schema).sorted('update_at', true);

export const localTime = (date?: string | null) => dayjs(date ?? undefined).format('YYYY-MM-DD HH:mm:ss');

// --- The lists of older versions ---

/** An entry of the lists that older versions kept in the key-value storage. @public */
export interface LegacySiteEntry {
  href: string;
  title?: string;
  update_at?: string;
  favicons?: string[];
  images?: string[];
  description?: string;
}

interface LegacyList {
  /** Key of the flag that is set once the list has been imported. */
  flag: string;
  list: string;
  db: Database<SitesSchema>;
  schema: string;
  /**
   * Returns a copy of a record that is already in the database, with a new id and time. The new id has the same form as
   * those that `idOf` gives to imported entries. So a page that is both in the database and in the old list is stored
   * only once.
   */
  renew: (site: StoredSite) => StoredSite;
  idOf: (site: Site) => string;
}

export const toIso = (date?: string | null) => (date && dayjs(date).isValid() ? dayjs(date) : dayjs()).toISOString();

/**
 * Imports the list of an older version, only once. Stores all entries immediately. Then fetches the title and pictures
 * of each page and adds them, unless the user has deleted the entry in the meantime.
 */
export async function importLegacyList({ flag, list, db, schema, renew, idOf }: LegacyList) {
  if (JSON.parse(await keyValueStorage.get(flag, 'false'))) return;
  const entries: unknown = JSON.parse(await keyValueStorage.get(list, '[]'));
  const former = (Array.isArray(entries) ? (entries as LegacySiteEntry[]) : []).map((entry): StoredSite => {
    const { href: url, title = '', update_at, favicons = [], images = [], description = '' } = entry;
    const site = { url, title, update_at: toIso(update_at), favicons, images, description };
    return { ...site, id: idOf(site) };
  });
  const imported = db.write(() => {
    const stored = db.objects(schema).records;
    const sites = [...stored.map((site) => renew({ ...site })), ...former];
    db.delete(stored);
    for (const site of sites) db.save(schema, site);
    return sites;
  });
  for (const { id, url } of imported) {
    fetchLinkPreview(url).then(
      (preview) => {
        if (db.objectForKey(schema, id)) db.write(() => db.save(schema, { id, ...preview }));
      },
      () => {},
    );
  }
  await keyValueStorage.set(flag, 'true');
}
