/** Small settings and caches that need no database. Reading an absent or empty entry returns the default. */
import { getItem, removeItem, setItem } from '@/platform/keyValueStore';
import { noteStored } from '@/platform/unsaved';

export async function get(key: string): Promise<string | null>;
export async function get(key: string, fallback: string): Promise<string>;
export async function get(key: string, fallback: string | null = null) {
  return (await getItem(key)) || fallback;
}

let lastWrite = 0;

/**
 * Stores a value, or removes the entry if the value is null. If that fails, warns the user and throws. The caller may
 * ignore the error, because the user was warned.
 */
export async function set(key: string, value: string | null = null): Promise<void> {
  const number = ++lastWrite;
  try {
    await (value === null ? removeItem(key) : setItem(key, value));
    // Only the newest write can show that the device has room again. An older write may have been started before the
    // device was full.
    if (number === lastWrite) noteStored('settings', true);
  } catch (error) {
    noteStored('settings', false);
    throw error;
  }
}

/**
 * Returns the parsed value of an entry, or `fallback` if the entry is missing or can't be read. Never throws. A stored
 * `null` is returned as null.
 */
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
