/**
 * An object database in memory. Reads and writes don't wait; each write block stands or falls as a whole and is handed
 * to the file at once. Records are never changed in place: a new one takes the place of the old.
 */
import { type Changes, Collection, changesBetween } from './collection';
import {
  checkValue,
  type DatabaseDescriptor,
  defaultValue,
  type RecordType,
  type Value,
  type ValueField,
} from './schema';

/** What a record holds of its own. Keyed links are kept as keys, other linked records whole. */
type Raw = { [field: string]: Value | Raw | readonly (string | Raw)[] };

export interface StoredRow {
  type: string;
  key: string;
  /** JSON of the record; null deletes it. */
  json: string | null;
}

export type Commit = (rows: readonly StoredRow[]) => void;

interface Row {
  key: string;
  /** Rows keep their place however often they are changed. */
  order: number;
  json?: string;
  raw?: Raw;
  record?: object;
}

interface Table {
  type: RecordType;
  rows: Map<string, Row>;
  nextOrder: number;
}

const ROW = Symbol('row');
type Stored = { readonly [ROW]: { table: Table; row: Row } };
const isStored = (value: unknown): value is Stored => typeof value === 'object' && value !== null && ROW in value;

const toValueField = (field: ValueField | ValueField['type']): ValueField =>
  typeof field === 'string' ? { type: field } : field;

export class Database {
  private readonly tables = new Map<string, Table>();
  private readonly prototypes = new Map<string, object>();
  private readonly listeners = new Set<() => void>();
  private readonly collections = new Map<string, Collection<object>>();
  private version = 0;
  /** While a block runs: the rows that it changed, as they were. */
  private undo: Map<Table, Map<string, Row | undefined>> | null = null;

  constructor(
    descriptor: DatabaseDescriptor,
    rows: readonly StoredRow[],
    private readonly commit: Commit,
  ) {
    for (const type of descriptor.Schemas) this.tables.set(type.name, { type, rows: new Map(), nextOrder: 0 });
    for (const type of descriptor.Schemas) this.prototypes.set(type.name, this.createPrototype(type));
    for (const { type, key, json } of rows) {
      const table = this.tables.get(type);
      if (!table || json === null) continue;
      // Without a primary key, records are numbered as they come.
      const order = table.type.primaryKey ? table.nextOrder : Number(key);
      table.rows.set(key, { key, json, order });
      table.nextOrder = order + 1;
    }
  }

  // --- Reading ---

  objects<Record extends object>(typeName: string): Collection<Record> {
    const known = this.collections.get(typeName);
    if (known) return known as Collection<Record>;
    const table = this.table(typeName);
    const collection = new Collection<object>({
      version: () => this.version,
      records: () => [...table.rows.values()].map((row) => this.record(table, row)),
    });
    this.collections.set(typeName, collection);
    return collection as Collection<Record>;
  }

  objectForKey<Record extends object>(typeName: string, key: string | number): Record | undefined {
    const table = this.table(typeName);
    const row = table.rows.get(String(key));
    return row && (this.record(table, row) as Record);
  }

  // --- Writing ---

  /** What the function changes is stored together, or not at all when it fails. A block inside a block is part of it. */
  write<Result>(change: () => Result): Result {
    if (this.undo) return change();
    this.undo = new Map();
    try {
      const result = change();
      const rows = this.changedRows();
      if (rows.length > 0) this.commit(rows);
      return result;
    } catch (error) {
      this.undoChanges();
      throw error;
    } finally {
      const isChanged = this.undo.size > 0;
      this.undo = null;
      if (isChanged) for (const notify of [...this.listeners]) notify();
    }
  }

  /**
   * Makes a record, or changes the one with the same primary key: fields that aren't given stay as they are. Unknown
   * fields are ignored.
   */
  save<Record extends object>(typeName: string, data: Partial<Record>): Record {
    const table = this.table(typeName);
    const { primaryKey } = table.type;
    const key = primaryKey ? (data as { readonly [field: string]: unknown })[primaryKey] : table.nextOrder;
    return this.put(table, String(key ?? ''), data) as Record;
  }

  /** Changes some fields of a stored record. */
  update<Record extends object>(record: Record, changes: Partial<Record>): Record {
    if (!isStored(record)) throw new Error('Only stored records can be changed');
    return this.put(record[ROW].table, record[ROW].row.key, changes) as Record;
  }

  delete(records: object | Iterable<object>) {
    for (const record of Symbol.iterator in records ? [...records] : [records]) {
      if (!isStored(record)) throw new Error('Only stored records can be deleted');
      this.replace(record[ROW].table, record[ROW].row.key, undefined);
    }
  }

  /** Calls after each block that changed the collection. Answers the function that ends it. */
  addListener<Record extends object>(
    collection: Collection<Record>,
    listener: (collection: Collection<Record>, changes: Changes) => void,
  ): () => void {
    let before = collection.records;
    const notify = () => {
      const after = collection.records;
      const changes = changesBetween(before, after, (record) => (record as unknown as Stored)[ROW].row.key);
      before = after;
      if (Object.values(changes).some((positions) => positions.length > 0)) listener(collection, changes);
    };
    this.listeners.add(notify);
    return () => void this.listeners.delete(notify);
  }

  // --- Inside ---

  private table(name: string): Table {
    const table = this.tables.get(name);
    if (!table) throw new Error(`There is no record type ${name}`);
    return table;
  }

