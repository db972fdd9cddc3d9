/** Small texts under text keys, kept on the device. */
import Storage from 'expo-sqlite/kv-store';

export const getItem = (key: string): Promise<string | null> => Storage.getItem(key);
export const setItem = (key: string, value: string): Promise<void> => Storage.setItem(key, value);
export const removeItem = (key: string): Promise<void> => Storage.removeItem(key);
