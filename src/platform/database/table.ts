/** The records of one type. They stay as they lie in the file until somebody asks for them. */
import { defaultValue, type Field, type RecordType, type Value } from './schema';
import { Section } from './sections';

/** What a record holds of its own. Keyed links are kept as keys, other linked records whole. */
export type Raw = { readonly [field: string]: RawValue };
export type RawValue = Value | Raw | readonly (Value | Raw)[];

/** One state of a record. A change makes a new row under the same number. */
export interface Row {
  readonly table: Table;
  /** Records stand in the order of their numbers. */
  readonly id: number;
  /** The values, or the section in which they lie at `index`. */
  readonly raw: Raw | Section;
  readonly index: number;
  /** What the database's users see. */
  record?: object;
}

export function readRaw({ table, raw, index }: Row, name: string): RawValue {
  const value = raw instanceof Section ? (raw.read(name, index) as RawValue | undefined) : raw[name];
  // The field may be younger than the record.
  return value === undefined ? defaultValue(table.type.fields[name] as Field) : value;
}

export class Table {
  private unread: Section[] = [];
  private rows = new Map<number, Row>();
  private lastId = 0;
  /** Made when they are asked for, and kept until one changes. */
  private list: readonly Row[] | null = null;
  /** Made when a record is first looked up by its key. */
  private idsByKey: Map<string, number> | null = null;
  /** By a field's name and what it holds; made when records are first looked up by that field. */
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

  /** The same list as long as no record changes. */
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

  /** Those that hold the value in the field, found without a look at the others. */
  having = (field: string, value: RawValue): readonly Row[] => [...(this.groupedBy(field).get(value) ?? [])];

  /** Those that hold anything in the field, found in the same way; in no order. */
  havingAny = (field: string): readonly Row[] =>
    [...this.groupedBy(field)].flatMap(([value, rows]) => (value === null ? [] : rows));

  nextId(): number {
    if (this.unread.length > 0) this.readSections();
    this.lastId++;
    return this.lastId;
  }

  /** Without a row, the record is gone. */
  replace(id: number, row: Row | undefined) {
    const before = this.current.get(id);
    if (row) this.rows.set(id, row);
    else this.rows.delete(id);
    if (row && !before) this.idsByKey?.set(this.keyOf(row), id);
    if (before && !row) this.idsByKey?.delete(this.keyOf(before));
    this.list = null;
    for (const [field, group] of this.groups) {
      const rows = before && (group.get(readRaw(before, field)) as Row[]);
      // Among others it would not stand in its place.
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

  /** Brings back rows as they were. */
  restore(rows: ReadonlyMap<number, Row | undefined>) {
    for (const [id, row] of rows) this.replace(id, row);
    // Those that had been deleted stand at the end now.
    this.rows = new Map([...this.rows].sort(([one], [other]) => one - other));
    this.groups.clear();
  }
}

function addTo(group: Map<RawValue, Row[]>, value: RawValue, row: Row) {
  const rows = group.get(value);
  if (rows) rows.push(row);
  else group.set(value, [row]);
}
