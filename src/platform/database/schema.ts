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
 *       },
 *     };
 *
 * A link or list of a type with a primary key refers to records that stand on their own; without one, the linked record
 * is a part of the record that links it. Links may always be empty. Backlinks are computed, as are accessors.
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

const CHECKS: Record<ValueType, (value: unknown) => boolean> = {
  text: (value) => typeof value === 'string',
  int: Number.isSafeInteger,
  double: Number.isFinite,
  bool: (value) => typeof value === 'boolean',
};

export function checkValue(type: RecordType, name: string, { type: valueType, optional }: ValueField, value: unknown) {
  if (value === null ? optional : CHECKS[valueType](value)) return value as Value;
  const problem = value === null || value === undefined ? 'is missing' : `must be of type ${valueType}`;
  throw new Error(`${type.name}.${name} ${problem}`);
}

/** What a new record takes for a field that isn't given; undefined when there is nothing to take. */
export function defaultValue({ optional, default: given }: ValueField): Value | undefined {
  const value = typeof given === 'function' ? given() : given;
  return value ?? (optional ? null : undefined);
}
