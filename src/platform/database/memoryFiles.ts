/** Stores database files in memory, for tests. */
import type { FileDriver } from './files';

export function createMemoryFiles(): FileDriver {
  const files = new Map<string, readonly string[]>();
  return {
    read: async (path) => files.get(path) ?? [],
    // Builds a new list instead of pushing, so that a list which `read` returned or `replace`
    // received earlier stays unchanged.
    append: (path, chunk) => files.set(path, [...(files.get(path) ?? []), chunk]),
    replace: (path, chunks) => files.set(path, chunks),
    rearrange: async (path, chunks) => void files.set(path, chunks),
    discard: async (path) => void files.delete(path),
    // Has nothing to wait for, because the methods above change the map before they return.
    flush: async () => {},
  };
}
