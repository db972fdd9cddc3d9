/**
 * Declares which record types a database contains. The TypeScript types of the records are derived from these
 * declarations. A field is declared by the name of its type (`text` for strings, `int`, `double` or `bool`), or by an
 * object with further properties:
 *
 *     const types = [
 *       {
 *         name: 'Balance',
 *         primaryKey: 'id',
 *         fields: {
 *           id: 'text',
 *           value: text('0'),
 *           reservedValue: optional('text', '0'),
 *           asset: { link: 'Asset' },
 *           labels: { list: 'text' },
 *         },
 *       },
 *       ...
 *     ] as const satisfies readonly RecordType[];
 *     export type Balance = Records<typeof types>['Balance'];
 *
 * A linked record whose type has a primary key is stored separately, and the link holds its key. A linked record
 * without a primary key is stored inside the record that links to it. Every link may be null. Backlinks and accessors
 * aren't stored but computed.
 *
 * A new field that may be null or has a default needs no migration: in older records, it reads as null or the default.
 * For every other change, raise the file's `schemaVersion` and add a step to its migration. Don't remove a field or
 * type that a migration still reads.
 */
interface Values {
  text: string;
  int: number;
  double: number;
  bool: boolean;
}

export type ValueType = keyof Values;
export type Value = string | number | boolean | null;

export interface ValueField {
  type: ValueType;
  /** Whether the field may be null. */
  optional?: boolean;
  default?: Value | (() => Value);
}

export type Field =
  | ValueType
  | ValueField
  | { link: string }
  /** A list of records, or of values. `list` is the name of their type. The values may be null. */
  | { list: string }
  /** All records of the type `backlinks` that link to this record in their field `of`. */
  | { backlinks: string; of: string };

export interface RecordType {
  name: string;
  primaryKey?: string;
  fields: Readonly<Record<string, Field>>;
  /** Properties that are computed from the record when they are read. */
  accessors?: Readonly<Record<string, (record: never) => unknown>>;
}

export interface DatabaseDescriptor<Types extends readonly RecordType[]> {
  Schemas: Types;
  /**
   * Name of the record type that callers mainly read and write in this database, such as "Contact2" for the contacts.
   */
  SchemaRef: Types[number]['name'];
  path: string;
  schemaVersion: number;
}

// --- Fields ---

export const text = (value: string) => ({ type: 'text', default: value }) as const;
export const int = (value: number) => ({ type: 'int', default: value }) as const;
export const double = (value: number) => ({ type: 'double', default: value }) as const;
export const flag = (value: boolean) => ({ type: 'bool', default: value }) as const;

/** A field that may be null. `value` is the default for new records. */
export const optional = <Type extends ValueType>(type: Type, value: Values[Type] | null = null) =>
  ({ type, optional: true, default: value }) as const;

/**
 * Restricts a field to some values of its type: `only<'AMOUNT' | 'NAME'>()(text('AMOUNT'))`. Checked by the compiler,
 * not at runtime.
 */
export const only =
  <Held extends Value>() =>
  <Given extends ValueType | ValueField>(field: Given) =>
    field as Given & { readonly [HELD]: Held };

/** Type-level only, never set at runtime: carries the type of the values that `only()` allows for a field. */
declare const HELD: unique symbol;

// --- TypeScript types of the records ---

type HeldValue<Given extends ValueType | ValueField> = Given extends { readonly [HELD]: infer Held }
  ? Held
  : Values[Given extends ValueField ? Given['type'] : Given & ValueType];

type HeldBy<Types extends readonly RecordType[], Given> = Given extends ValueType | ValueField
  ? HeldValue<Given> | (Given extends { optional: true } ? null : never)
  : Given extends { link: infer Name }
    ? RecordNamed<Types, Name> | null
    : Given extends { list: infer Name }
      ? readonly (Name extends ValueType ? Values[Name] | null : RecordNamed<Types, Name>)[]
      : Given extends { backlinks: infer Name }
        ? readonly RecordNamed<Types, Name>[]
        : never;

type Accessors<Type> = Type extends {
  accessors: infer Read extends Readonly<Record<string, (record: never) => unknown>>;
}
  ? { readonly [Name in keyof Read]: ReturnType<Read[Name]> }
  : unknown;

type RecordNamed<Types extends readonly RecordType[], Name> = Name extends keyof Records<Types>
  ? Records<Types>[Name]
  : never;

/**
 * Maps the name of each record type in a file to the TypeScript type of its records. The fields are written out here,
 * because the compiler's messages would otherwise print the whole schema in place of a record's type.
 */
export type Records<Types extends readonly RecordType[]> = {
  [Type in Types[number] as Type['name']]: {
    [Name in keyof Type['fields']]: HeldBy<Types, Type['fields'][Name]>;
  } & Accessors<Type>;
};

/**
 * The data from which a record is saved. Fields can be missing, also those of linked records: they keep their stored
 * values or get their defaults.
 */
export type DataFor<Held> = Held extends readonly (infer Item)[]
  ? readonly DataFor<Item>[]
  : Held extends object
    ? { readonly [Name in keyof Held]?: DataFor<Held[Name]> }
    : Held;

// --- Values at runtime ---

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

/**
 * Returns the value that a field has if none is given: its default, or otherwise null or an empty list. For a mandatory
 * field without a default, this is null, which `checkValue` then rejects.
 */
export function defaultValue(field: Field): Value | readonly [] {
  if (!isValueField(field)) return 'list' in field ? [] : null;
  const value = toValueField(field).default;
  return (typeof value === 'function' ? value() : value) ?? null;
}

/**
 * Returns the value if the field can hold it, and throws otherwise. The error message contains the field's `name` but
 * not the value, which may be a secret.
 */
export function checkValue(name: string, field: ValueType | ValueField, value: unknown): Value {
  const { type, optional } = toValueField(field);
  if (value === null ? optional : CHECKS[type](value)) return value as Value;
  throw new Error(value === null ? `${name} is missing` : `${name} must be of type ${type}`);
}
