/** Database files in the memory of a test. */
import type { StoredRow } from './database';
import type { FileDriver } from './files';

export function createMemoryFiles(): FileDriver {
  const files = new Map<string, Map<string, StoredRow>>();
  const rowsOf = (path: string) => {
    const rows = files.get(path) ?? new Map<string, StoredRow>();
    files.set(path, rows);
    return rows;
  };
  return {
    read: async (path) => [...rowsOf(path).values()].filter(({ json }) => json !== null),
    write: (path, rows) => {
      for (const row of rows) rowsOf(path).set(`${row.type} ${row.key}`, row);
    },
  };
}
