/** The stored data of a page, and functions that the databases of history, favourites and tabs share. */
import dayjs from 'dayjs';
import type { Database, DatabaseDescriptor, RecordType } from '@/platform/database';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { fetchLinkPreview } from './linkPreview';

export interface Site {
  url: string;
  title: string | null;
  /** ISO 8601 in UTC with milliseconds, so that sorting the texts also sorts the times. */
  update_at: string | null;
  favicons: readonly (string | null)[];
  images: readonly (string | null)[];
  description: string | null;
}

/** A record of the history or of the favourites. */
export interface StoredSite extends Site {
  id: string;
}

const text = (value: string) => ({ type: 'text', optional: true, default: value }) as const;

export const siteFields = {
  title: text(''),
  favicons: { list: 'text' },
  images: { list: 'text' },
  description: text(''),
} as const satisfies RecordType['fields'];

/** Describes a database of pages. A record that is saved without a time gets the time at which the app started. */
export const describeSites = (name: string, file: string): DatabaseDescriptor => ({
  Schemas: [
    {
      name,
      primaryKey: 'id',
      fields: { id: 'text', url: 'text', ...siteFields, update_at: text(new Date().toISOString()) },
    },
  ],
  SchemaRef: name,
  path: file,
  schemaVersion: 2,
});

/** Returns all records, newest first. The collection is live: it reflects later changes to the database. */
export const newestFirst = (db: Database, schema: string) => db.objects<StoredSite>(schema).sorted('update_at', true);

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
  db: Database;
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
    const stored = db.objects<StoredSite>(schema).records;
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
