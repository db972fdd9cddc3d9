/** The clipboard's text. */
import { addClipboardListener, getStringAsync, removeClipboardListener, setStringAsync } from 'expo-clipboard';

/** Empty when the clipboard holds no text. */
export const readClipboard = (): Promise<string> => getStringAsync();

export async function writeClipboard(text: string): Promise<void> {
  await setStringAsync(text);
}

/** Reports the text now and whenever it changes, as far as that may be read unasked. Answers the function that ends it. */
export function onClipboardChange(listener: (text: string) => void): () => void {
  const report = () => {
    getStringAsync().then(listener, () => {});
  };
  report();
  const subscription = addClipboardListener(report);
  return () => removeClipboardListener(subscription);
}
