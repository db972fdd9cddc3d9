/** The clipboard's text. */
import { getStringAsync, setStringAsync } from 'expo-clipboard';

/** Empty when the clipboard holds no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}
