/**
 * Queries such as "family == $0 AND asset.name BEGINSWITH[c] $1". Callers' values are arguments and never part of the
 * text. `[c]` ignores letter case; AND binds before OR; parentheses group.
 */
import type { Value } from './schema';

export type Path = readonly string[];
/** Tells whether a record, of which it reads what it needs, is wanted. */
export type Matcher = (read: (path: Path) => unknown) => boolean;
type Query = (values: readonly unknown[]) => Matcher;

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
    const path = take().split('.');
    const operator = take();
    const compare = COMPARISONS[operator];
    if (!compare) throw new Error(`Not a query: ${text}`);
    const ignoresCase = tokens[0] === '[c]';
    if (ignoresCase) take();
    const fold = ignoresCase ? foldCase : (value: unknown) => value;
    const operand = readOperand();
    // Nothing is larger, smaller or part of what isn't there.
    const takesNull = operator === '==' || operator === '!=' || operator === 'IN';
    return (values) => {
      const wanted = fold(operand(values) ?? null);
      if (wanted === null && !takesNull) return () => false;
      return (read) => {
        const held = fold(read(path));
        return (held !== null || takesNull) && compare(held as never, wanted as never);
      };
    };
  }

  function readJoined(word: string, readPart: () => Query, join: (parts: readonly Matcher[]) => Matcher): Query {
    const parts = [readPart()];
    while (tokens[0]?.toUpperCase() === word) {
      take();
      parts.push(readPart());
    }
    return parts.length === 1 ? (parts[0] as Query) : (values) => join(parts.map((part) => part(values)));
  }
  const readAll = () => readJoined('AND', readComparison, (parts) => (read) => parts.every((matches) => matches(read)));
  const readAny = (): Query => readJoined('OR', readAll, (parts) => (read) => parts.some((matches) => matches(read)));

  const query = readAny();
  if (tokens.length > 0) throw new Error(`Not a query: ${text}`);
  return query;
}

const parsed = new Map<string, Query>();

export function compileQuery(text: string, values: readonly unknown[]): Matcher {
  let query = parsed.get(text);
  if (!query) {
    query = parse(text);
    parsed.set(text, query);
  }
  return query(values);
}
