/** Records of one type that match a query, in an order. A collection is live: it answers what the database holds now. */
import { compileQuery, readPath } from './query';

/** A field, ascending; or fields with a "descending" flag each. */
export type SortOrder = string | readonly (readonly [field: string, descending?: boolean])[];

export interface Source<Record> {
  /** Grows with every change of the database. */
  version(): number;
  records(): readonly Record[];
}

export interface Changes {
  /** Positions in the collection; those of deletions are the old ones. */
  insertions: number[];
  modifications: number[];
  deletions: number[];
}

const compare = (one: unknown, other: unknown) => {
  if (one === other) return 0;
  if (one === null) return -1;
  if (other === null) return 1;
  return (one as string) < (other as string) ? -1 : 1;
};

export class Collection<Record extends object> implements Iterable<Record> {
  private cached: readonly Record[] = [];
  private cachedAt = -1;

  constructor(private readonly source: Source<Record>) {}

  /** The records as they are now; the list itself doesn't change. */
  get records(): readonly Record[] {
    if (this.cachedAt !== this.source.version()) {
      this.cachedAt = this.source.version();
      this.cached = this.source.records();
    }
    return this.cached;
  }

  get length() {
    return this.records.length;
  }

  [Symbol.iterator]() {
    return this.records[Symbol.iterator]();
  }

  private derive(records: (all: readonly Record[]) => readonly Record[]) {
    return new Collection<Record>({ version: this.source.version, records: () => records(this.records) });
  }

  /** The values fill $0, $1, ... of the query. */
  filtered(query: string, ...values: unknown[]) {
    const matches = compileQuery(query);
    return this.derive((all) => all.filter((record) => matches(record, values)));
  }

  /** Records that tie keep their order. */
  sorted(order: SortOrder, descending = false) {
    const keys = typeof order === 'string' ? [[order, descending] as const] : order;
    return this.derive((all) =>
      all.toSorted((one, other) => {
        for (const [field, isDescending] of keys) {
          const difference = compare(readPath(one, field), readPath(other, field));
          if (difference !== 0) return isDescending ? -difference : difference;
        }
        return 0;
      }),
    );
  }
}

/** `identify` answers what stays the same about a record when it is changed. */
export function changesBetween<Record>(
  before: readonly Record[],
  after: readonly Record[],
  identify: (record: Record) => unknown,
): Changes {
  const old = new Map(before.map((record) => [identify(record), record]));
  const kept = new Set(after.map(identify));
  const positions = (list: readonly Record[], isWanted: (record: Record) => boolean) =>
    list.flatMap((record, index) => (isWanted(record) ? index : []));
  return {
    insertions: positions(after, (record) => !old.has(identify(record))),
    modifications: positions(after, (record) => old.has(identify(record)) && old.get(identify(record)) !== record),
    deletions: positions(before, (record) => !kept.has(identify(record))),
  };
}
