/**
 * An object database in memory. Reads and writes are synchronous. Records are changed only in a write block, the
 * function passed to `write`. When a write block ends, all its changes are written to the file together. If it throws,
 * none of them is kept. Record objects are immutable: a change creates a new object.
 */
import { areSame, type Changes, Collection, changesBetween } from './collection';
import { createReader, type Given, rowOf, storedFields, toRaw } from './records';
import type { DataFor, RecordType, Value } from './schema';
import { joinSections, type Section, writeSections } from './sections';
import { type Row, readRaw, Table } from './table';

export type AnyRecord<Schema> = Schema[keyof Schema];

/** The previous state of each row that a write block has changed, by table and row id. Undefined for new rows. */
type Undo = Map<Table, Map<number, Row | undefined>>;

/**
 * `Schema` maps the name of each record type to the type of its records, as `Records` derives it from the declarations.
 */
export class Database<Schema> {
  private readonly tables: ReadonlyMap<string, Table>;
  private readonly collections = new Map<string, unknown>();
  private readonly listeners = new Set<() => void>();
  private readonly reader = createReader((typeName) => this.table(typeName));
  private version = 0;
  private isOpen = true;
  /** Set while a write block is running. */
  private undo: Undo | null = null;

  constructor(
    types: readonly RecordType[],
    sections: readonly Section[],
    /** Writes the changes of a write block to the file. If this throws, the write block is undone. */
    private readonly commit: (changes: string) => void,
  ) {
    this.tables = new Map(types.map((type) => [type.name, new Table(type)]));
    for (const section of sections) this.tables.get(section.type)?.addSection(section);
  }

  /** Closes the database. Every later read or write throws. */
  close() {
    this.isOpen = false;
  }

  // --- Reading ---

  objects<Name extends keyof Schema & string>(typeName: Name): Collection<Schema[Name]> {
    const table = this.table(typeName);
    const collection = this.collections.get(typeName) ?? this.collect<Name>(table, () => table.all());
    this.collections.set(typeName, collection);
    return collection as Collection<Schema[Name]>;
  }

  /**
   * Returns the records that have this value in a field. Uses an index instead of searching all records. The field must
   * belong to the record itself, not to a linked record.
   */
  objectsWith<Name extends keyof Schema & string, Field extends keyof Schema[Name] & string>(
    typeName: Name,
    field: Field,
    value: Schema[Name][Field] & Value,
  ): Collection<Schema[Name]> {
    const table = this.table(typeName);
    return this.collect(table, () => table.having(field, value));
  }

  /**
   * Returns the records whose field isn't null, in no particular order. Uses an index instead of searching all records.
   */
  objectsWithAny<Name extends keyof Schema & string>(
    typeName: Name,
    field: keyof Schema[Name] & string,
  ): Collection<Schema[Name]> {
    const table = this.table(typeName);
    return this.collect(table, () => table.havingAny(field));
  }

  private collect = <Name extends keyof Schema & string>(table: Table, rows: () => readonly Row[]) =>
    new Collection({
      version: () => this.version,
      rows,
      getReader: this.reader.getReader(table.type),
      record: this.reader.toRecord as (row: Row) => Schema[Name],
    });

  objectForKey<Name extends keyof Schema & string>(typeName: Name, key: string | number): Schema[Name] | undefined {
    const row = this.table(typeName).find(String(key));
    return row && (this.reader.toRecord(row) as Schema[Name]);
  }

  // --- Writing ---

  /**
   * Runs `change` as a write block: either all its changes are stored, or none if it throws. The changes of a write
   * block inside another one are stored when the outer one ends.
   */
  write<Result>(change: () => Result): Result {
    const outer = this.undo;
    const undo: Undo = new Map();
    this.undo = undo;
    try {
      const result = change();
      if (outer) for (const [table, rows] of undo) outer.set(table, new Map([...rows, ...(outer.get(table) ?? [])]));
      else {
        const changes = joinSections([...undo].flatMap(([table, rows]) => this.writeChanges(table, rows)));
        if (changes) this.commit(changes);
        for (const notify of this.listeners) queueMicrotask(notify);
      }
      return result;
    } catch (error) {
      for (const [table, rows] of undo) table.restore(rows);
      this.version++;
      throw error;
    } finally {
      this.undo = outer;
    }
  }

