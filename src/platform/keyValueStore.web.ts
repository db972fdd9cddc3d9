import { browserData } from './browserData';

export const getItem = async (key: string): Promise<string | null> =>
  (await browserData((db) => db.get('settings', key))) ?? null;

export async function setItem(key: string, value: string): Promise<void> {
  await browserData((db) => db.put('settings', value, key));
}

export const removeItem = (key: string): Promise<void> => browserData((db) => db.delete('settings', key));

/** A browser writes its files anew by itself. */
export const eraseItems = async (keys: readonly string[]): Promise<void> =>
  void (await Promise.all(keys.map(removeItem)));
