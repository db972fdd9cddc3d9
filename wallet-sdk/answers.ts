/** Reads what nodes answer: anything may come, so each value is checked where it is taken. */
export type Json = Record<string, unknown>;

export const unreadable = () => new Error("The node's answer can't be read");

export function record(value: unknown): Json {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) throw unreadable();
  return value as Json;
}

/** Nodes leave empty lists out, or answer null for them. */
export function list(value: unknown): Json[] {
  if (!Array.isArray(value ?? [])) throw unreadable();
  return ((value ?? []) as unknown[]).map(record);
}

export function text(value: unknown): string {
  if (typeof value !== 'string') throw unreadable();
  return value;
}
