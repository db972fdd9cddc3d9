/**
 * Compiles queries such as "family == $0 AND asset.name BEGINSWITH[c] $1". Callers pass values as arguments instead of
 * writing them into the query, so that no value can change the meaning of a query. `[c]` after an operator ignores
 * upper and lower case. AND binds more strongly than OR, and parentheses group conditions.
 */
import type { Value } from './schema';
import type { Row } from './table';

/**
 * Returns a function that reads a value from a row. `path` is a field of the row itself, such as "address", or of a
 * linked record, such as "asset.name".
 */
export type GetReader = (path: string) => (row: Row) => unknown;
type Matcher = (row: Row) => boolean;
type Query = (getReader: GetReader, values: readonly unknown[]) => Matcher;

type Comparison = (held: never, wanted: never) => boolean;
const COMPARISONS: Readonly<Record<string, Comparison>> = {
  '==': (held, wanted) => held === wanted,
  '!=': (held, wanted) => held !== wanted,
  '<': (held, wanted) => held < wanted,
  '<=': (held, wanted) => held <= wanted,
  '>': (held, wanted) => held > wanted,
  '>=': (held, wanted) => held >= wanted,
  IN: (held: unknown, wanted: readonly unknown[]) => wanted.includes(held),
  BEGINSWITH: (held: string, wanted: string) => held.startsWith(wanted),
  CONTAINS: (held: string, wanted: string) => held.includes(wanted),
};

const TOKEN = /\s*(\(|\)|==|!=|<=|>=|<|>|\[c\]|\$\d+|-?\d+(?:\.\d+)?|[A-Za-z_][\w.]*)/y;
const CONSTANTS: Readonly<Record<string, Value>> = { true: true, false: false, null: null };

const foldCase = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(foldCase);
  return typeof value === 'string' ? value.toLowerCase() : value;
};

function tokenise(text: string) {
  const tokens: string[] = [];
  TOKEN.lastIndex = 0;
  while (text.slice(TOKEN.lastIndex).trim()) {
    const token = TOKEN.exec(text)?.[1];
    if (!token) throw new Error(`Not a query: ${text}`);
    tokens.push(token);
  }
  return tokens;
}

function parse(text: string): Query {
  const tokens = tokenise(text);
  const take = () => tokens.shift() ?? '';

  function readOperand(): (values: readonly unknown[]) => unknown {
    const token = take();
    if (token.startsWith('$')) return (values) => values[Number(token.slice(1))];
    const constant = Object.hasOwn(CONSTANTS, token) ? CONSTANTS[token] : Number(token);
    if (Number.isNaN(constant)) throw new Error(`Not a query: ${text}`);
    return () => constant;
  }

  function readComparison(): Query {
    if (tokens[0] === '(') {
      take();
      const group = readAny();
      if (take() !== ')') throw new Error(`Not a query: ${text}`);
      return group;
    }
    const path = take();
    const operator = take();
    const compare = COMPARISONS[operator];
    if (!compare) throw new Error(`Not a query: ${text}`);
    const ignoresCase = tokens[0] === '[c]';
    if (ignoresCase) take();
    const fold = ignoresCase ? foldCase : (value: unknown) => value;
    const operand = readOperand();
    // Only these three operators can match null. All others are false if either side is null.
    const takesNull = operator === '==' || operator === '!=' || operator === 'IN';
    return (getReader, values) => {
      const read = getReader(path);
      const wanted = fold(operand(values) ?? null);
      if (wanted === null && !takesNull) return () => false;
      return (row) => {
        const held = fold(read(row));
        return (held !== null || takesNull) && compare(held as never, wanted as never);
      };
    };
  }

  function readJoined(word: string, readPart: () => Query, join: (one: Matcher, other: Matcher) => Matcher): Query {
    const parts = [readPart()];
    while (tokens[0]?.toUpperCase() === word) {
      take();
      parts.push(readPart());
    }
    return (...context) => parts.map((part) => part(...context)).reduce(join);
  }
  const readAll = () => readJoined('AND', readComparison, (one, other) => (row) => one(row) && other(row));
  const readAny = (): Query => readJoined('OR', readAll, (one, other) => (row) => one(row) || other(row));

  const query = readAny();
  if (tokens.length > 0) throw new Error(`Not a query: ${text}`);
  return query;
}

const parsed = new Map<string, Query>();

export function compileQuery(text: string): Query {
  let query = parsed.get(text);
  if (!query) {
    query = parse(text);
    parsed.set(text, query);
  }
  return query;
}
