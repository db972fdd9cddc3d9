/**
 * Array methods that the phones' JavaScript engine has, although they are newer than the `lib` in tsconfig.json. The
 * engine lacks `toSorted`: write `[...rows].sort(...)`.
 */
interface ReadonlyArray<T> {
  findLast<S extends T>(test: (value: T, index: number, array: readonly T[]) => value is S): S | undefined;
  findLast(test: (value: T, index: number, array: readonly T[]) => unknown): T | undefined;
  findLastIndex(test: (value: T, index: number, array: readonly T[]) => unknown): number;
  toReversed(): T[];
}

interface Array<T> {
  findLast<S extends T>(test: (value: T, index: number, array: T[]) => value is S): S | undefined;
  findLast(test: (value: T, index: number, array: T[]) => unknown): T | undefined;
  findLastIndex(test: (value: T, index: number, array: T[]) => unknown): number;
  toReversed(): T[];
}
