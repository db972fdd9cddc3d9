/**
 * All records of one type. A record that was read from the file stays in the file's format until one of its fields is
 * read.
 */
import { defaultValue, type Field, type RecordType, type Value } from './schema';
import { Section } from './sections';

/**
 * The stored values of a record. A link to a record with a primary key is stored as that key. A linked record without a
 * primary key is stored with all its values.
 */
export type Raw = { readonly [field: string]: RawValue };
export type RawValue = Value | Raw | readonly (Value | Raw)[];

/** One state of a record. Changing the record creates a new row with the same id. */
export interface Row {
  readonly table: Table;
  /** Number of the record in its table. Records are listed in the order of their ids. */
  readonly id: number;
  /**
   * The record's values. If the record was read from the file, this is instead the section of the file that holds the
   * values of many records, and `index` is this record's position in the section.
   */
  readonly raw: Raw | Section;
  readonly index: number;
  /** The record object that callers of the database get. Created when the record is first read. */
  record?: object;
}

export function readRaw({ table, raw, index }: Row, name: string): RawValue {
  const value = raw instanceof Section ? (raw.read(name, index) as RawValue | undefined) : raw[name];
  // The value is undefined if the field was added to the schema after the record was stored.
  return value === undefined ? defaultValue(table.type.fields[name] as Field) : value;
}

export class Table {
  private unread: Section[] = [];
  private rows = new Map<number, Row>();
  private lastId = 0;
  /** Cached result of `all`. Null until `all` is called, and again after each change of a record. */
  private list: readonly Row[] | null = null;
  /** Cached row ids by primary key. Created when a record is first looked up by its key. */
  private idsByKey: Map<string, number> | null = null;
  /**
   * Cached index for lookups by other fields: the rows by field name, then by the field's value. A field is added when
   * records are first looked up by it.
   */
  private readonly groups = new Map<string, Map<RawValue, Row[]>>();

  constructor(readonly type: RecordType) {}

  addSection(section: Section) {
    this.unread.push(section);
  }

  private get current() {
    if (this.unread.length > 0) this.readSections();
    return this.rows;
  }

  private readSections() {
    for (const raw of this.unread) {
      const isDeletion = raw.fields.length === 0;
      raw.ids.forEach((id, index) => {
        if (isDeletion) this.rows.delete(id);
        else this.rows.set(id, { table: this, id, raw, index });
        if (id > this.lastId) this.lastId = id;
      });
    }
    this.unread = [];
    this.list = null;
  }

  /** Returns all rows. Returns the same array until a record changes. */
  all(): readonly Row[] {
    const { current } = this;
    this.list ??= [...current.values()];
    return this.list;
  }

  get(id: number): Row | undefined {
    return this.current.get(id);
  }

  keyOf(row: Row): string {
    return String(readRaw(row, this.type.primaryKey as string));
  }

  find(key: string): Row | undefined {
    this.idsByKey ??= new Map(this.all().map((row) => [this.keyOf(row), row.id]));
    return this.current.get(this.idsByKey.get(key) ?? 0);
  }

  private groupedBy(field: string) {
    let group = this.groups.get(field);
    if (!group) {
      group = new Map();
      for (const row of this.all()) addTo(group, readRaw(row, field), row);
      this.groups.set(field, group);
    }
    return group;
  }

  /** Returns the rows that have this value in a field. Uses an index instead of searching all rows. */
  having = (field: string, value: RawValue): readonly Row[] => [...(this.groupedBy(field).get(value) ?? [])];

  /** Returns the rows whose field isn't null, in no particular order. Uses an index instead of searching all rows. */
  havingAny = (field: string): readonly Row[] =>
    [...this.groupedBy(field)].flatMap(([value, rows]) => (value === null ? [] : rows));

  nextId(): number {
    if (this.unread.length > 0) this.readSections();
    this.lastId++;
    return this.lastId;
  }

  /** Replaces the row with this id, or deletes it if `row` is undefined. */
  replace(id: number, row: Row | undefined) {
    const before = this.current.get(id);
    if (row) this.rows.set(id, row);
    else this.rows.delete(id);
    if (row && !before) this.idsByKey?.set(this.keyOf(row), id);
    if (before && !row) this.idsByKey?.delete(this.keyOf(before));
    this.list = null;
    for (const [field, group] of this.groups) {
      const rows = before && (group.get(readRaw(before, field)) as Row[]);
      // The row's value in this field has changed, so the row belongs to another group of the index. Appending it there
      // would break the order of the rows, so the index is deleted. The next lookup creates it again.
      if (before && row && readRaw(before, field) !== readRaw(row, field)) this.groups.delete(field);
      else if (rows) rows.splice(rows.lastIndexOf(before), 1, ...(row ? [row] : []));
      else if (row) addTo(group, readRaw(row, field), row);
    }
  }

  clear() {
    this.unread = [];
    this.rows = new Map();
    this.list = null;
    this.idsByKey = null;
    this.groups.clear();
  }

  /** Restores the earlier state of the rows that a failed write block has changed. */
  restore(rows: ReadonlyMap<number, Row | undefined>) {
    for (const [id, row] of rows) this.replace(id, row);
    // Restored rows that the write block had deleted are now at the end of the map, so all rows are sorted by id again.
    this.rows = new Map([...this.rows].sort(([one], [other]) => one - other));
    this.groups.clear();
  }
}

function addTo(group: Map<RawValue, Row[]>, value: RawValue, row: Row) {
  const rows = group.get(value);
  if (rows) rows.push(row);
  else group.set(value, [row]);
}
