/**
 * Declares array methods that the phones' JavaScript engine supports although the `lib` version in tsconfig.json
 * doesn't contain them. The engine doesn't support `toSorted`: use `[...rows].sort(...)` instead.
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