  /**
   * Creates a record, or updates the existing one with the same primary key. An update keeps the values of missing
   * fields. Fields that the schema doesn't contain are ignored.
   */
  save<Name extends keyof Schema & string>(typeName: Name, data: DataFor<Schema[Name]>): Schema[Name] {
    return this.reader.toRecord(this.put(this.table(typeName), data as Given)) as Schema[Name];
  }

  /** Changes the given fields of a stored record. */
  update<Record extends AnyRecord<Schema>>(record: Record, changes: DataFor<Record>): Record {
    const row = this.currentRow(record);
    return this.reader.toRecord(this.put(row.table, changes as Given, row)) as Record;
  }

  /** Deletes all records in memory. The caller must then write the file. */
  clear() {
    for (const table of this.tables.values()) table.clear();
    this.version++;
    for (const notify of this.listeners) queueMicrotask(notify);
  }

  delete(records: AnyRecord<Schema> | Iterable<AnyRecord<Schema>>) {
    const isList = Symbol.iterator in (records as object);
    for (const record of isList ? [...(records as Iterable<AnyRecord<Schema>>)] : [records]) {
      const { table, id } = this.currentRow(record);
      this.replace(table, id, undefined);
    }
  }

  /**
   * Calls the listener soon after this call with empty changes, and then after each write block that changed the
   * collection. Returns a function that removes the listener.
   */
  addListener<Record>(
    collection: Collection<Record>,
    listener: (collection: Collection<Record>, changes: Changes) => void,
  ): () => void {
    let before: readonly Row[] | null = null;
    const notify = () => {
      if (!this.listeners.has(notify)) return;
      const after = collection.rows;
      const last = before;
      before = after;
      if (!last || !areSame(last, after)) listener(collection, changesBetween(last ?? after, after));
    };
    this.listeners.add(notify);
    queueMicrotask(notify);
    return () => void this.listeners.delete(notify);
  }

  /** Returns all records in the format of a database file (see `sections.ts`). */
  toSections = () =>
    [...this.tables.values()].flatMap((table) =>
      writeSections(table.type.name, storedFields(table.type), table.all(), readRaw),
    );

  // --- Private methods ---

  private table(typeName: string): Table {
    if (!this.isOpen) throw new Error('The database is closed');
    const table = this.tables.get(typeName);
    if (!table) throw new Error(`There is no record type ${typeName}`);
    return table;
  }

  private currentRow(record: unknown): Row {
    const row = rowOf(record);
    const current = row && this.table(row.table.type.name).get(row.id);
    if (!current) throw new Error('The record is not stored here, or was deleted');
    return current;
  }

  private put(table: Table, given: Given, changed?: Row): Row {
    const { name, primaryKey } = table.type;
    const key = primaryKey && given[primaryKey];
    const existing = changed ?? (key === undefined ? undefined : table.find(String(key)));
    const raw = toRaw((typeName) => this.table(typeName), this.saveLinked, table, given, existing);
    if (existing && primaryKey && raw[primaryKey] !== readRaw(existing, primaryKey)) {
      throw new Error(`${name}.${primaryKey} is the primary key and can't be changed`);
    }
    const row = { table, id: existing?.id ?? table.nextId(), raw, index: 0 };
    this.replace(table, row.id, row);
    return row;
  }

  /**
   * Returns the primary key of a linked record. Stores the record first, unless the object was read from this database
   * and is therefore already stored.
   */
  private saveLinked = (table: Table, given: Given): string =>
    table.keyOf(rowOf(given)?.table === table ? this.currentRow(given) : this.put(table, given));

  private replace(table: Table, id: number, row: Row | undefined) {
    if (!this.undo) throw new Error('Records are changed inside a write block');
    const changed = this.undo.get(table) ?? new Map<number, Row | undefined>();
    if (!changed.has(id)) changed.set(id, table.get(id));
    this.undo.set(table, changed);
    table.replace(id, row);
    this.version++;
  }

  private writeChanges(table: Table, before: ReadonlyMap<number, Row | undefined>): string[] {
    const { name } = table.type;
    const ids = [...before.keys()];
    const deleted = ids.flatMap((id) => (before.get(id) && !table.get(id) ? { id } : []));
    return [
      ...writeSections(name, [], deleted, () => null),
      ...writeSections(
        name,
        storedFields(table.type),
        ids.flatMap((id) => table.get(id) ?? []),
        readRaw,
      ),
    ];
  }
}
