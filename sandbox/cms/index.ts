/**
 * The headless CMS that the wallet loads content from: the search API that the CMS's client uses, over the documents in
 * this folder.
 */
import { type BackEnd, Reply, type SandboxRequest, type SandboxWorld } from '../types.ts';
import { createDocuments, type Document } from './documents.ts';
import { drawPicture } from './pictures.ts';

/**
 * Answers a search by building the documents for the request's origin and the world's clock,
 * keeping those that fit the language and every filter, then sorting them and cutting out one
 * page. Filters are read as pairs of path and value, and `fieldAt` resolves the paths for
 * filtering and sorting alike. Nothing is kept here between requests.
 */
const REF = 'sandbox';

/**
 * Ignores the first part of a path such as "my.token_info.uid". A path for another document type
 * gives undefined, which equals no string or boolean filter.
 */
function fieldAt(document: Document, path: string): unknown {
  if (path === 'document.type') return document.type;
  if (path === 'document.tags') return document.tags;
  const [, type, field = '', ofEntry] = path.split('.');
  if (type !== document.type) return undefined;
  const held = field === 'uid' ? document.uid : document.data[field];
  // A path such as "my.type.group.field" means `field` in every entry of the group.
  return ofEntry ? (held as Record<string, unknown>[]).map((entry) => entry[ofEntry]) : held;
}

type Wanted = string | boolean | string[];

/**
 * Reads search filters, such as [[at(my.type.field, "value")][at(my.type.switch, true)][at(document.tags,
 * ["one","two"])]].
 */
function readFilters(query: URLSearchParams) {
  return query.getAll('q').flatMap((q) =>
    [...q.matchAll(/at\(([\w.]+),\s*(\[[^\]]*\]|"(?:[^"\\]|\\.)*"|true|false)\)/g)].map(([, path, value]) => ({
      path: path as string,
      value: JSON.parse(value as string) as Wanted,
    })),
  );
}

/**
 * A list as filter demands all its tags. A single value must equal the field or, if the field
 * holds a list, be one of its items.
 */
const matches = (document: Document, path: string, value: Wanted) => {
  const held = fieldAt(document, path);
  if (Array.isArray(value)) return value.every((tag) => (held as string[]).includes(tag));
  return Array.isArray(held) ? held.includes(value) : held === value;
};

/**
 * Understands one ordering, and otherwise keeps the order of the documents. Numbers inside the
 * texts compare by value, so "9" comes before "10".
 */
function sortBy(documents: Document[], orderings: string | null) {
  const [, path, direction] = orderings?.match(/^\[([\w.]+)( desc)?\]$/) ?? [];
  if (!path) return documents;
  const sign = direction ? -1 : 1;
  return [...documents].sort(
    (a, b) => sign * String(fieldAt(a, path)).localeCompare(String(fieldAt(b, path)), 'en', { numeric: true }),
  );
}

export function createCms(world: SandboxWorld): BackEnd {
  const search = ({ query, origin }: SandboxRequest) => {
    const lang = query.get('lang') ?? 'en-us';
    const filters = readFilters(query);
    const found = createDocuments(origin, world.now()).filter(
      (document) =>
        (lang === '*' || document.lang === lang) && filters.every(({ path, value }) => matches(document, path, value)),
    );
    const pageSize = Math.min(Number(query.get('pageSize') ?? 20), 100);
    const page = Number(query.get('page') ?? 1);
    // Pages count from 1. With 45 matches and a page size of 20, page 3 takes positions 40 to 59,
    // so it returns 5 results and has no next page.
    const results = sortBy(found, query.get('orderings')).slice((page - 1) * pageSize, page * pageSize);
    const totalPages = Math.ceil(found.length / pageSize);
    return {
      page,
      results_per_page: pageSize,
      results_size: results.length,
      total_results_size: found.length,
      total_pages: totalPages,
      next_page: page < totalPages ? `${origin}/cms/api/v2/documents/search?page=${page + 1}` : null,
      prev_page: null,
      results,
    };
  };

  return {
    prefix: '/cms',
    routes: {
      'GET /api/v2': () => ({
        refs: [{ id: 'master', ref: REF, label: 'Master', isMasterRef: true }],
        integrationFieldsRef: null,
        languages: ['en-us', 'pt-br', 'es-es'].map((id) => ({ id, name: id })),
        types: {},
        tags: [],
        bookmarks: {},
        forms: {},
      }),
      'GET /api/v2/documents/search': search,
      'GET /pictures/:name': ({ params }) =>
        new Reply(200, drawPicture((params.name as string).replace(/\.svg$/, '')), { 'content-type': 'image/svg+xml' }),
    },
  };
}
