/**
 * What the phones' engine knows beyond the year that `lib` names in tsconfig.json. It has no `toSorted`: write
 * `[...rows].sort(...)`.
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
