/**
 * Queries such as "family == $0 AND asset.name BEGINSWITH[c] $1". Callers' values are arguments and never part of the
 * text. `[c]` ignores letter case; AND binds before OR; parentheses group.
 */
import type { Value } from './schema';

type Predicate = (record: object, values: readonly unknown[]) => boolean;

type Comparison = (held: never, wanted: never) => boolean;
const COMPARISONS: Readonly<Record<string, Comparison>> = {
  '==': (held, wanted) => held === wanted,
  '!=': (held, wanted) => held !== wanted,
  '<': (held, wanted) => held < wanted,
  '<=': (held, wanted) => held <= wanted,
  '>': (held, wanted) => held > wanted,
  '>=': (held, wanted) => held >= wanted,
  BEGINSWITH: (held: string, wanted: string) => held.startsWith(wanted),
  CONTAINS: (held: string, wanted: string) => held.includes(wanted),
};

const TOKEN = /\s*(\(|\)|==|!=|<=|>=|<|>|\[c\]|\$\d+|-?\d+(?:\.\d+)?|[A-Za-z_][\w.]*)/y;
const CONSTANTS: Readonly<Record<string, Value>> = { true: true, false: false, null: null };

export const readPath = (record: object, path: string): unknown =>
  path.split('.').reduce<unknown>((value, name) => (value as Record<string, unknown> | null)?.[name], record) ?? null;

const foldCase = (value: unknown) => (typeof value === 'string' ? value.toLowerCase() : value);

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

function parse(text: string): Predicate {
  const tokens = tokenise(text);
  const take = () => tokens.shift() ?? '';

  function readOperand(): (values: readonly unknown[]) => unknown {
    const token = take();
    if (token.startsWith('$')) return (values) => values[Number(token.slice(1))];
    const constant = Object.hasOwn(CONSTANTS, token) ? CONSTANTS[token] : Number(token);
    if (Number.isNaN(constant)) throw new Error(`Not a query: ${text}`);
    return () => constant;
  }

  function readComparison(): Predicate {
    if (tokens[0] === '(') {
      take();
      const group = readAny();
      if (take() !== ')') throw new Error(`Not a query: ${text}`);
      return group;
    }
    const path = take();
    const compare = COMPARISONS[take()];
    if (!compare) throw new Error(`Not a query: ${text}`);
    const ignoresCase = tokens[0] === '[c]';
    if (ignoresCase) take();
    const fold = ignoresCase ? foldCase : (value: unknown) => value;
    const operand = readOperand();
    return (record, values) => {
      const [held, wanted] = [fold(readPath(record, path)), fold(operand(values) ?? null)];
      // Nothing is larger, smaller or part of what isn't there.
      if ((held === null || wanted === null) && compare !== COMPARISONS['=='] && compare !== COMPARISONS['!='])
        return false;
      return compare(held as never, wanted as never);
    };
  }

  const readJoined = (word: string, readPart: () => Predicate, join: (parts: Predicate[]) => Predicate) => () => {
    const parts = [readPart()];
    while (tokens[0]?.toUpperCase() === word) {
      take();
      parts.push(readPart());
    }
    return parts.length === 1 ? (parts[0] as Predicate) : join(parts);
  };
  const readAll = readJoined(
    'AND',
    readComparison,
    (parts) =>
      (...args) =>
        parts.every((part) => part(...args)),
  );
  const readAny = readJoined(
    'OR',
    readAll,
    (parts) =>
      (...args) =>
        parts.some((part) => part(...args)),
  );

  const predicate = readAny();
  if (tokens.length > 0) throw new Error(`Not a query: ${text}`);
  return predicate;
}

const parsed = new Map<string, Predicate>();

export function compileQuery(text: string): Predicate {
  const known = parsed.get(text);
  if (known) return known;
  const predicate = parse(text);
  parsed.set(text, predicate);
  return predicate;
}
