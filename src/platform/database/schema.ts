/**
 * How record types are declared. The TypeScript types of the records are derived from these declarations. A field is
 * the name of its type, or an object that says more:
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
 * Linked records whose type has a primary key are stored separately, and the link holds their key. Linked records
 * without a primary key are stored inside the record that links them. Links may always be empty. Backlinks and
 * accessors are computed.
 *
 * A new field that may be null or has a default needs no migration: older records read as if they held null or the
 * default. For every other change, raise the file's `schemaVersion` and add a step to its migration. Don't remove a
 * field or type that a migration still reads.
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
  /** May hold null. */
  optional?: boolean;
  default?: Value | (() => Value);
}

export type Field =
  | ValueType
  | ValueField
  | { link: string }
  /** A list of records, or of values that may be null. */
  | { list: string }
  /** The records of the type `backlinks` whose link field `of` points to this record. */
  | { backlinks: string; of: string };

export interface RecordType {
  name: string;
  primaryKey?: string;
  fields: Readonly<Record<string, Field>>;
  /** Properties that are computed from the record. */
  accessors?: Readonly<Record<string, (record: never) => unknown>>;
}

export interface DatabaseDescriptor {
  Schemas: readonly RecordType[];
  /** The record type that the file's main store reads and writes. */
  SchemaRef: string;
  path: string;
  schemaVersion: number;
}

// --- Fields ---

export const text = (value: string) => ({ type: 'text', default: value }) as const;
export const int = (value: number) => ({ type: 'int', default: value }) as const;
export const double = (value: number) => ({ type: 'double', default: value }) as const;
export const flag = (value: boolean) => ({ type: 'bool', default: value }) as const;

/** A field that may hold null, and does if no value is given, unless it has a default. */
export const optional = <Type extends ValueType>(type: Type, value: Values[Type] | null = null) =>
  ({ type, optional: true, default: value }) as const;

/** A field that holds only some values of its type: `only<'AMOUNT' | 'NAME'>()(text('AMOUNT'))`. */
export const only =
  <Held extends Value>() =>
  <Given extends ValueType | ValueField>(field: Given) =>
    field as Given & { readonly [HELD]: Held };

/** Exists only for the compiler: marks a field with the values that `only` allows. */
declare const HELD: unique symbol;

// --- Records, as the compiler sees them ---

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

type Fields<Types extends readonly RecordType[], Given> = { [Name in keyof Given]: HeldBy<Types, Given[Name]> };

type RecordNamed<Types extends readonly RecordType[], Name> = Name extends keyof Records<Types>
  ? Records<Types>[Name]
  : never;

/** Maps the name of each record type in a file to the TypeScript type of its records. */
export type Records<Types extends readonly RecordType[]> = {
  [Type in Types[number] as Type['name']]: Fields<Types, Type['fields']> & Accessors<Type>;
};

// --- Values, as they are checked ---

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
 * Returns the value of a field that isn't given: its default, or else null. `checkValue` then refuses null in a
 * mandatory field.
 */
export function defaultValue(field: Field): Value | readonly [] {
  if (!isValueField(field)) return 'list' in field ? [] : null;
  const value = toValueField(field).default;
  return (typeof value === 'function' ? value() : value) ?? null;
}

/**
 * Returns the value, or throws if the field can't hold it. The error contains the field's `name` but not the value,
 * which may be a secret.
 */
export function checkValue(name: string, field: ValueType | ValueField, value: unknown): Value {
  const { type, optional } = toValueField(field);
  if (value === null ? optional : CHECKS[type](value)) return value as Value;
  throw new Error(value === null ? `${name} is missing` : `${name} must be of type ${type}`);
}