  private raw(row: Row): Raw {
    row.raw ??= JSON.parse(row.json as string) as Raw;
    return row.raw;
  }

  private put(table: Table, key: string, data: object): object {
    const existing = table.rows.get(key);
    const raw = this.toRaw(table.type, data as { readonly [field: string]: unknown }, existing && this.raw(existing));
    const row: Row = { key, raw, order: existing?.order ?? table.nextOrder++ };
    this.replace(table, key, row);
    return this.record(table, row);
  }

  private replace(table: Table, key: string, row: Row | undefined) {
    if (!this.undo) throw new Error('Records are changed inside a write block');
    const changed = this.undo.get(table) ?? new Map<string, Row | undefined>();
    this.undo.set(table, changed);
    if (!changed.has(key)) changed.set(key, table.rows.get(key));
    if (row) table.rows.set(key, row);
    else table.rows.delete(key);
    this.version++;
  }

  private undoChanges() {
    for (const [table, rows] of this.undo ?? []) {
      for (const [key, row] of rows) {
        if (row) table.rows.set(key, row);
        else table.rows.delete(key);
      }
      // Rows that were deleted and are back stand at the end.
      table.rows = new Map([...table.rows].sort(([, one], [, other]) => one.order - other.order));
    }
    this.version++;
  }

  private changedRows = () =>
    [...(this.undo ?? [])].flatMap(([table, rows]) => [...rows.keys()].map((key) => this.storedRow(table, key)));

  private storedRow(table: Table, key: string): StoredRow {
    const row = table.rows.get(key);
    return { type: table.type.name, key, json: row ? JSON.stringify(row.raw) : null };
  }

  /** Checks what is given and fills in what isn't: from the record that is there, or from the defaults. */
  private toRaw(type: RecordType, given: { readonly [field: string]: unknown }, existing?: Raw): Raw {
    const raw: Raw = {};
    for (const [name, field] of Object.entries(type.fields)) {
      const value = given[name];
      if (typeof field === 'object' && 'backlinks' in field) continue;
      if (value === undefined && existing && name in existing) raw[name] = existing[name] as Value;
      else if (typeof field === 'object' && 'link' in field) raw[name] = value ? this.link(field.link, value) : null;
      else if (typeof field === 'object' && 'list' in field) {
        raw[name] = [...((value ?? []) as Iterable<object>)].map((item) => this.link(field.list, item));
      } else {
        const valueField = toValueField(field);
        raw[name] = checkValue(type, name, valueField, value === undefined ? defaultValue(valueField) : value);
      }
    }
    return raw;
  }

  private link(typeName: string, value: unknown): string | Raw {
    const { type } = this.table(typeName);
    if (!type.primaryKey) return this.toRaw(type, value as Record<string, unknown>);
    const stored = isStored(value) ? value : (this.save(typeName, value as object) as unknown as Stored);
    return stored[ROW].row.key;
  }

  private record(table: Table, row: Row): object {
    row.record ??= this.build(table.type, this.raw(row), { table, row });
    return row.record;
  }

  /** Keyed links are looked up when they are read, all else is a plain property. */
  private build(type: RecordType, raw: Raw, origin?: { table: Table; row: Row }): object {
    const record: Record<string, unknown> = Object.create(this.prototypes.get(type.name) as object);
    if (origin) Object.defineProperty(record, ROW, { value: origin });
    for (const [name, field] of Object.entries(type.fields)) {
      const value = raw[name];
      if (typeof field === 'string' || 'type' in field) {
        // A field that is younger than the record.
        record[name] = value === undefined ? (defaultValue(toValueField(field)) ?? null) : value;
        continue;
      }
      const target = 'link' in field ? field.link : 'list' in field ? field.list : undefined;
      if (!target || this.table(target).type.primaryKey) continue;
      const part = (held: unknown) => this.build(this.table(target).type, held as Raw);
      record[name] = 'list' in field ? ((value ?? []) as readonly unknown[]).map(part) : value ? part(value) : null;
    }
    return Object.freeze(record);
  }

  /** What is looked up or worked out when it is read: keyed links and lists, backlinks, accessors. */
  private createPrototype(type: RecordType): object {
    const getters: Record<string, (record: Stored) => unknown> = { ...(type.accessors as object) };
    const held = (record: Stored, name: string) => this.raw(record[ROW].row)[name];
    for (const [name, field] of Object.entries(type.fields)) {
      if (typeof field === 'string' || 'type' in field) continue;
      if ('backlinks' in field) {
        const isLinkTo = (key: string) => (record: object) => {
          const linked = (record as Record<string, unknown>)[field.of];
          return isStored(linked) && linked[ROW].row.key === key;
        };
        getters[name] = (record) => this.objects(field.backlinks).records.filter(isLinkTo(record[ROW].row.key));
      } else if ('link' in field) {
        if (!this.table(field.link).type.primaryKey) continue;
        getters[name] = (record) => this.objectForKey(field.link, (held(record, name) ?? '') as string) ?? null;
      } else if (this.table(field.list).type.primaryKey) {
        getters[name] = (record) =>
          ((held(record, name) ?? []) as string[]).flatMap((key) => this.objectForKey(field.list, key) ?? []);
      }
    }
    const properties = Object.entries(getters).map(([name, read]) => [
      name,
      {
        get(this: Stored) {
          return read(this);
        },
      },
    ]);
    return Object.create(Object.prototype, Object.fromEntries(properties));
  }
}
