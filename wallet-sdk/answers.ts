/** Reads the JSON that nodes return. A node may return anything, so each value is checked where it is read. */
export type Json = Record<string, unknown>;

export const unreadable = () => new Error("The node's answer can't be read");

export function record(value: unknown): Json {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw unreadable();
  return value as Json;
}

/** Reads a list of records. Nodes leave out empty lists or return null for them, so both count as empty. */
export function list(value: unknown): Json[] {
  if (!Array.isArray(value ?? [])) throw unreadable();
  return ((value ?? []) as unknown[]).map(record);
}

export function text(value: unknown): string {
  if (typeof value !== 'string') throw unreadable();
  return value;
}
