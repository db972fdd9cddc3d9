/**
 * Types with which the compiler checks a query, such as "family == $0 AND asset.name BEGINSWITH[c] $1", against the
 * fields of a record type. For that, the query must be a literal. The compiler refuses any other string.
 */

type Names<Record> = keyof Record & string;
type NamesOfLinked<Held> = Held extends readonly unknown[] ? never : Held extends object ? Names<Held> : never;

/** What queries and sort orders can name: the record's fields, and those of the records it links, as "asset.name". */
export type Path<Record> =
  Names<Record> | { [Link in Names<Record>]: `${Link}.${NamesOfLinked<Record[Link]>}` }[Names<Record>];

/** The type of the value at a path. */
type ValueAt<Record, Place> = Place extends keyof Record
  ? Record[Place]
  : Place extends `${infer Link extends Names<Record>}.${infer Field}`
    ? ValueAt<NonNullable<Record[Link]>, Field> | Extract<Record[Link], null>
    : never;

/** The type that a field of the type `Held` is compared with, for each operator. */
interface Operands<Held> {
  '==': Held;
  '!=': Held;
  '<': NonNullable<Held>;
  '<=': NonNullable<Held>;
  '>': NonNullable<Held>;
  '>=': NonNullable<Held>;
  IN: readonly Held[];
  BEGINSWITH: Held & string;
  CONTAINS: Held & string;
}

type Operand<Record, Place, Operator> = Operator extends `${infer Plain}[c]`
  ? Operand<Record, Place, Plain>
  : Operator extends keyof Operands<unknown>
    ? Operands<ValueAt<Record, Place>>[Operator]
    : never;

/** Splits a query into a union of its comparisons: "family == $0" | "asset.name BEGINSWITH[c] $1". */
type Comparisons<Query extends string> = Query extends
  | `${infer One} AND ${infer Other}`
  | `${infer One} OR ${infer Other}`
  ? Comparisons<One> | Comparisons<Other>
  : Query extends `(${infer Inner}` | `${infer Inner})`
    ? Comparisons<Inner>
    : Query;

type Placeholder = '$0' | '$1' | '$2' | '$3';

/** Says what is wrong with a comparison. Constants such as `true` are checked here, values in `Values`. */
type Fault<Record, Comparison> = Comparison extends `${infer Place} ${infer Operator} ${infer Value}`
  ? Place extends Path<Record>
    ? Value extends Placeholder | `${Extract<Operand<Record, Place, Operator>, number | boolean | null>}`
      ? never
      : `${Place} can't be ${Value}`
    : `There is no field ${Place}`
  : 'A query is a literal such as "id == $0"';

/** The query itself if it is correct. Otherwise a text that says what is wrong, which the compiler then shows. */
export type Checked<Record, Query extends string> = [Fault<Record, Comparisons<Query>>] extends [never]
  ? Query
  : Fault<Record, Comparisons<Query>>;

/**
 * The type that suits all comparisons with a placeholder, which is the intersection of their types. The compiler infers
 * an intersection for the parameter of a union of functions.
 */
type ValueFor<Record, Comparison, Name extends Placeholder> = (
  Comparison extends `${infer Place} ${infer Operator} ${Name}`
    ? (value: Operand<Record, Place, Operator>) => void
    : never
) extends (value: infer Value) => void
  ? Value
  : never;

/** Puts the value for a placeholder in front of `Others`, the values for the placeholders after it. */
type WithValue<Record, Comparison, Name extends Placeholder, Others extends unknown[]> = [
  Extract<Comparison, `${string} ${Name}`>,
] extends [never]
  ? Others extends []
    ? []
    : [unused: unknown, ...Others]
  : [ValueFor<Record, Comparison, Name>, ...Others];

type ValuesFor<Record, Comparison> = WithValue<
  Record,
  Comparison,
  '$0',
  WithValue<Record, Comparison, '$1', WithValue<Record, Comparison, '$2', WithValue<Record, Comparison, '$3', []>>>
>;

/**
 * The types of the values that replace $0, $1 and so on in a query. An incorrect query takes any values, so that the
 * compiler shows the text of `Checked` instead of complaining about the values.
 */
export type Values<Record, Query extends string> = [Fault<Record, Comparisons<Query>>] extends [never]
  ? ValuesFor<Record, Comparisons<Query>>
  : unknown[];
