/** Records of one type that match a query, in an order. A collection is live: it answers what the database holds now. */
import { compileQuery, type Path } from './query';
import type { Row } from './table';

/** A field, ascending; or fields with a "descending" flag each. */
export type SortOrder = string | readonly (readonly [field: string, descending?: boolean])[];

export interface Source<Record> {
  /** Grows with every change of the database. */
  version(): number;
  rows(): readonly Row[];
  read(row: Row, path: Path): unknown;
  record(row: Row): Record;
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
  private current: readonly Row[] = [];
  private currentRecords: readonly Record[] | null = null;
  private version = -1;

  constructor(private readonly source: Source<Record>) {}

  /** As they are now; the list itself doesn't change. */
  get rows(): readonly Row[] {
    if (this.version !== this.source.version()) {
      this.version = this.source.version();
      this.current = this.source.rows();
      this.currentRecords = null;
    }
    return this.current;
  }

  get records(): readonly Record[] {
    const { rows } = this;
    this.currentRecords ??= rows.map(this.source.record);
    return this.currentRecords;
  }

  /** Some of the records; of a long list the others are not even read. */
  slice(start?: number, end?: number): Record[] {
    return this.rows.slice(start, end).map(this.source.record);
  }

  get length() {
    return this.rows.length;
  }

  [Symbol.iterator]() {
    return this.records[Symbol.iterator]();
  }

  private derive(choose: (rows: readonly Row[]) => readonly Row[]) {
    return new Collection<Record>({ ...this.source, rows: () => choose(this.rows) });
  }

  /** The values fill $0, $1, ... of the query. */
  filtered(query: string, ...values: unknown[]) {
    const matches = compileQuery(query, values);
    const { read } = this.source;
    return this.derive((rows) => rows.filter((row) => matches((path) => read(row, path))));
  }

  /** Records that tie keep their order. */
  sorted(order: SortOrder, descending = false) {
    const keys = (typeof order === 'string' ? [[order, descending] as const] : order).map(
      ([field, isDescending]) => [field.split('.'), isDescending ? -1 : 1] as const,
    );
    const { read } = this.source;
    return this.derive((rows) =>
      rows
        .map((row) => ({ row, values: keys.map(([path]) => read(row, path)) }))
        .sort((one, other) => {
          for (const [index, [, direction]] of keys.entries()) {
            const difference = compare(one.values[index], other.values[index]);
            if (difference !== 0) return difference * direction;
          }
          return 0;
        })
        .map(({ row }) => row),
    );
  }
}

/** When records changed places, all count as deleted and inserted. */
export function changesBetween(before: readonly Row[], after: readonly Row[]): Changes {
  const old = new Map(before.map((row) => [row.id, row]));
  const now = new Set(after.map(({ id }) => id));
  const stayed = before.filter(({ id }) => now.has(id));
  const isInOrder = after.filter(({ id }) => old.has(id)).every(({ id }, index) => id === stayed[index]?.id);

  const isKept = ({ id }: Row) => isInOrder && old.has(id) && now.has(id);
  const positions = (rows: readonly Row[], isWanted: (row: Row) => boolean) =>
    rows.flatMap((row, index) => (isWanted(row) ? index : []));
  return {
    insertions: positions(after, (row) => !isKept(row)),
    modifications: positions(after, (row) => isKept(row) && old.get(row.id) !== row),
    deletions: positions(before, (row) => !isKept(row)),
  };
}
