/** Small settings and caches that belong in no database. An entry that is absent or empty reads as the default. */
import { getItem, removeItem, setItem } from '@/platform/keyValueStore';
import { noteStored } from '@/platform/unsaved';

export async function get(key: string): Promise<string | null>;
export async function get(key: string, fallback: string): Promise<string>;
export async function get(key: string, fallback: string | null = null) {
  return (await getItem(key)) || fallback;
}

let lastGiven = 0;

/** Null empties the entry. The user hears of a failure; so does the caller, whose work needn't stop for it. */
export async function set(key: string, value: string | null = null): Promise<void> {
  const number = ++lastGiven;
  try {
    await (value === null ? removeItem(key) : setItem(key, value));
    // An earlier one was on its way before there was no room.
    if (number === lastGiven) noteStored('settings', true);
  } catch (error) {
    noteStored('settings', false);
    throw error;
  }
}

/** Never fails: an entry that cannot be read gives the default too. A stored null is null. */
export async function json<Value>(key: string, fallback: Value | null = null): Promise<Value | null> {
  try {
    const text = await getItem(key);
    return text ? JSON.parse(text) : fallback;
  } catch {
    return fallback;
  }
}

export const setJSON = (key: string, value: unknown = null): Promise<void> => set(key, JSON.stringify(value));

export const keyValueStorage = { get, set, json, setJSON, clean: removeItem };
