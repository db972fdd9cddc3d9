/**
 * How record types are written down. A field is the name of its type, or a record that says more:
 *
 *     const Balance: RecordType = {
 *       name: 'Balance',
 *       primaryKey: 'id',
 *       fields: {
 *         id: 'text',
 *         value: { type: 'text', default: '0' },
 *         reservedValue: { type: 'text', optional: true, default: '0' },
 *         asset: { link: 'Asset' },
 *         labels: { list: 'text' },
 *       },
 *     };
 *
 * A link or list of a type with a primary key refers to records that stand on their own; without one, the linked record
 * is a part of the record that links it. Links may always be empty. Backlinks are computed, as are accessors.
 *
 * Raise the file's `schemaVersion` with every change here. What a migration still reads has to stay.
 */
export type ValueType = 'text' | 'int' | 'double' | 'bool';
export type Value = string | number | boolean | null;

export interface ValueField {
  type: ValueType;
  /** May hold null. */
  optional?: boolean;
  default?: Value | (() => Value);
}

export type Field =
  | ValueType
  | ValueField
  | { link: string }
  /** Of records, or of values that may be null. */
  | { list: string }
  /** The records of a type whose link field points here. */
  | { backlinks: string; of: string };

export interface RecordType {
  name: string;
  primaryKey?: string;
  fields: Readonly<Record<string, Field>>;
  /** Properties that are worked out from the record. */
  accessors?: Readonly<Record<string, (record: never) => unknown>>;
}

export interface DatabaseDescriptor {
  Schemas: readonly RecordType[];
  /** The record type that the file's main store serves. */
  SchemaRef: string;
  path: string;
  schemaVersion: number;
}

const CHECKS: Readonly<Record<ValueType, (value: unknown) => boolean>> = {
  text: (value) => typeof value === 'string',
  int: Number.isSafeInteger,
  double: Number.isFinite,
  bool: (value) => typeof value === 'boolean',
};

export const isValueType = (name: string): name is ValueType => Object.hasOwn(CHECKS, name);

export const isValueField = (field: Field): field is ValueType | ValueField =>
  typeof field === 'string' || 'type' in field;

const toValueField = (field: ValueType | ValueField): ValueField =>
  typeof field === 'string' ? { type: field } : field;

/** What a field holds that isn't given; null where something has to be. */
export function defaultValue(field: Field): Value | readonly [] {
  if (!isValueField(field)) return 'list' in field ? [] : null;
  const value = toValueField(field).default;
  return (typeof value === 'function' ? value() : value) ?? null;
}

/** `name` tells the field in the error; the value is not named, since it may be a secret. */
export function checkValue(name: string, field: ValueType | ValueField, value: unknown): Value {
  const { type, optional } = toValueField(field);
  if (value === null ? optional : CHECKS[type](value)) return value as Value;
  throw new Error(value === null ? `${name} is missing` : `${name} must be of type ${type}`);
}
