/**
 * Converts the rows of the database into the record objects that the rest of the app reads, and objects to be saved
 * into rows.
 */
import type { GetReader } from './query';
import { checkValue, defaultValue, type Field, isValueField, isValueType, type RecordType } from './schema';
import { type Raw, type RawValue, type Row, readRaw, type Table } from './table';

export type Given = { readonly [field: string]: unknown };
type FindTable = (typeName: string) => Table;

const ROW = Symbol('row');

/** Returns the row that a record object was created from, or undefined for any other value. */
export const rowOf = (value: unknown): Row | undefined =>
  typeof value === 'object' && value !== null && ROW in value ? (value[ROW] as Row) : undefined;

/** Whether the file contains this field. Backlinks aren't stored: they are found when they are read. */
const isStored = (field: Field) => isValueField(field) || !('backlinks' in field);

export const storedFields = ({ fields }: RecordType) =>
  Object.entries(fields).flatMap(([name, field]) => (isStored(field) ? name : []));

export function createReader(findTable: FindTable) {
  /**
   * Whether a field is an ordinary property of the record object: a value, or linked records without a primary key. All
   * other fields are getters, which look up the linked records each time they are read.
   */
  function isOwn(field: Field) {
    if (isValueField(field)) return true;
    if ('backlinks' in field) return false;
    const target = 'link' in field ? field.link : field.list;
    return isValueType(target) || !findTable(target).type.primaryKey;
  }

  const prototypes = new Map<RecordType, object>();
  function prototypeOf(type: RecordType): object {
    let prototype = prototypes.get(type);
    if (!prototype) {
      const lookedUp = Object.entries(type.fields).flatMap(([name, field]) => (isOwn(field) ? [] : name));
      prototype = {};
      for (const name of [...lookedUp, ...Object.keys(type.accessors ?? {})]) {
        Object.defineProperty(prototype, name, {
          get(this: object) {
            return readField(rowOf(this) as Row, name);
          },
        });
      }
      prototypes.set(type, prototype);
    }
    return prototype;
  }

  function toRecord(row: Row): object {
    if (!row.record) {
      const { type } = row.table;
      const record = Object.create(prototypeOf(type), { [ROW]: { value: row } });
      for (const [name, field] of Object.entries(type.fields)) if (isOwn(field)) record[name] = readField(row, name);
      row.record = Object.freeze(record) as object;
    }
    return row.record;
  }

  /**
   * Returns the record object for the stored value of a link. If the link is a primary key, this is the record's
   * current state, or null if the record was deleted.
   */
  function linked(typeName: string, held: RawValue): object | null {
    const table = findTable(typeName);
    const row = typeof held === 'string' ? table.find(held) : { table, id: 0, raw: held as Raw, index: 0 };
    return row ? toRecord(row) : null;
  }

  function readField(row: Row, name: string): unknown {
    const { type } = row.table;
    const field = type.fields[name];
    if (!field) {
      const read = type.accessors?.[name] as ((record: object) => unknown) | undefined;
      if (!read) throw new Error(`${type.name} has no field ${name}`);
      return read(toRecord(row));
    }
    if (!isValueField(field) && 'backlinks' in field) {
      return findTable(field.backlinks).having(field.of, row.table.keyOf(row)).map(toRecord);
    }
    const held = readRaw(row, name);
    if (isValueField(field)) return held;
    if ('link' in field) return held === null ? null : linked(field.link, held);
    const items = held as readonly RawValue[];
    return isValueType(field.list) ? items : items.flatMap((item) => linked(field.list, item) ?? []);
  }

  const getReader =
    (type: RecordType): GetReader =>
    (path) => {
      const [name = '', ...rest] = path.split('.');
      const field = type.fields[name];
      if (field && isValueField(field)) return (row) => readRaw(row, name);
      return (row) =>
        rest.reduce<unknown>((value, part) => (value as Given | null)?.[part], readField(row, name)) ?? null;
    };

  return { toRecord, getReader };
}

/**
 * Converts an object to the values that the database stores. Checks the given fields. Missing fields keep the values of
 * the existing record, or get their defaults if the record is new. `saveLinked` stores a linked record and returns its
 * key.
 */
export function toRaw(
  findTable: FindTable,
  saveLinked: (table: Table, given: Given) => string,
  { type }: Table,
  given: Given,
  existing?: Row,
): Raw {
  const toLink = (name: string, typeName: string, value: unknown) => {
    if (typeof value !== 'object' || value === null) throw new Error(`${name} must link a record`);
    const table = findTable(typeName);
    return table.type.primaryKey
      ? saveLinked(table, value as Given)
      : toRaw(findTable, saveLinked, table, value as Given);
  };

  const toHeld = (name: string, field: Field, value: unknown): RawValue => {
    if (isValueField(field)) return checkValue(name, field, value);
    if ('link' in field) return value === null ? null : toLink(name, field.link, value);
    if (!('list' in field) || !Array.isArray(value)) throw new Error(`${name} must be a list`);
    const { list } = field;
    return value.map((item) =>
      isValueType(list) ? checkValue(name, { type: list, optional: true }, item) : toLink(name, list, item),
    );
  };

  const raw: { [field: string]: RawValue } = {};
  for (const [name, field] of Object.entries(type.fields)) {
    if (!isStored(field)) continue;
    const isGiven = given[name] !== undefined;
    raw[name] =
      !isGiven && existing
        ? readRaw(existing, name)
        : toHeld(`${type.name}.${name}`, field, isGiven ? given[name] : defaultValue(field));
  }
  return raw;
}
