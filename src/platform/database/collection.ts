/**
 * Lists of database records that match a query, in a given order. A `Collection` is live: each read returns the records
 * that match at that moment.
 */
import { compileQuery, type GetReader } from './query';
import type { Checked, Path, Values } from './queryTypes';
import type { Row } from './table';

/**
 * The name of a field to sort by, in ascending order. Or a list of several fields, each with a flag for descending
 * order.
 */
export type SortOrder<Record> = Path<Record> | readonly (readonly [field: Path<Record>, descending?: boolean])[];

export interface Source<Record> {
  /**
   * Increases with every change of the database. A collection compares it with the version of its cached rows to detect
   * that they are outdated.
   */
  version(): number;
  rows(): readonly Row[];
  getReader: GetReader;
  record(row: Row): Record;
}

export interface Changes {
  /**
   * Indexes of the changed records in the collection. `insertions` and `modifications` refer to the collection after
   * the change, `deletions` to the collection before it.
   */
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

export class Collection<Record> implements Iterable<Record> {
  private current: readonly Row[] = [];
  private currentRecords: readonly Record[] | null = null;
  private version = -1;

  constructor(private readonly source: Source<Record>) {}

  /**
   * Returns the rows that match at this moment. The returned array never changes: after a change of the database, the
   * next read returns a new array.
   */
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

  /** Returns some of the records. The objects of all other records aren't created, which saves time with long lists. */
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

  /** Returns a live collection of the records that match the query. `values` replace $0, $1, ... in the query. */
  filtered<Query extends string>(query: Checked<Record, Query>, ...values: Values<Record, Query>) {
    const matches = compileQuery(query)(this.source.getReader, values);
    return this.derive((rows) => rows.filter(matches));
  }

  /**
   * Returns the `count` matching records with the highest numbers in a field, highest first. The result is the same as
   * with `filtered`, `sorted` and `slice`. But this is faster, because a record whose number is too low is skipped
   * without evaluating the query.
   */
  highest<Query extends string>(
    field: Path<Record>,
    count: number,
    query: Checked<Record, Query>,
    ...values: Values<Record, Query>
  ): Record[] {
    const { rows } = this;
    const read = this.source.getReader(field) as (row: Row) => number;
    const matches = compileQuery(query)(this.source.getReader, values);
    const found: { row: Row; number: number }[] = [];
    // Starts with the latest records, which are at the end. If the field is a time, they have the highest numbers, so
    // that most other records are skipped.
    for (let index = rows.length - 1; index >= 0; index--) {
      const row = rows[index] as Row;
      const number = read(row);
      const last = found[count - 1];
      if ((last && number < last.number) || !matches(row)) continue;
      const place = found.findIndex((other) => other.number <= number);
      found.splice(place < 0 ? found.length : place, 0, { row, number });
      found.length = Math.min(found.length, count);
    }
    return found.map(({ row }) => this.source.record(row));
  }

  /** Returns a live collection in the given order. Records with equal values keep their order. */
  sorted(order: SortOrder<Record>, descending = false) {
    const keys = typeof order === 'string' ? [[order, descending] as const] : order;
    const readers = keys.map(([path]) => this.source.getReader(path));
    return this.derive((rows) => {
      const columns = readers.map((read) => rows.map(read));
      const compareRows = (one: number, other: number) => {
        for (let index = 0; index < columns.length; index++) {
          const difference = compare(columns[index]?.[one], columns[index]?.[other]);
          if (difference !== 0) return keys[index]?.[1] ? -difference : difference;
        }
        return 0;
      };
      return rows
        .map((_, position) => position)
        .sort(compareRows)
        .map((position) => rows[position] as Row);
    });
  }
}

/**
 * Whether two lists contain the same rows. An unchanged list is usually the same array, so identity is checked first.
 */
export const areSame = (before: readonly Row[], after: readonly Row[]) =>
  before === after || (before.length === after.length && before.every((row, index) => row === after[index]));

/**
 * Returns the differences between two lists of rows. They are computed only when a listener reads them. If any records
 * changed their order, all records count as deleted and inserted.
 */
export function changesBetween(before: readonly Row[], after: readonly Row[]): Changes {
  let found: Changes | undefined;
  const find = () => {
    found ??= findChanges(before, after);
    return found;
  };
  return {
    get insertions() {
      return find().insertions;
    },
    get modifications() {
      return find().modifications;
    },
    get deletions() {
      return find().deletions;
    },
  };
}

function findChanges(before: readonly Row[], after: readonly Row[]): Changes {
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
