import { browserData } from './browserData';

export const getItem = async (key: string): Promise<string | null> =>
  (await (await browserData()).get('settings', key)) ?? null;

export async function setItem(key: string, value: string): Promise<void> {
  await (await browserData()).put('settings', value, key);
}

export async function removeItem(key: string): Promise<void> {
  await (await browserData()).delete('settings', key);
}
