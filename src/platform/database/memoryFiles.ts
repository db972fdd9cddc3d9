/** Database files in memory, for tests. */
import type { FileDriver } from './files';

export function createMemoryFiles(): FileDriver {
  const files = new Map<string, readonly string[]>();
  return {
    read: async (path) => files.get(path) ?? [],
    append: (path, text) => files.set(path, [...(files.get(path) ?? []), text]),
    replace: (path, texts) => files.set(path, texts),
    rearrange: async (path, texts) => void files.set(path, texts),
    discard: async (path) => void files.delete(path),
    flush: async () => {},
  };
}
