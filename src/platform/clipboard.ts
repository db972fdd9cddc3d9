/** The clipboard's text. */
import {
  addClipboardListener,
  getStringAsync,
  hasUrlAsync,
  removeClipboardListener,
  setStringAsync,
} from 'expo-clipboard';
import { deviceOS } from './device';

/** Empty when the clipboard holds no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}

/** An iPhone asks its user whenever an app reads the clipboard, but not when it asks what kind of thing is there. */
const look = async () => (deviceOS !== 'ios' ? getStringAsync() : (await hasUrlAsync()) ? null : '');

/**
 * Reports the text now and whenever it changes, as far as that may be read unasked: null stands for a link that isn't to
 * be read before its user wants it. Answers the function that ends it.
 */
export function onClipboardChange(listener: (text: string | null) => void): () => void {
  const report = () => {
    look().then(listener, () => {});
  };
  report();
  const subscription = addClipboardListener(report);
  return () => removeClipboardListener(subscription);
}
