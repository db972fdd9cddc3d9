/** What the browser keeps of a page, and what its three files of records have in common. */
import dayjs from 'dayjs';
import type { Database, DatabaseDescriptor, RecordType } from '@/platform/database';
import { keyValueStorage } from '@/wallet/keyValueStorage';
import { fetchLinkPreview } from './linkPreview';

export interface Site {
  url: string;
  title: string | null;
  /** ISO 8601 in UTC with milliseconds: sorted as text, the times are sorted. */
  update_at: string | null;
  favicons: readonly (string | null)[];
  images: readonly (string | null)[];
  description: string | null;
}

/** A visit or a favourite. */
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

/** A record whose time isn't given counts as of the start of this run. */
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

/** Live: it answers what is stored now. */
export const newestFirst = (db: Database, schema: string) => db.objects<StoredSite>(schema).sorted('update_at', true);

export const localTime = (date?: string | null) => dayjs(date ?? undefined).format('YYYY-MM-DD HH:mm:ss');

// --- The lists of older versions ---

/** An entry of the lists that older versions kept as key-value entries. @public */
export interface LegacySiteEntry {
  href: string;
  title?: string;
  update_at?: string;
  favicons?: string[];
  images?: string[];
  description?: string;
}

interface LegacyList {
  /** Set once the list was taken over. */
  flag: string;
  list: string;
  db: Database;
  schema: string;
  /** What a stored record becomes. */
  renew: (site: StoredSite) => StoredSite;
  idOf: (site: Site) => string;
}

export const toIso = (date?: string | null) => (date && dayjs(date).isValid() ? dayjs(date) : dayjs()).toISOString();

/**
 * Takes an older list over, once. All of it is stored at once; pictures and titles follow as the pages answer, unless
 * the user has deleted the record by then.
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
